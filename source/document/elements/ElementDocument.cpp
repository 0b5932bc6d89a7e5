/*
 * Loads a page, lays it out, places it in its context and moves the focus through it by keyboard.
 * ProcessHeader gathers the heads of the templates and of the page, builds one style sheet from
 * them and then loads the scripts, leaving the page hidden until Show. FormatLayout works only
 * when the layout is dirty and unlocked; UpdateLayout adds the events. UpdatePosition follows when
 * an edge property or the document's own size changes. Layout locks and dirty guards are counters,
 * so they may nest, and each opening call needs its closing one.
 */
#include "document/elements/ElementDocument.h"

#include "document/elements/Context.h"
#include "document/elements/DirtyGuard.h"
#include "document/elements/DocumentHeader.h"
#include "document/elements/ElementText.h"
#include "document/elements/Factory.h"
#include "document/elements/Template.h"
#include "document/elements/TemplateCache.h"
#include "document/layout/LayoutEngine.h"
#include "document/style/ElementStyle.h"
#include "document/style/Keywords.h"
#include "document/style/StyleNames.h"
#include "document/style/StyleSheet.h"
#include "document/style/StyleSheetFactory.h"
#include "document/values/DeferredRelease.h"
#include "document/values/Log.h"
#include "document/values/SharedReference.h"
#include "document/values/StreamFile.h"
#include "document/values/StreamMemory.h"
#include "document/values/URL.h"

#include <algorithm>
#include <set>

namespace Folio::Core {
namespace {

/// The heads of all templates that the document asks for, their own templates included, and then the document's: later
/// rules outrank earlier ones. A template that links itself, or one that links it, is read once.
DocumentHeader MergeTemplates(const DocumentHeader& document_header)
{
    DocumentHeader merged;
    DocumentHeader::MergePaths(merged.template_paths, document_header.template_paths, document_header.source);

    std::set<String> loaded;
    // An index, and a size read anew each turn, because MergeHeader adds the templates that a
    // template links to the very list being walked.
    for (size_t i = 0; i < merged.template_paths.size(); ++i) {
        const String path = URL(merged.template_paths[i]).GetURL();
        // With A linking B and B linking A, the list may become A, B, A; the third entry fails the
        // insertion, which ends the circle.
        if (!loaded.insert(path).second)
            continue;
        if (const Template* page_template = TemplateCache::LoadTemplate(path))
            merged.MergeHeader(*page_template->GetHeader());
        else
            Log::Message(Log::Warning, "Template %s not found", path.CString());
    }
    merged.MergeHeader(document_header);
    return merged;
}

/// The sheet so far, which may be null, combined with an inline one.
SharedReference<StyleSheet> AddInlineStyle(const SharedReference<StyleSheet>& held, const String& text,
                                           const String& source)
{
    const auto stream = Adopt(new StreamMemory(text.CString(), text.Length()));
    stream->SetSourceURL(source);
    const auto inline_sheet = Adopt(Factory::InstanceStyleSheetStream(stream));
    // If one of the two is missing, the other is the result. With both missing it is null, which
    // ProcessHeader checks before it sets a sheet.
    if (!held || !inline_sheet)
        return held ? held : inline_sheet;
    return Adopt(held->CombineStyleSheet(inline_sheet));
}

bool IsLength(const Property* property)
{
    return property && property->unit != Property::KEYWORD;
}

} // namespace

ElementDocument::ElementDocument(const String& tag) : Element(tag)
{
    ForceLocalStackingContext();
    SetProperty(POSITION, "absolute");
}

ElementDocument::~ElementDocument() noexcept(false)
{
    SetContext(nullptr);
}

void ElementDocument::SetContext(Context* new_context)
{
    if (context == new_context)
        return;
    if (context) {
        std::vector<ElementDocument*>& attached = context->attached_documents;
        // The erase needs a hit, as erasing the end of a vector is undefined. A context is set and
        // its list joined together below, which keeps that true.
        attached.erase(std::find(attached.begin(), attached.end(), this));
    }
    context = new_context;
    if (context)
        context->attached_documents.push_back(this);
}

// Title and source come from the page's own head, not from a template. The sheet is set before any
// script loads, so that scripts meet a styled page.
void ElementDocument::ProcessHeader(const DocumentHeader* header)
{
    source_url = header->source;
    title = header->title;
    const DocumentHeader merged = MergeTemplates(*header);

    SharedReference<StyleSheet> sheet;
    if (!merged.style_sheet_paths.empty())
        sheet = Adopt(StyleSheetFactory::GetStyleSheet(merged.style_sheet_paths));
    for (const String& text : merged.inline_styles)
        sheet = AddInlineStyle(sheet, text, header->source);
    if (sheet)
        SetStyleSheet(sheet);

    const DeferredRelease::Scope scope;
    for (const String& path : merged.script_paths) {
        const auto stream = Adopt(new StreamFile);
        if (stream->Open(path))
            LoadScript(stream, path);
    }
    for (const String& text : merged.inline_scripts) {
        const auto stream = Adopt(new StreamMemory(text.CString(), text.Length()));
        LoadScript(stream, "");
    }

    // Comes after the scripts, so it also overrules a visibility that one of them may have set on
    // the document.
    SetProperty(VISIBILITY, "hidden");
}

void ElementDocument::SetStyleSheet(StyleSheet* new_style_sheet)
{
    if (style_sheet == new_style_sheet)
        return;
    if (new_style_sheet)
        new_style_sheet->BuildNodeIndex();
    style_sheet = Share(new_style_sheet);
    GetStyle()->DirtyDefinition();
}

// Place in the context

void ElementDocument::PullToFront()
{
    if (context)
        context->PullDocumentToFront(this);
}

void ElementDocument::PushToBack()
{
    if (context)
        context->PushDocumentToBack(this);
}

void ElementDocument::Show(int focus_flags)
{
    // Set anew by every call: Show(MODAL) passes 4 and turns it on, while a later Show() passes 2
    // and turns it off. Both try to take the focus, as the test below covers either bit.
    modal = focus_flags & MODAL;
    // Visible first, because the search for a focus passes over elements that aren't.
    SetProperty(VISIBILITY, "visible");
    if (focus_flags & (FOCUS | MODAL)) {
        if (!FocusNextTabElement(this, true))
            Focus();
    }
    DispatchEvent("show", Dictionary());
}

void ElementDocument::Hide()
{
    SetProperty(VISIBILITY, "hidden");
    DispatchEvent("hide", Dictionary());
}

void ElementDocument::Close()
{
    if (context)
        context->UnloadDocument(this);
}

// Content

Element* ElementDocument::CreateElement(const String& tag)
{
    return Factory::InstanceElement(nullptr, tag, tag, Dictionary());
}

Element* ElementDocument::CreateTextNode(const String& text)
{
    auto element = Adopt(CreateElement("#text"));
    if (!element) {
        Log::Message(Log::Error, "Failed to create text element, instancer returned NULL.");
        return nullptr;
    }
    auto* text_element = dynamic_cast<ElementText*>(element.Get());
    if (!text_element) {
        Log::Message(Log::Error, "Failed to create text element, instancer didn't return a derivative of ElementText.");
        return nullptr;
    }
    text_element->SetText(WString(text));
    return element.Release();
}

// Layout

void ElementDocument::UpdateLayout()
{
    FormatLayout();
    // Cursors stand outside the tree and are updated while a frame is drawn, which is no time for handlers.
    if (context && GetParentNode())
        context->SendLayoutEvents();
}

void ElementDocument::FormatLayout()
{
    // The lock also stops recursion: a getter used during formatting may ask for a layout again
    // and returns at once with the boxes as they stand. A locked document stays dirty, and the
    // first call after the unlock lays it out.
    if (!layout_dirty || lock_layout != 0)
        return;
    ++lock_layout;
    const Element* parent = GetParentNode();
    const Vector2f containing_block = parent ? parent->boxes.front().GetSize(Box::CONTENT) : Vector2f(0, 0);
    // Once the layout is made, nobody would ask for another one on account of what a definition brings late. Outside
    // the guard, since a definition that hides an element changes which definitions its siblings get.
    GetStyle()->SettleDefinitions();
    {
        const DirtyGuard guard(this);
        LayoutEngine().FormatElement(this, containing_block);
    }
    --lock_layout;
    // Cleared last, so that a DirtyLayout raised by the formatting itself doesn't ask for another
    // round.
    layout_dirty = false;
}

void ElementDocument::LockLayout(bool lock)
{
    // A surplus unlock must not count: -1 isn't 0 either and would block the layout like a lock.
    if (!lock && lock_layout == 0) {
        Log::Message(Log::Warning, "The layout of %s was unlocked once too often.", GetAddress().CString());
        return;
    }
    lock_layout += lock ? 1 : -1;
}

// "left" and "top" go before "right" and "bottom"; without any of them the margins place the document.
void ElementDocument::UpdatePosition()
{
    const Element* parent = GetParentNode();
    if (!parent)
        return;

    const Vector2f containing_block = parent->boxes.front().GetSize(Box::CONTENT);
    const Box& box = boxes.front();
    const Vector2f margin_box = box.GetSize(Box::MARGIN);
    // Gives the distance from the near edge. With a room of 800, a size of 200 and "right" at 50,
    // the document starts at 800 - 200 - 50 = 550.
    const auto place = [this](const String& near, const String& far, float room, float size, float margin) {
        if (IsLength(GetLocalProperty(near)))
            return ResolveProperty(near, room);
        if (IsLength(GetLocalProperty(far)))
            return room - size - ResolveProperty(far, room);
        return margin;
    };
    const float x = place(LEFT, RIGHT, containing_block.x, margin_box.x, box.GetEdge(Box::MARGIN, Box::LEFT));
    const float y = place(TOP, BOTTOM, containing_block.y, margin_box.y, box.GetEdge(Box::MARGIN, Box::TOP));
    // Without an offset parent UpdateOffset only rounds these numbers; with one it would work out
    // the absolute position itself.
    SetOffset({x, y}, nullptr);
}

void ElementDocument::OnPropertyChange(const PropertyNameList& changed_properties)
{
    Element::OnPropertyChange(changed_properties);
    if (changed_properties.count(FONT_SIZE))
        GetStyle()->DirtyRemProperties();
    if (changed_properties.count(TOP) || changed_properties.count(RIGHT) || changed_properties.count(BOTTOM) ||
        changed_properties.count(LEFT))
        UpdatePosition();
}

// Keyboard

void ElementDocument::ProcessEvent(Event& event)
{
    Element::ProcessEvent(event);

    if (event.GetPhase() == Event::PHASE_BUBBLE && event == KEYDOWN) {
        const int key = event.GetParameter<int>("key_identifier", 0);
        if (key == Input::KI_TAB) {
            FocusNextTabElement(event.GetTargetElement(), !event.GetParameter<bool>("shift_key", false));
        } else if (key == Input::KI_RETURN || key == Input::KI_NUMPADENTER) {
            Element* focused = GetFocusLeafNode();
            if (focused && focused->GetProperty<int>(TAB_INDEX) == TAB_INDEX_AUTO)
                focused->Click();
        }
    } else if (event.GetTargetElement() == this && event == RESIZE) {
        // "right" and "bottom" count from the far edge, so a new size moves the document's corner.
        // Resize events of descendants have another target and don't matter here.
        UpdatePosition();
    }
}

// Searches below the current element, then after it among its siblings, then after its parent, and so on. On the level
// of the document itself all children are searched, so that the order starts over.
bool ElementDocument::FocusNextTabElement(Element* current_element, bool forward)
{
    // Descendants follow their element in tab order, so only the way forward enters them.
    if (forward) {
        for (int i = 0; i < current_element->GetNumChildren(); ++i) {
            if (SearchFocusSubtree(current_element->GetChild(i), forward))
                return true;
        }
    }

    const Element* document = current_element->GetOwnerDocument();
    const Element* child = current_element;
    const Element* parent = child->GetParentNode();
    bool searching = false;
    while (parent && child != document) {
        const int count = parent->GetNumChildren();
        // Siblings are passed in the direction of travel, and the search starts behind the child
        // that was left. With A, B, C and B as the child, forward tries C and backward tries A.
        // The flag is set after the test, so B itself isn't tried.
        for (int i = 0; i < count; ++i) {
            Element* sibling = parent->GetChild(forward ? i : count - 1 - i);
            if (searching && SearchFocusSubtree(sibling, forward))
                return true;
            searching = searching || sibling == child;
        }
        child = parent;
        parent = child->GetParentNode();
        // A climb that arrives at the document's children searches from the first one passed. On
        // the levels between, the search waits for the branch it came out of.
        searching = parent == document;
    }
    return false;
}

bool ElementDocument::SearchFocusSubtree(Element* element, bool forward)
{
    static const String disabled("disabled");
    if (!element || element->IsPseudoClassSet(disabled) || !element->IsVisible())
        return false;
    if (element->GetProperty<int>(TAB_INDEX) == TAB_INDEX_AUTO) {
        element->Focus();
        return true;
    }
    const int count = element->GetNumChildren();
    for (int i = 0; i < count; ++i) {
        if (SearchFocusSubtree(element->GetChild(forward ? i : count - 1 - i), forward))
            return true;
    }
    return false;
}

// Batches

void ElementDocument::GuardDirty(bool guard)
{
    if (!guard && guard_dirty == 0) {
        Log::Message(Log::Warning, "GuardDirty(false) called but guardDirty==0");
        return;
    }
    guard_dirty += guard ? 1 : -1;
    // Numbers are never used twice, not even by two documents: elements move between them.
    static unsigned int last_pass = 0;
    // A new number gives all elements another turn. Opening twice and closing twice makes counts
    // of 1, 2, 1 and 0, and only the step to 2 keeps the number.
    if (guard_dirty <= 1)
        dirty_pass = ++last_pass;
}

bool ElementDocument::AddDirtied(Element* element)
{
    // Without a guard the answer is true and the mark stays untouched. In pass 7, an element
    // marked 5 is marked 7 and gets true; asked again, it gets false.
    return guard_dirty == 0 || std::exchange(element->dirty_pass, dirty_pass) != dirty_pass;
}

} // namespace Folio::Core
