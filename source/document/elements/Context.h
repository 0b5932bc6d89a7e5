#pragma once

#include "document/elements/ElementReference.h"
#include "document/elements/Input.h"
#include "document/elements/PartVisitor.h"
#include "document/transforms/ViewState.h"
#include "document/values/Dictionary.h"
#include "document/values/Matrix4.h"
#include "document/values/ScriptInterface.h"
#include "document/values/SharedReference.h"
#include "document/values/String.h"
#include "document/values/Types.h"
#include "document/values/Vector2.h"

#include <map>
#include <optional>
#include <set>
#include <vector>

namespace Folio::Core {

class ContextInstancer;
class Element;
class ElementDocument;
class Event;
class EventListener;
class RenderInterface;
class Stream;

/// The root of one user interface: its documents, its size, its cursors, and all input.
///
/// Documents are the children of the root element, the front one last. A document that is unloaded lives on until the
/// next Update, so that its own listeners may unload it. What the loaders return carries one reference for the caller.
///
/// Input comes from the host in pixels with the origin at the top left. A touch goes to the touched element and to each
/// of its ancestors up to the document, until one of them steals it.
class Context : public ScriptInterface {
public:
    explicit Context(const String& name);
    ~Context() noexcept(false) override;

    const String& GetName() const { return name; }
    const Vector2i& GetDimensions() const { return dimensions; }
    void SetDimensions(const Vector2i& new_dimensions);
    const ViewState& GetViewState() const { return view_state; }
    RenderInterface* GetRenderInterface() const;

    bool Update();
    bool Render();
    /// For a context that only scripts still keep: without documents, now and later, and free of what belongs to the
    /// host.
    void Close();

    // Documents

    ElementDocument* CreateDocument(const String& tag = "body");
    ElementDocument* LoadDocument(const String& document_path);
    ElementDocument* LoadDocument(Stream* document_stream);
    ElementDocument* LoadDocumentFromMemory(const String& rml);
    void UnloadDocument(ElementDocument* document);
    void UnloadAllDocuments();
    ElementDocument* GetDocument(const String& id);
    ElementDocument* GetDocument(int index);
    int GetNumDocuments() const;
    void PullDocumentToFront(ElementDocument* document);
    void PushDocumentToBack(ElementDocument* document);

    Element* GetRootElement() const { return root; }
    /// The elements that it holds also after Close, once for each reference.
    void VisitParts(const PartVisitor& visit) const;
    Element* GetFocusElement() const { return *focus; }
    Element* GetHoverElement() const { return *hover; }

    /// A context's listener hears every event that bubbles up to the root.
    void AddEventListener(const String& event, EventListener* listener, bool in_capture_phase = false);
    void RemoveEventListener(const String& event, EventListener* listener, bool in_capture_phase = false);

    // Mouse cursors are documents too, known by their titles.

    void AddMouseCursor(ElementDocument* cursor_document);
    ElementDocument* LoadMouseCursor(const String& cursor_document_path);
    void UnloadMouseCursor(const String& cursor_name);
    void UnloadAllMouseCursors();
    bool SetMouseCursor(const String& cursor_name);
    void ShowMouseCursor(bool show) { show_mouse_cursor = show; }

    // Input. The results are false when a listener stopped the event.

    bool ProcessKeyDown(Input::KeyIdentifier key_identifier, int key_modifier_state);
    bool ProcessKeyUp(Input::KeyIdentifier key_identifier, int key_modifier_state);
    bool ProcessTextInput(word character);
    bool ProcessTextInput(const String& text);
    void ProcessMouseMove(int x, int y, int key_modifier_state);
    void ProcessMouseButtonDown(int button_index, int key_modifier_state);
    void ProcessMouseButtonUp(int button_index, int key_modifier_state);
    bool ProcessMouseWheel(int wheel_delta, int key_modifier_state);
    /// The type is the event's: "touchbegan", "touchmoved", "touchended" or "touchcanceled".
    void ProcessTouchEvent(const String& type, int x, int y, int touch_id);
    /// The next release of the primary button makes no click. A host whose system takes a touch away says so before it
    /// releases the button.
    void SetPreventClick(bool prevent) { prevent_click = prevent; }

    Element* GetElementAtPoint(const Vector2f& point, const Element* ignore_element = nullptr,
                               Element* element = nullptr);

    // Called by elements

    bool OnFocusChange(Element* element);
    /// What was focused is gone: the document that had the focus last gets it.
    void FocusLastDocument();
    void GenerateClickEvent(Element* element);
    void OnElementRemove(Element* element);
    /// Keeps an event of a layout for the listeners of the page.
    void AddLayoutEvent(SharedReference<Event> event);
    /// Tells the page what the last layouts changed. What its handlers change is laid out at the next update, or when
    /// they ask for it, and is told of at the next update in any case: a handler that never settles costs one layout a
    /// frame.
    void SendLayoutEvents();

    void ProcessProjectionChange(const Matrix4f& projection)
    {
        view_state.SetProjection(&projection);
        shows_pages_flat = false;
    }
    void ProcessViewChange(const Matrix4f& view)
    {
        view_state.SetView(&view);
        shows_pages_flat = false;
    }
    /// The projection is the context's own, so that a point of the screen is the same point of a page.
    bool ShowsPagesFlat() const { return shows_pages_flat; }

    /// False, and nothing filled, while nothing is clipped.
    bool GetActiveClipRegion(Vector2i& origin, Vector2i& clip_dimensions) const;
    void SetActiveClipRegion(const Vector2i& origin, const Vector2i& clip_dimensions);

    void SetInstancer(ContextInstancer* new_instancer);
    void SetRenderInterface(RenderInterface* new_render_interface);
    void OnReferenceDeactivate() override;

private:
    friend class ElementDocument;
    using ElementSet = std::set<ElementReference>;

    void ReleaseUnloadedDocuments();
    void ForgetElements();
    bool TakesDocuments() const;
    void MoveToPointer(Element* document);

    struct Touch {
        String type;
        Vector2i position;
        int id;
    };
    void BeginTouch(const Touch& touch);
    void ContinueTouch(const Touch& touch);
    bool SendTouch(const Touch& touch, Element* receiver);
    bool ReceivesTouch(int touch_id, const Element* element) const;
    static Dictionary TouchParameters(const Touch& touch, Element* receiver);

    Element* KeyTarget() const;
    Element* FindElementAt(const Vector2f& point, const Element* ignore_element, Element* element);
    void UpdateHoverChain(const Dictionary& parameters, const Dictionary& drag_parameters,
                          const Vector2i& old_mouse_position);
    void UpdateCursor();
    bool ProcessDoubleClick(Element* pressed, const Dictionary& parameters);
    /// Whether the element stands below the root. One that was removed may still know its former parent.
    bool IsInTree(const Element* element) const;
    void ForgetRemovedElements();
    void ReleaseActiveChain();

    void ChooseDragCandidate();
    void ContinueDrag(const Dictionary& parameters, const Vector2i& old_mouse_position);
    void StartDrag(Element* dragged, const Dictionary& parameters, const Vector2i& grabbed_at);
    void EndDrag(int key_modifier_state);
    void CreateDragClone(Element* element, const Vector2i& grabbed_at);
    void ReleaseDragClone();

    void GenerateKeyEventParameters(Dictionary& parameters, Input::KeyIdentifier key_identifier);
    void GenerateMouseEventParameters(Dictionary& parameters, int button_index = -1);
    void GenerateKeyModifierEventParameters(Dictionary& parameters, int key_modifier_state);
    void GenerateDragEventParameters(Dictionary& parameters);

    /// To the old items that are not among the new ones.
    static void SendEvents(const ElementSet& old_items, const ElementSet& new_items, const String& event,
                           const Dictionary& parameters, bool interruptible);

    String name;
    Vector2i dimensions{0, 0};
    SharedReference<ContextInstancer> instancer;
    SharedReference<RenderInterface> render_interface;
    ViewState view_state;
    bool shows_pages_flat = true;
    Vector2i active_clip_origin{-1, -1};
    Vector2i active_clip_dimensions{-1, -1};

    SharedReference<Element> root;
    std::vector<ElementReference> focus_history;
    std::vector<ElementReference> unloaded_documents;
    std::vector<ElementDocument*> attached_documents; // all that have this context, to tell them when it goes
    std::vector<SharedReference<Event>> layout_events;
    bool sends_layout_events = false;
    bool focuses_last_document = false;
    bool is_closed = false;

    std::map<String, SharedReference<ElementDocument>> mouse_cursors;
    ElementReference default_cursor;
    ElementReference active_cursor;
    bool show_mouse_cursor = true;

    ElementReference focus;
    ElementReference hover;
    ElementReference active;
    ElementSet hover_chain;
    std::vector<ElementReference> active_chain;
    Vector2i mouse_position{0, 0};

    struct Press {
        ElementReference element;
        ElementReference active;
        float time;
    };
    std::optional<Press> last_press; // unless it was the second one of a double click
    bool prevent_click = false;

    SharedReference<ElementDocument> cursor_proxy; // hosts the clone that is dragged
    ElementReference drag;
    bool drag_started = false;
    bool drag_drop_events = false;
    ElementReference drag_clone;
    ElementReference drag_hover;
    ElementSet drag_hover_chain;

    std::map<int, std::vector<ElementReference>> touch_receivers;
};

} // namespace Folio::Core
