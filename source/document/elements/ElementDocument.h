#pragma once

#include "document/elements/Element.h"
#include "document/style/PropertyNameList.h"

namespace Folio::Core {

class DocumentHeader;
class Stream;

/// The root of one page in a context.
///
/// It owns the style sheet that its head, its templates and its inline styles add up to, lays itself out as one box in
/// the context, and is hidden until Show.
///
/// Two counters let others batch their work: under a dirty lock appended children are only linked, and under a dirty
/// guard each element's structure is made stale once at most.
class ElementDocument : public Element {
public:
    enum FocusFlags { NONE = 0, FOCUS = 2, MODAL = 4 };

    explicit ElementDocument(const String& tag);
    ~ElementDocument() noexcept(false) override;

    /// Loads what the head names. Missing files cost a warning, never the page.
    void ProcessHeader(const DocumentHeader* header);

    Context* GetContext() const { return context; }
    /// The link ends with the context.
    void SetContext(Context* new_context);
    const String& GetTitle() const { return title; }
    void SetTitle(const String& new_title) { title = new_title; }
    const String& GetSourceURL() const { return source_url; }

    void SetStyleSheet(StyleSheet* new_style_sheet);
    StyleSheet* GetStyleSheet() const override { return style_sheet; }

    void PullToFront();
    void PushToBack();
    void Show(int focus_flags = FOCUS);
    void Hide();
    void Close();
    bool IsModal() const { return modal; }

    // The caller owns the reference; the element belongs to no parent yet.
    Element* CreateElement(const String& tag);
    /// Never read as markup.
    Element* CreateTextNode(const String& text);

    /// Lays the document out where it is due, and tells the page of it.
    void UpdateLayout();
    /// The same without a word to the page: positions are read in the middle of everything.
    void FormatLayout();
    void UpdatePosition();

    /// Moves the focus in tab order; false when there was nothing to go to.
    bool FocusNextTabElement(Element* current_element, bool forward);

    using Element::LockDirty;
    void LockDirty(bool lock) { lock_dirty += lock ? 1 : -1; }
    bool LockedDirty() const { return lock_dirty != 0; }
    void GuardDirty(bool guard);
    /// False when a guard is open and the element had its turn.
    bool AddDirtied(Element* element);

    ElementDocument* GetOwnerDocument() const override { return const_cast<ElementDocument*>(this); }
    void ProcessEvent(Event& event) override;
    void DirtyLayout() override
    {
        LayoutMemory::NoteChange(this);
        layout_dirty = true;
    }
    bool IsLayoutDirty() const override { return layout_dirty; }
    void LockLayout(bool lock) override;

    /// The script layer runs the script; without one nothing happens. Inline scripts have no source name.
    virtual void LoadScript(Stream*, const String& /*source_name*/) {}

protected:
    void OnUpdate() override { UpdateLayout(); }
    void OnPropertyChange(const PropertyNameList& changed_properties) override;

private:
    friend class Context;
    friend class Element;
    friend class Factory;

    bool SearchFocusSubtree(Element* element, bool forward);

    String title;
    String source_url;
    SharedReference<StyleSheet> style_sheet;
    Context* context = nullptr;
    bool modal = false;
    bool layout_dirty = true;
    int lock_layout = 0;
    int lock_dirty = 0;
    int guard_dirty = 0;
    /// Marks the elements that had their turn. A new number forgets them all.
    unsigned int dirty_pass = 0;
    std::vector<ElementReference> appended_while_locked;
};

} // namespace Folio::Core
