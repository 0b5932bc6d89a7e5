/*
 * Keeps documents under one root element and carries them through loading, updating, drawing and
 * unloading, along with the focus, the hover state and the mouse cursors. Loading puts a document
 * into the root's tree; unloading takes it out at once but holds it in `unloaded_documents` until
 * `Update`, `Close` or the destructor lets it go, because its own handlers may still be running.
 * Handlers can change the tree during many of these calls, so the code takes references, empties
 * lists before walking them and asks for children anew. Elements have to be let go before the
 * render interface is.
 */
#include "document/elements/Context.h"

#include "document/elements/ContextInstancer.h"
#include "document/elements/Core.h"
#include "document/elements/ElementDocument.h"
#include "document/elements/ElementUtilities.h"
#include "document/elements/EventDispatcher.h"
#include "document/elements/Factory.h"
#include "document/elements/PluginRegistry.h"
#include "document/render/GeometryDatabase.h"
#include "document/render/RenderInterface.h"
#include "document/style/ElementStyle.h"
#include "document/style/StyleNames.h"
#include "document/values/DeferredRelease.h"
#include "document/values/Log.h"
#include "document/values/ScopedFlag.h"
#include "document/values/SharedReference.h"
#include "document/values/StreamFile.h"
#include "document/values/StreamMemory.h"
#include "document/values/TypeName.h"

#include <algorithm>
#include <typeinfo>

namespace Folio::Core {

Context::Context(const String& name) : name(name)
{
    root = Adopt(Factory::InstanceElement(nullptr, "*", "#root", Dictionary()));
    root->SetId(name);
    root->SetOffset({0, 0}, nullptr);
    root->SetProperty(Z_INDEX, "0");
    // The root stays the first entry, so the history has something to fall back on when no
    // document is left.
    focus_history.emplace_back(root.Get());
    focus = root.Get();

    const auto proxy = Adopt(Factory::InstanceElement(nullptr, "body", "body", Dictionary()));
    cursor_proxy = Share(dynamic_cast<ElementDocument*>(proxy.Get()));
    // The factory may deliver another kind of element. The context then works without a proxy, and
    // `Render` draws no clone.
    if (!cursor_proxy)
        return;
    cursor_proxy->SetContext(this);
    // It gets a page's style sheet for the clone's sake, whose rules for "body" must neither shift nor cut the clone.
    cursor_proxy->SetProperty(BORDER_WIDTH, "0");
    cursor_proxy->SetProperty("overflow", "visible");
    cursor_proxy->SetProperty(TRANSFORM, "none");
}

Context::~Context() noexcept(false)
{
    // The plugins hear of it first, while the documents are still loaded.
    PluginRegistry::NotifyContextDestroy(this);
    UnloadAllDocuments();
    UnloadAllMouseCursors();
    ReleaseUnloadedDocuments();

    // Every reference goes while the render interface is still there.
    ForgetElements();
    // `ForgetElements` leaves the root in the history, so that last reference has to go here,
    // before `root` itself.
    focus_history.clear();
    // A script may keep documents for longer than the context lives, and puts them where it likes.
    while (!attached_documents.empty())
        attached_documents.back()->SetContext(nullptr);
    Element::ReleaseStrandedElements();
    DeferredRelease::Run();
    root = nullptr;
    GeometryDatabase::LeaveContext(this);
    instancer = nullptr;
    render_interface = nullptr;
}

void Context::OnReferenceDeactivate()
{
    if (instancer)
        instancer->ReleaseContext(this);
}

void Context::SetInstancer(ContextInstancer* new_instancer)
{
    // The instancer can be set once; `OnReferenceDeactivate` hands the context back to it.
    FOLIO_ASSERTMSG(!instancer, "FOLIO_ASSERT(instancer == NULL)");
    instancer = Share(new_instancer);
}

void Context::SetRenderInterface(RenderInterface* new_render_interface)
{
    render_interface = Share(new_render_interface);
}

RenderInterface* Context::GetRenderInterface() const
{
    // The shared interface stands in when the context has none of its own. `Render` does not fall
    // back like this: it draws nothing then.
    return render_interface ? render_interface.Get() : Core::GetRenderInterface();
}

void Context::ForgetElements()
{
    // One loop over the addresses of the members. A new reference to an element has to join it, or
    // it would keep its element alive past `Close`.
    for (ElementReference* reference :
         {&focus, &hover, &active, &drag, &drag_hover, &drag_clone, &default_cursor, &active_cursor})
        *reference = nullptr;
    last_press.reset();
    layout_events.clear();
    focus_history.resize(1); // the root
    active_chain.clear();
    hover_chain.clear();
    drag_hover_chain.clear();
    touch_receivers.clear();
    cursor_proxy = nullptr;
}

void Context::Close()
{
    // Set before anything is unloaded, so that an unload handler cannot bring in a new document.
    is_closed = true;
    // Also those that a script took out of the tree itself, but none that is being destroyed right now.
    std::vector<ElementReference> documents;
    for (ElementDocument* document : attached_documents) {
        if (document != cursor_proxy.Get() && document->GetReferenceCount() > 0)
            documents.emplace_back(document);
    }
    // The list above holds references of its own, since unloading runs handlers and may change
    // `attached_documents`. A document outside the root's tree gets no unload event, but is queued
    // for release like the others.
    for (const ElementReference& document : documents)
        UnloadDocument(static_cast<ElementDocument*>(*document));
    UnloadAllDocuments();
    UnloadAllMouseCursors();
    ReleaseUnloadedDocuments();
    // The namespace of a page may hold its context, and a listener of the root that namespace.
    root->GetEventDispatcher()->DetachAllEvents();
    ForgetElements();
    GeometryDatabase::LeaveContext(this);
    render_interface = nullptr;
}

void Context::VisitParts(const PartVisitor& visit) const
{
    visit(*root);
    for (const ElementReference& element : focus_history)
        visit(**element);
}

void Context::SetDimensions(const Vector2i& new_dimensions)
{
    // The same size again costs no layout.
    if (dimensions == new_dimensions)
        return;
    dimensions = new_dimensions;
    root->SetBox(Box(Vector2f(float(dimensions.x), float(dimensions.y))));
    root->DirtyLayout();

    for (int i = 0; i < root->GetNumChildren(); ++i) {
        Element* child = root->GetChild(i);
        if (ElementDocument* document = child->GetOwnerDocument()) {
            document->DirtyLayout();
            document->UpdatePosition();
        }
        child->DirtyTransformState(true, false, false);
    }

    active_clip_dimensions = dimensions;
    // The new projection may change `shows_pages_flat`, but a new size alone must not, so the flag
    // is put back.
    const bool was_flat = shows_pages_flat;
    ProcessProjectionChange(Matrix4f::ProjectOrtho(0, float(dimensions.x), float(dimensions.y), 0, -1, 1));
    shows_pages_flat = was_flat;
}

// Inside a handler it does the same, but what it releases waits for the call that runs the handler.
bool Context::Update()
{
    {
        const DeferredRelease::Scope scope;
        // Comes before the update, so that presses and touches no longer point to elements that
        // have left the tree for good.
        ForgetRemovedElements();
        root->Update();
        ReleaseUnloadedDocuments();
        Element::ReleaseStrandedElements();
    }
    DeferredRelease::Run();
    return true;
}

bool Context::Render()
{
    if (!render_interface)
        return false;
    const DeferredRelease::Scope scope;
    // All pages are laid out before the first is drawn. The number of children is asked for on
    // every turn, as it may change on the way.
    for (int i = 0; i < root->GetNumChildren(); ++i)
        root->GetChild(i)->UpdateLayout();

    // Set for the time of the drawing only, and taken back at the end.
    render_interface->context = this;
    ElementUtilities::ApplyActiveClipRegion(this, render_interface);
    root->Render();
    // Lifts the clipping that the pages left behind, which would otherwise cut the clone and the
    // cursor.
    ElementUtilities::SetClippingRegion(nullptr, this);
    if (cursor_proxy) {
        // The proxy is moved although it is not drawn, because the clone takes its place from it.
        MoveToPointer(cursor_proxy);
        // The clone alone: the proxy has the page's background and decorators.
        if (const ElementReference clone = drag_clone; clone && clone->IsVisible())
            clone->Render();
    }
    if (const ElementReference cursor = active_cursor; cursor && show_mouse_cursor) {
        MoveToPointer(*cursor);
        cursor->Render();
    }
    render_interface->context = nullptr;
    return true;
}

void Context::MoveToPointer(Element* document)
{
    // In a context of 800 x 600 a pointer at (-5, 700) is placed at (0, 600). The inner `max`
    // keeps the upper bound from falling below 0, which `clamp` does not allow.
    const Vector2f pointer(float(std::clamp(mouse_position.x, 0, std::max(dimensions.x, 0))),
                           float(std::clamp(mouse_position.y, 0, std::max(dimensions.y, 0))));
    document->Update();
    document->SetOffset(pointer, nullptr);
}

// Documents

bool Context::TakesDocuments() const
{
    if (is_closed)
        Log::Message(Log::Warning, "The context '%s' is closed and takes no documents.", name.CString());
    return !is_closed;
}

ElementDocument* Context::CreateDocument(const String& tag)
{
    if (!TakesDocuments())
        return nullptr;
    auto element = Adopt(Factory::InstanceElement(nullptr, tag, "body", Dictionary()));
    if (!element) {
        Log::Message(Log::Error, "Failed to instance document on tag '%s', instancer returned NULL.", tag.CString());
        return nullptr;
    }
    auto* document = dynamic_cast<ElementDocument*>(element.Get());
    if (!document) {
        Log::Message(Log::Error,
                     "Failed to instance document on tag '%s', Found type '%s', was expecting derivative of "
                     "ElementDocument.",
                     tag.CString(), GetTypeName(*element));
        // `element` still owns what was made, so the wrong kind of element is let go on return.
        return nullptr;
    }
    document->SetContext(this);
    root->AppendChild(document);
    PluginRegistry::NotifyDocumentLoad(document);
    // Passes the reference from the creation on to the caller, instead of ending it with
    // `element`.
    return static_cast<ElementDocument*>(element.Release());
}

ElementDocument* Context::LoadDocument(const String& document_path)
{
    const auto stream = Adopt(new StreamFile);
    return stream->Open(document_path) ? LoadDocument(stream) : nullptr;
}

ElementDocument* Context::LoadDocumentFromMemory(const String& rml)
{
    const auto stream = Adopt(new StreamMemory(rml.CString(), rml.Length()));
    // There is no path, so this stands in wherever the source is named.
    stream->SetSourceURL("[document from memory]");
    return LoadDocument(stream);
}

ElementDocument* Context::LoadDocument(Stream* document_stream)
{
    if (!TakesDocuments())
        return nullptr;
    // A load handler may unload the document or let it go; the scope puts off the release while
    // this function still uses the pointer.
    const DeferredRelease::Scope scope;
    PluginRegistry::NotifyDocumentOpen(this, document_stream->GetSourceURL().GetURL());
    ElementDocument* document = Factory::InstanceDocumentStream(this, document_stream);
    if (!document)
        return nullptr;

    root->AppendChild(document);
    // The attributes are bound before `LOAD` is sent, so a handler written in the page's own
    // markup hears it, and the layout is done by then, so the handler finds sizes it can use.
    ElementUtilities::BindEventAttributes(document);
    document->UpdateLayout();
    PluginRegistry::NotifyDocumentLoad(document);
    document->DispatchEvent(LOAD, Dictionary());
    return document;
}

void Context::UnloadDocument(ElementDocument* document)
{
    if (std::find(unloaded_documents.begin(), unloaded_documents.end(), document) != unloaded_documents.end())
        return;
    // Queued before the event goes out: the reference keeps the document alive through its
    // handlers, and a handler that unloads it again ends at the check above.
    unloaded_documents.emplace_back(document);

    // A document that is no longer a child of the root leaves without an event.
    if (document->GetParentNode() == root) {
        document->DispatchEvent(UNLOAD, Dictionary());
        PluginRegistry::NotifyDocumentUnload(document);
        root->RemoveChild(document);
    }

    // Taken from the history before the focus moves, or `FocusLastDocument` could choose this very
    // document.
    const auto place = std::find(focus_history.begin(), focus_history.end(), document);
    if (place != focus_history.end())
        focus_history.erase(place);
    if (focus && focus->GetOwnerDocument() == document)
        FocusLastDocument();
    if (active && active->GetOwnerDocument() == document)
        active = nullptr;
    // The pointer has not moved, but something else may lie under it now.
    UpdateHoverChain(Dictionary(), Dictionary(), mouse_position);
}

void Context::FocusLastDocument()
{
    focus = nullptr;
    // Handlers may take away whatever gets the focus, and a document may have left without being unloaded.
    if (focuses_last_document)
        return;
    const ScopedFlag guard(focuses_last_document);
    const auto is_shown = [this](const ElementReference& document) {
        return document == root.Get() || (document->GetParentNode() == root && document->IsAmongSiblings());
    };
    // The root counts as shown, so the loop stops there at the latest and the history never runs
    // empty.
    while (!is_shown(focus_history.back()))
        focus_history.pop_back();

    Element* next_focus = focus_history.back()->GetFocusLeafNode();
    // The root has no context of its own that could give it the focus.
    if (next_focus == root.Get())
        OnFocusChange(root);
    else
        next_focus->Focus();
}

void Context::UnloadAllDocuments()
{
    // Asks for the first child each time, because unload handlers may add, remove or reorder
    // children.
    while (Element* child = root->GetChild(0)) {
        if (ElementDocument* document = child->GetOwnerDocument())
            UnloadDocument(document);
        // No document, or one that was unloaded before and came back.
        if (root->GetChild(0) == child)
            root->RemoveChild(child);
    }
    // Both lists could still refer to children that have just left.
    root->update_children.clear();
    root->ReleaseElements(root->removed_children);
}

void Context::ReleaseUnloadedDocuments()
{
    // The list is emptied first, so a document unloaded during the loop lands in a fresh list and
    // does not disturb this one.
    for (const ElementReference& document : std::exchange(unloaded_documents, {})) {
        // Listeners go before the context does, so they are not called for a document that has
        // none.
        document->GetEventDispatcher()->DetachAllEvents();
        static_cast<ElementDocument*>(*document)->SetContext(nullptr);
        // Holds the document beyond the end of this list, until the deferred releases run.
        DeferredRelease::Add(Share(*document));
    }
}

ElementDocument* Context::GetDocument(const String& id)
{
    for (int i = 0; i < root->GetNumChildren(); ++i) {
        ElementDocument* document = root->GetChild(i)->GetOwnerDocument();
        // When several documents share an id, the first in the root's order is found.
        if (document && document->GetId() == id)
            return document;
    }
    return nullptr;
}

ElementDocument* Context::GetDocument(int index)
{
    const Element* child = root->GetChild(index);
    // The lookup may yield no child, or a child that belongs to no document; both give null.
    return child ? child->GetOwnerDocument() : nullptr;
}

int Context::GetNumDocuments() const
{
    return root->GetNumChildren();
}

void Context::PullDocumentToFront(ElementDocument* document)
{
    const auto end = root->children.begin() + root->GetNumChildren();
    const auto place = std::find(root->children.begin(), end, document);
    if (place == end || place + 1 == end)
        return;
    // Pulling A out of A, B, C leaves B, C, A: the others keep their order. The document is moved
    // within the list and never leaves the tree, so no unloading or loading takes place.
    std::rotate(place, place + 1, end);
    root->DirtyStackingContext();
}

void Context::PushDocumentToBack(ElementDocument* document)
{
    const auto begin = root->children.begin();
    const auto end = begin + root->GetNumChildren();
    const auto place = std::find(begin, end, document);
    if (place == end || place == begin)
        return;
    // The mirror image: pushing C back turns A, B, C into C, A, B.
    std::rotate(begin, place, place + 1);
    root->DirtyStackingContext();
}

void Context::AddEventListener(const String& event, EventListener* listener, bool in_capture_phase)
{
    root->AddEventListener(event, listener, in_capture_phase);
}

void Context::RemoveEventListener(const String& event, EventListener* listener, bool in_capture_phase)
{
    root->RemoveEventListener(event, listener, in_capture_phase);
}

// Mouse cursors

void Context::AddMouseCursor(ElementDocument* cursor_document)
{
    // Creates an empty entry for a new title. For a known one the new document replaces the old,
    // and the default and active cursor move along if they were the old one.
    SharedReference<ElementDocument>& cursor = mouse_cursors[cursor_document->GetTitle()];
    if (cursor) {
        for (ElementReference* current : {&active_cursor, &default_cursor}) {
            if (*current == cursor.Get())
                *current = cursor_document;
        }
    }
    cursor = Share(cursor_document);
    // The first cursor becomes both the default and the active one.
    if (!default_cursor)
        default_cursor = active_cursor = cursor_document;
}

ElementDocument* Context::LoadMouseCursor(const String& cursor_document_path)
{
    const auto stream = Adopt(new StreamFile);
    ElementDocument* document =
        stream->Open(cursor_document_path) ? Factory::InstanceDocumentStream(this, stream) : nullptr;
    if (document) {
        // What goes into the root's tree is told of its style there.
        document->GetStyle()->UpdateTree();
        AddMouseCursor(document);
        // As with a page, the attributes are bound before `LOAD` is sent. The cursor does not join
        // the root's children, so `GetDocument` does not find it.
        ElementUtilities::BindEventAttributes(document);
        document->UpdateLayout();
        document->DispatchEvent(LOAD, Dictionary());
    }
    return document;
}

void Context::UnloadMouseCursor(const String& cursor_name)
{
    const auto entry = mouse_cursors.find(cursor_name);
    if (entry == mouse_cursors.end())
        return;
    // Keeps the cursor alive until the end, after its entry is erased.
    const SharedReference<ElementDocument> cursor = entry->second;
    // The default goes first: if the active cursor is that same one, the next step then sets it to
    // null instead of back to the document being removed.
    if (default_cursor == cursor.Get())
        default_cursor = nullptr;
    if (active_cursor == cursor.Get())
        active_cursor = default_cursor;
    mouse_cursors.erase(entry);
}

void Context::UnloadAllMouseCursors()
{
    // The name is copied because `UnloadMouseCursor` erases the entry that holds it, while it
    // still has the name by reference.
    while (!mouse_cursors.empty())
        UnloadMouseCursor(String(mouse_cursors.begin()->first));
}

bool Context::SetMouseCursor(const String& cursor_name)
{
    const auto entry = mouse_cursors.find(cursor_name);
    if (entry == mouse_cursors.end()) {
        active_cursor = default_cursor;
        Log::Message(Log::Warning, "Failed to find cursor '%s' in context '%s', reverting to default cursor.",
                     cursor_name.CString(), name.CString());
        return false;
    }
    active_cursor = entry->second.Get();
    return true;
}

// Clipping

bool Context::GetActiveClipRegion(Vector2i& origin, Vector2i& clip_dimensions) const
{
    // A negative side stands for no clipping, as in a fresh `ClipRegion`. A side of 0 is a real
    // region, in which nothing shows.
    if (active_clip_dimensions.x < 0 || active_clip_dimensions.y < 0)
        return false;
    origin = active_clip_origin;
    clip_dimensions = active_clip_dimensions;
    return true;
}

void Context::SetActiveClipRegion(const Vector2i& origin, const Vector2i& clip_dimensions)
{
    active_clip_origin = origin;
    active_clip_dimensions = clip_dimensions;
}

void Context::AddLayoutEvent(SharedReference<Event> event)
{
    layout_events.push_back(std::move(event));
}

void Context::SendLayoutEvents()
{
    // Events added by a handler during the sending stay queued for the next call, since a nested
    // call returns here and the loop walks the list as it was.
    if (layout_events.empty() || sends_layout_events)
        return;
    const ScopedFlag guard(sends_layout_events);
    for (const SharedReference<Event>& event : std::exchange(layout_events, {}))
        EventDispatcher::SendToPage(*event);
}

bool Context::IsInTree(const Element* element) const
{
    // Climbs while each element is really among its parent's children; one that only remembers its
    // parent stops the climb short of the root. Null counts as outside.
    while (element && element != root && element->GetParentNode() && element->IsAmongSiblings())
        element = element->GetParentNode();
    return element == root;
}

// Not at once: a handler that brings an element to the front takes it out and puts it back, and its touch and its click
// go on.
void Context::ForgetRemovedElements()
{
    const auto is_removed = [this](const ElementReference& element) { return !IsInTree(*element); };
    if (last_press) {
        auto& [element, active_element, time] = *last_press;
        if (is_removed(element))
            element = nullptr;
        // Where nothing but the page took the press, no more than the element was pressed.
        const bool is_nobodys = !active_element || active_element == active_element->GetOwnerDocument();
        // If the pressed element has gone but a button that became active with it is still in the
        // tree, the press stands. If that button leaves, the press is over, even when the element
        // is still there.
        if ((!element && is_nobodys) || (active_element && is_removed(active_element)))
            last_press.reset();
    }
    // Only the receivers go. The touch keeps its entry, even with nobody left in it.
    for (auto& [touch_id, receivers] : touch_receivers)
        receivers.erase(std::remove_if(receivers.begin(), receivers.end(), is_removed), receivers.end());
}

// What was under the pointer and leaves with the element hears of it.
void Context::OnElementRemove(Element* element)
{
    const auto leaves = [element](const ElementReference& reference) { return element->Holds(*reference); };
    // Nothing that is hovered leaves, so the chain stays as it is and no event is due.
    if (std::none_of(hover_chain.begin(), hover_chain.end(), leaves))
        return;
    // The shortened chain is in place before the events go out, so a handler that looks at the
    // hover state finds it up to date. The former chain holds references that keep the leaving
    // elements alive until they have heard.
    const ElementSet former_chain = std::exchange(hover_chain, {});
    for (const ElementReference& hovered : former_chain) {
        if (!leaves(hovered))
            hover_chain.insert(hovered);
    }
    Dictionary parameters;
    GenerateMouseEventParameters(parameters);
    SendEvents(former_chain, hover_chain, MOUSEOUT, parameters, true);
}

} // namespace Folio::Core
