/*
 * Runs the life of a document inside a node. `create` makes a context, loads the document and
 * shows it; `update` then advances animations and skeletons, runs waiting callbacks, and updates
 * the document; `close` takes it apart. Work on the document happens with this node as the current
 * one and the interpreter locked, and script errors are caught by `guardScripts`. The set of
 * living nodes lets `closeAll` reach those that scripts still hold.
 */
#include "pages/RML.h"

#include "document/elements/Context.h"
#include "document/elements/ElementDocument.h"
#include "pages/DudInstance.h"
#include "pages/ElementOwners.h"
#include "pages/FolioGlue.h"
#include "pages/Painter.h"
#include "pages/ScriptGuard.h"
#include "platform/engine/base/Director.h"
#include "platform/engine/base/GlThread.h"
#include "platform/engine/base/ScopedValue.h"
#include "platform/engine/input/EventDispatcher.h"
#include "platform/package/Files.h"
#include "scripting/GILGuard.h"
#include "scripting/document/ElementDocumentWrapper.h"
#include "scripting/nodes/NodeObject.h"

#include <boost/python/object.hpp>

#include <cmath>
#include <set>
#include <sstream>
#include <stdexcept>

namespace python = boost::python;
using Folio::Core::Dictionary;
using Folio::Core::ElementDocument;
using pelio2d::Ref;

namespace {

constexpr auto scriptError = "Python error:\n";

/// Keeps the error that a script is failing with. It may let go of a node on its way out.
class PendingError {
public:
    // Fetching also clears the error, so Python calls made meanwhile do not start with one set.
    // The destructor puts it back in place of whatever is set by then.
    PendingError() { PyErr_Fetch(&type, &value, &traceback); }
    ~PendingError() { PyErr_Restore(type, value, traceback); }

private:
    PyObject *type, *value, *traceback;
};

/// Documents have whole units. One that ended before its node would leave a black edge: a 16:9 screen shows 1365.33
/// units.
pelio2d::Vec2 documentSize(const pelio2d::Size& node)
{
    // Keeps float noise from adding a unit: 1024.005 stays 1024, while 1365.33 still becomes 1366.
    constexpr float roundingError = 0.01f;
    return {std::ceil(node.width - roundingError), std::ceil(node.height - roundingError)};
}

std::set<RML*>& livingNodes()
{
    // Never destroyed, so a node that dies during the program's exit can still take itself out.
    static auto& nodes = *new std::set<RML*>;
    return nodes;
}

} // namespace

RML::RML()
{
    livingNodes().insert(this);
}

RML* RML::create(const std::string& path, const pelio2d::Size& size)
{
    RML* node = pelio2d::pooled(new RML);
    if (!node->init())
        return nullptr;
    node->setContentSize(size);
    node->load(path);
    return node;
}

RML* RML::getCurrentNode()
{
    return FolioGlue::instance()->getCurrentNode();
}

void RML::load(const std::string& path)
{
    PELIO_ASSERT_GL_THREAD();
    // Set before the context is made, because whatever the document calls while loading looks for
    // the current node.
    const CurrentNode current(this);
    const GILGuard guard;
    prepareDrawing();

    // Every living node has an address of its own.
    std::ostringstream name;
    name << static_cast<const void*>(this);
    context = Adopt(FolioGlue::instance()->createContext(name.str(), documentSize(getContentSize())));
    if (!context)
        throw std::runtime_error("Can't make a context for " + path);

    const auto loaded = Adopt(context->LoadDocument(path.c_str()));
    if (!loaded)
        throw std::runtime_error((pelio2d::Files::exists(path) ? "Can't read the document " : "Can't open file ") +
                                 path);
    // `document` is filled by `OnDocumentLoad` and not from `loaded`, whose own reference ends
    // with this function.
    guardScripts(scriptError, [&] { document->Show(ElementDocument::NONE); });
}

// The first document becomes the node's own. Later ones leave `document` alone and just add their
// namespace, if they are scripted.
void RML::OnDocumentLoad(ElementDocument* loaded)
{
    // Its own handlers may already update the node.
    if (!document && context)
        document = Share(loaded);
    const auto* scripted = dynamic_cast<Folio::Core::Python::ElementDocumentWrapper*>(loaded);
    if (!scripted)
        return;
    // The namespace comes as a borrowed reference; the handle takes one of its own, which lasts
    // until `forgetNamespaces`.
    scriptNamespaces.emplace_back(python::borrowed(scripted->GetModuleNamespace()));
    // A script that held the node would keep it for ever.
    const python::handle<> node(pypelio::lendNode(this));
    PyDict_SetItemString(scriptNamespaces.back().get(), "node", node.get());
}

python::object RML::documentNamespace() const
{
    return scriptNamespaces.empty() ? python::object() : python::object(scriptNamespaces.back());
}

RML::~RML()
{
    livingNodes().erase(this);
    close();
}

void RML::closeAll()
{
    // Each may release others.
    while (!livingNodes().empty()) {
        // The reference keeps the node alive while it closes. It leaves the set first, so the loop
        // moves on even if scripts hold the node afterwards.
        const Ref<RML> node(*livingNodes().begin());
        livingNodes().erase(node.get());
        node->close();
    }
}

// May run twice, from `closeAll` and again from the destructor; without a context the second call
// stops early. A pending Python error is kept aside, as the last reference may go while a script
// is failing.
void RML::close()
{
    hideKeyboard();
    if (!context)
        return;
    const CurrentNode current(this);
    const GILGuard guard;
    const PendingError error;
    // The node's own holds on the document, the queue and the namespaces go before the context
    // that they came from.
    guardScripts(scriptError, [&] {
        document = nullptr;
        renderCommands.clear();
        forgetNamespaces();
        FolioGlue::instance()->deleteContext(context.Release());
    });
    // Guarded separately, so that an error above does not keep the elements from being detached.
    guardScripts(scriptError, [&] { ElementOwners::shared().detachElements(*this); });
    releaseAnimations();
}

/// Breaks the reference cycles through the last error's traceback and through the document's own namespace.
void RML::forgetNamespaces()
{
    for (const char* part : {"last_type", "last_value", "last_traceback"})
        PySys_SetObject(const_cast<char*>(part), Py_None);
    for (const python::handle<>& names : scriptNamespaces) {
        // Others may still hold the dict. Overwriting the two names cuts its links to the document
        // and the node even then.
        PyDict_SetItemString(names.get(), "document", Py_None);
        PyDict_SetItemString(names.get(), "node", Py_None);
    }
    scriptNamespaces.clear();
}

void RML::setEnabled(bool on)
{
    enabled = on;
    if (!on)
        endEditing();
}

void RML::onEnter()
{
    Node::onEnter();
    touchListener = Ref<pelio2d::TouchListener>::adopt(new pelio2d::TouchListener);
    touchListener->setSwallows(true);
    touchListener->began = [this](auto& touch, auto& event) { return touchBegan(touch, event); };
    touchListener->moved = [this](auto& touch, auto& event) { touchMoved(touch, event); };
    touchListener->ended = [this](auto& touch, auto& event) { touchEnded(touch, event); };
    touchListener->cancelled = [this](auto& touch, auto& event) { touchCancelled(touch, event); };
    touchListener->wheel = [this](auto& place, int lines) { return wheelTurned(place, lines); };
    pelio2d::Director::shared().events().add(touchListener, this);
    startUpdates();
}

// Undoes `onEnter` in reverse, after ending the editing. The listener's callbacks hold a bare
// pointer to this node, so it must not stay registered.
void RML::onExit()
{
    endEditing();
    stopUpdates();
    pelio2d::Director::shared().events().remove(touchListener);
    touchListener = nullptr;
    Node::onExit();
}

void RML::work(const std::function<void()>& task)
{
    if (!context)
        return;
    // The task may drop the last other reference to the node, which must outlive the guards below.
    const Ref<RML> alive(this);
    const CurrentNode current(this);
    const GILGuard guard;
    guardScripts(scriptError, task);
}

void RML::sendEvent(const std::string& name)
{
    PELIO_ASSERT_GL_THREAD();
    work([&] { document->DispatchEvent(name.c_str(), Dictionary(), false); });
}

void RML::callReplaceSceneCallback(const std::string& page, int transition)
{
    // The call may replace the callback.
    if (const ReplaceSceneCallback callback = replaceSceneCallback)
        callback(page, transition);
}

void RML::scheduleCallback(std::function<void()> callback)
{
    const std::lock_guard lock(callbackMutex);
    scheduledCallbacks.push_back(std::move(callback));
}

// On the GL thread the callback is queued directly if the node still lives. From another thread
// the weak reference travels along.
void RML::scheduleCallback(const pelio2d::WeakRef<RML>& node, std::function<void()> callback)
{
    auto schedule = [callback = std::move(callback)](RML& alive) { alive.scheduleCallback(callback); };
    // A worker must not hold the node: its reference could be the last one.
    if (!pelio2d::GlThread::isCurrent())
        pelio2d::Director::shared().runOnGlThread(node, std::move(schedule));
    else if (const Ref<RML> alive = node.lock())
        schedule(*alive);
}

void RML::runScheduledCallbacks()
{
    std::list<std::function<void()>> callbacks;
    {
        const std::lock_guard lock(callbackMutex);
        // The callbacks run outside the lock, since one that schedules another would otherwise
        // block on the mutex. What it adds waits for the next update. Each has its own guard, so a
        // failure does not stop the rest.
        callbacks.swap(scheduledCallbacks);
    }
    for (const std::function<void()>& callback : callbacks)
        guardScripts("Callback error: ", callback);
}

void RML::update(float seconds)
{
    PELIO_ASSERT_GL_THREAD();
    // A script may call this from a handler that the update itself runs.
    if (updating || (updatedOnce && !enabled) || !context)
        return;
    updatedOnce = true;
    const Ref<RML> alive(this);
    const pelio2d::ScopedValue guardAgainstScripts(updating, true);
    const CurrentNode current(this);
    updateAnimations(seconds);
    advanceSpines(seconds);

    const GILGuard guard;
    // Skeletons were advanced before the interpreter was locked; their callbacks wait until here,
    // where scripts may run.
    runSpineCallbacks();
    runScheduledCallbacks();
    const pelio2d::Vec2 size = documentSize(getContentSize());
    // Set before the update event, so that its handlers already find the node's present size.
    context->SetDimensions({int(size.x), int(size.y)});
    guardScripts(scriptError, [&] { deliverPendingText(); });
    // Handlers run before the context updates, so their changes are taken up in the same frame.
    // Separate guards let the context update even when a handler fails.
    guardScripts(scriptError, [&] { document->DispatchEvent("update", Dictionary(), false); });
    guardScripts(scriptError, [&] { context->Update(); });
    // Comes after the document's update, which may have hidden the edited field or changed its
    // text.
    endHiddenEditing();
    updateEditBoxText();
}
