#pragma once

#include "document/elements/Input.h"
#include "document/values/Matrix4.h"
#include "document/values/SharedReference.h"
#include "document/values/Types.h"
#include "document/values/Vector2.h"
#include "document/values/WString.h"
#include "platform/engine/base/WeakRef.h"
#include "platform/engine/input/Listener.h"
#include "platform/engine/scene/Node.h"
#include "platform/engine/widgets/EditBox.h"

#include <boost/python/handle.hpp>
#include <boost/python/object_fwd.hpp>

#include <functional>
#include <list>
#include <map>
#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <utility>
#include <vector>

namespace Folio::Core {
class Context;
class ElementDocument;
class TextEntry;
} // namespace Folio::Core

namespace pelio2d {
class Event;
class Touch;
} // namespace pelio2d

/// A node that shows one document: every screen of the book is made of these.
///
/// It gives the document its frames, its touches and its keyboard, draws it in the place and under the turn of the
/// node, and plays its animations. While native code works for a node, that node is the current one of `FolioGlue`; the
/// render interface and the plug-ins find it there.
///
/// Drawing happens twice in a frame. While the scene is visited the document names what it wants to show, which is
/// queued; the renderer runs the queue afterwards. So everything queued carries its own values, and shares what it
/// draws with whoever made it.
///
/// GL thread, except `scheduleCallback`.
class RML : public pelio2d::Node, public pelio2d::EditBoxDelegate, public pelio2d::TextReceiver {
public:
    class TextureRef;
    class Geometry;
    struct RenderOperation;
    class SpineInstance;

    /// Null when the node cannot be made; `std::runtime_error` when its document cannot.
    static RML* create(const std::string& path, const pelio2d::Size& size);
    static RML* getCurrentNode();
    /// Takes their documents from all nodes, for good: scripts may keep nodes for longer than the document engine runs.
    static void closeAll();

    // The document

    /// Null when loading failed.
    Folio::Core::ElementDocument* getDocument() const { return document; }
    /// To the document itself.
    void sendEvent(const std::string& name);
    /// Binds the document's script namespace, when it has one.
    void OnDocumentLoad(Folio::Core::ElementDocument* document);
    /// None without scripts.
    boost::python::object documentNamespace() const;
    /// Thread-safe. Runs in the next update.
    void scheduleCallback(std::function<void()> callback);
    /// The same for a node that may have gone, and then takes its callbacks with it.
    static void scheduleCallback(const pelio2d::WeakRef<RML>& node, std::function<void()> callback);

    /// A disabled node stands still, but always has had its first update. Nothing in it is edited.
    void setEnabled(bool on);
    /// The scene that shows this node; not held, and null once it is gone.
    void setScene(pelio2d::Node* node) { scene = node; }
    pelio2d::Node* getScene() const { return scene.lock().get(); }

    using ReplaceSceneCallback = std::function<void(std::string page, int transition)>;
    void setReplaceSceneCallback(ReplaceSceneCallback callback) { replaceSceneCallback = std::move(callback); }
    void callReplaceSceneCallback(const std::string& page, int transition);

    void onEnter() override;
    void onExit() override;
    void update(float seconds) override;

    // Input

    /// Off, the node still takes touches, but keeps them from the document. What is pressed there is let go.
    void setTouchesEnabled(bool on);
    bool getTouchesEnabled() const { return touchesEnabled; }
    bool touchBegan(pelio2d::Touch& touch, pelio2d::Event& event);
    void touchMoved(pelio2d::Touch& touch, pelio2d::Event& event);
    void touchEnded(pelio2d::Touch& touch, pelio2d::Event& event);
    void touchCancelled(pelio2d::Touch& touch, pelio2d::Event& event);
    bool wheelTurned(const pelio2d::Touch& place, int lines);
    /// A whole tap of a finger of its own, at a point of the node. False when nothing is clicked, as while another
    /// finger is down, which has the mouse.
    bool simulateClick(int x, int y);

    // The text that is edited is that of the focused text entry, and the device's keyboard is open for nothing else. It
    // edits a hidden box, which holds the text before the cursor. What changes there is typed into the document at the
    // next update. An entry of several lines has no box, and hears the keys.
    // Once the keyboard belongs to somebody else, or the entry is hidden, it loses the focus, and with it its cursor.

    void showKeyboard();
    void hideKeyboard();
    void updateEditBoxText();
    void editBoxTextChanged(pelio2d::EditBox* box, const std::string& text) override;
    void editBoxReturn(pelio2d::EditBox* box) override;
    void editBoxKeyPressed(pelio2d::EditBox*, int code) override { keyPressed(code); }
    void editBoxEditingDidEnd(pelio2d::EditBox*) override { endEditing(); }
    void insertText(const char* bytes, size_t length) override;
    void deleteBackward() override;
    /// Arrows move the cursor.
    void keyPressed(int code) override;
    void keyboardDidHide(const pelio2d::KeyboardNotice& notice) override;

    // Drawing

    void draw(pelio2d::Renderer& renderer, const pelio2d::Mat4& transform, uint32_t flags) override;
    /// Only while the node is being drawn, as everything that has to do with the present drawing.
    void addRenderOperation(RenderOperation operation);
    /// The matrix replaces the one before, until its pop.
    void pushTransform(const Folio::Core::Matrix4f& transform);
    void popTransform();
    /// Of documents: from the top left, y down.
    const std::shared_ptr<const pelio2d::Mat4>& getCurrentTransform() const { return transformStack.back(); }
    pelio2d::Renderer* getCurrentRenderer() const { return currentRenderer; }
    /// Where a hosted node stands that lies at the document's origin.
    pelio2d::Mat4 getCurrentPelioTransform() const;
    uint32_t getCurrentPelioFlags() const { return currentFlags; }
    /// The clip of the engine's view, for drawing that goes past the queue. In the node's space.
    void setScissorRegion(int x, int y, int width, int height);

    // Animations. A texture without one is ignored.

    /// Null, after a log line, when the file cannot be played. The caller holds the one reference.
    TextureRef* dudTexture(const std::string& path, pelio2d::Size& size);
    /// Offset and size of what the present frame shows, in pixels of the animation.
    std::pair<pelio2d::Vec2, pelio2d::Vec2> getDudBoundingBox(TextureRef* texture) const;
    int dudCommand(TextureRef* texture, const char* command, void* data);
    /// The node that plays it need not be the current one.
    static void releaseTexture(TextureRef* texture);

    // Skeletons. Each is advanced by the node that made it, whichever is the current one later.

    /// Null, after a log line, when its files cannot be read. The caller's reference goes back through `destroySpine`.
    SpineInstance* createSpine(const std::string& source);
    static void destroySpine(SpineInstance* spine);
    static void* spineCommand(SpineInstance* spine, const char* command, void* data);

private:
    RML();
    ~RML() override;

    void load(const std::string& path);
    void close();
    void runScheduledCallbacks();
    void forgetNamespaces();

    /// Does something with the document: this node is the current one, scripts are locked, and their errors end here.
    void work(const std::function<void()>& task);
    void passTouch(const std::function<void()>& task);
    void cancelTouch(int id, const Folio::Core::Vector2i& place);
    void cancelHeldTouches();
    Folio::Core::Vector2i toDocument(const pelio2d::Vec2& point) const;
    Folio::Core::Vector2i toDocument(const pelio2d::Touch& touch) const;

    Folio::Core::Element* editedElement() const;
    Folio::Core::TextEntry* focusedEntry() const;
    /// The same, if the hidden box holds its text.
    Folio::Core::TextEntry* focusedLine() const;
    bool hasKeyboard() const;
    void deliverPendingText();
    /// Also types the character, unless it is 0.
    void pressKey(Folio::Core::Input::KeyIdentifier key, Folio::Core::word character);
    void endEditing();
    void endHiddenEditing();

    // For the constructor, the update and the destructor.

    void prepareDrawing();
    /// Advances every animation, whose callbacks may release any of them.
    void updateAnimations(float seconds);
    void releaseAnimations();
    void advanceSpines(float seconds);
    void runSpineCallbacks();

    Folio::Core::SharedReference<Folio::Core::Context> context;
    Folio::Core::SharedReference<Folio::Core::ElementDocument> document;
    /// A dict for each scripted document, the latest one last.
    std::vector<boost::python::handle<>> scriptNamespaces;
    bool enabled = true, updatedOnce = false, updating = false;
    pelio2d::WeakRef<pelio2d::Node> scene;
    ReplaceSceneCallback replaceSceneCallback;
    std::list<std::function<void()>> scheduledCallbacks;
    std::mutex callbackMutex;

    pelio2d::Ref<pelio2d::TouchListener> touchListener;
    bool touchesEnabled = true, passingTouch = false;
    /// Where they were last, in the document.
    std::map<int, Folio::Core::Vector2i> heldTouches;
    pelio2d::Ref<pelio2d::EditBox> editBox;
    /// The field that was edited and shown at the last update. Only for comparing: it may be gone.
    const Folio::Core::Element* shownField = nullptr;
    std::optional<Folio::Core::WString> pendingText;

    class Painter;
    class DudInstance;
    struct RenderRun;

    void startRun();
    void render(RenderRun& run);

    pelio2d::Renderer* currentRenderer = nullptr;
    uint32_t currentFlags = 0;
    std::vector<std::shared_ptr<const pelio2d::Mat4>> transformStack;
    std::unique_ptr<Painter> painter;
    /// The queue, cut where hosted nodes queue their own commands. The renderer points into it until the frame is
    /// drawn.
    std::vector<std::unique_ptr<RenderRun>> renderCommands;
    RenderRun* currentRun = nullptr;

    std::vector<std::unique_ptr<DudInstance>> dudInstances;
    /// While animations advance, those that their callbacks release wait here for the end of it.
    std::vector<std::unique_ptr<DudInstance>> releasedInstances;
    bool advancesAnimations = false;

    /// In the order in which they were made. Their elements own them.
    std::vector<pelio2d::WeakRef<SpineInstance>> spines;
};
