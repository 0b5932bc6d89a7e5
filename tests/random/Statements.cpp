/*
 * Lists what a random page can do, with each statement given as Python text and, where the plain
 * player can do the same, as a function that takes a Call. The two forms have to match, since one
 * page is played in both ways. The letters a, b and c stand for the elements found, and the second
 * column says how many of them must be there, so a function with 0 in that column may not touch
 * them. Entries with nullptr act on the node that shows the page, which exists only for scripts.
 * The helpers above the table hold what is too long for an entry.
 */
#include "random/Statements.h"

#include "controls/ElementTabSet.h"
#include "controls/data/ElementDataGrid.h"
#include "controls/data/ElementDataGridRow.h"
#include "controls/forms/ElementForm.h"
#include "controls/forms/ElementFormControlSelect.h"
#include "document/elements/Context.h"
#include "document/elements/ElementDocument.h"
#include "document/elements/Event.h"

#include <iterator>

namespace random_pages {

using namespace Folio::Core;
using namespace Folio::Controls;

namespace {

/// Does something with the element, if it is one of that class.
template <typename T, typename Action>
void with(Element* element, Action action)
{
    // The element is picked without regard to its class, so a mismatch is normal and does nothing;
    // a null element does nothing either. Classes derived from T match too, which is why the entry
    // for 'value' can ask for ElementFormControl and so serve different controls with one line.
    if (auto* exact = dynamic_cast<T*>(element))
        action(*exact);
}

// The shared part of the entries for Clone() and CreateElement(): makes an element and puts it
// into the slot call.number of the kept ones. T is Element for a clone, where document is simply
// the element to copy, and ElementDocument for a new element. The result belongs to no parent yet,
// so the slot is what keeps it alive until another statement appends it.
template <typename T, typename Make>
void keepNew(Call& call, T* document, Make make)
{
    // An element outside of a document has no owner document to create anything with. The slot
    // then keeps what it had. The entry for Clone() passes call.a, which has been found before the
    // statement runs.
    if (!document)
        return;
    // A new element comes with a reference that belongs to whoever asked for it. Adopt() takes
    // that one over and gives it up at the end of this block, when the slot has its own. Without
    // it the element would stay alive after the slot is overwritten, and be counted as left over.
    // If nothing was made, the slot is not touched.
    if (const auto made = Adopt(make(*document)))
        call.stage.keep(call.number, made);
}

// Does what the Python text does with GetElementsByTagName('input')[{number} % 2], but checks the
// index first, as a list here doesn't raise an error that could be caught and printed.
void focusInput(Call& call)
{
    // Stays empty if the element has no owner document, and the check of the index below then
    // fails for both numbers, so that case needs no return of its own.
    ElementList inputs;
    if (auto* document = call.a->GetOwnerDocument())
        document->GetElementsByTagName(inputs, "input");
    // Chooses between the first two inputs of the document: 4 gives the first and 5 the second.
    // With a single input, 5 does nothing. A negative remainder would turn into a huge size_t and
    // fail the same comparison.
    if (const auto number = size_t(call.number % 2); number < inputs.size())
        inputs[number]->Focus();
}

// Removes a whole document through the tree, as a child of the context's root element, where other
// entries use Close() or UnloadAllDocuments(). It may hit a document that a statement has loaded
// or the page itself. In the second case the plain player finds its document without a parent at
// the next step and loads the page again.
void removeFocusedDocument(Context& context)
{
    // Without a focused element there is nothing to remove. The document is reached from the
    // focused element, so it is the one that loses the focus in the middle of its own removal.
    if (const Element* focused = context.GetFocusElement())
        context.GetRootElement()->RemoveChild(focused->GetOwnerDocument());
}

} // namespace

// clang-format off
const StatementKind statementKinds[] = {
    // The tree
    {120, 2, Words::None, "a.AppendChild(b)", [](Call& call) { call.a->AppendChild(call.b); }},
    {25, 3, Words::None, "a.InsertBefore(b, c)", [](Call& call) { call.a->InsertBefore(call.b, call.c); }},
    {15, 3, Words::None, "a.ReplaceChild(b, c)", [](Call& call) { call.a->ReplaceChild(call.b, call.c); }},
    {150, 1, Words::None, "a.parent_node.RemoveChild(a)",
     [](Call& call) { if (Element* parent = call.a->GetParentNode()) parent->RemoveChild(call.a); }},
    {45, 1, Words::Markup, "setattr(a, 'inner_rml', {text})", [](Call& call) { call.a->SetInnerRML(call.text); }},
    {60, 1, Words::Markup, "a.AppendRML({text})", [](Call& call) { call.a->AppendRML(call.text); }},
    {60, 1, Words::None, "kept.__setitem__({number}, a)", [](Call& call) { call.stage.keep(call.number, call.a); }},
    {20, 0, Words::None, "kept.__setitem__({number}, None)", [](Call& call) { call.stage.keep(call.number, nullptr); }},
    {15, 1, Words::None, "kept.__setitem__({number}, a.Clone())",
     [](Call& call) { keepNew(call, call.a, [](Element& element) { return element.Clone(); }); }},
    {20, 1, Words::Tag, "kept.__setitem__({number}, a.owner_document.CreateElement({text}))",
     [](Call& call) { keepNew(call, call.a->GetOwnerDocument(), [&](ElementDocument& document) { return document.CreateElement(call.text); }); }},
    {10, 2, Words::None, "(a.LockDirty(), a.AppendChild(b), a.UnlockDirty())",
     [](Call& call) { call.a->LockDirty(); call.a->AppendChild(call.b); call.a->UnlockDirty(); }},

    // Looks
    {200, 1, Words::Style, "setattr(a.style, {name}, {text})", [](Call& call) { call.a->SetProperty(call.name, call.text); }},
    {25, 1, Words::Class, "a.SetClass({text}, {number} % 2 == 0)", [](Call& call) { call.a->SetClass(call.text, call.number % 2 == 0); }},
    {10, 1, Words::PseudoClass, "a.SetPseudoClass({text}, {number} % 2 == 0)",
     [](Call& call) { call.a->SetPseudoClass(call.text, call.number % 2 == 0); }},
    {40, 1, Words::Attribute, "a.SetAttribute({name}, {text})", [](Call& call) { call.a->SetAttribute(call.name, call.text); }},
    {10, 1, Words::Attribute, "a.RemoveAttribute({name})", [](Call& call) { call.a->RemoveAttribute(call.name); }},

    // Places and sizes, which may lay out the page at once
    {25, 1, Words::None, "(a.offset_width, a.absolute_left)", [](Call& call) { call.a->GetOffsetWidth(); call.a->GetAbsoluteLeft(); }},
    {10, 1, Words::None, "kept.__setitem__({number}, a.offset_parent)",
     [](Call& call) { call.stage.keep(call.number, call.a->GetOffsetParent()); }},
    {10, 1, Words::None, "setattr(a, 'scroll_top', {number} * 10)", [](Call& call) { call.a->SetScrollTop(float(call.number * 10)); }},
    {10, 1, Words::None, "a.ScrollIntoView({number} % 2 == 0)", [](Call& call) { call.a->ScrollIntoView(call.number % 2 == 0); }},
    {8, 1, Words::None, "a.ForceLayout()", [](Call& call) { call.a->ForceLayout(); }},
    {4, 1, Words::None, "(a.LockFormat(), a.ForceLayout(), a.UnlockFormat())",
     [](Call& call) { call.a->LockFormat(); call.a->ForceLayout(); call.a->UnlockFormat(); }},
    {3, 1, Words::None, "a.SetLayoutAffectedByChildren({number} % 2 == 0)",
     [](Call& call) { call.a->SetLayoutAffectedByChildren(call.number % 2 == 0); }},

    // Focus and events
    {60, 1, Words::None, "a.Focus()", [](Call& call) { call.a->Focus(); }},
    {25, 1, Words::None, "a.Blur()", [](Call& call) { call.a->Blur(); }},
    {40, 1, Words::None, "a.owner_document.GetElementsByTagName('input')[{number} % 2].Focus()", [](Call& call) { focusInput(call); }},
    {20, 1, Words::None, "a.Click()", [](Call& call) { call.a->Click(); }},
    {20, 1, Words::Event, "a.DispatchEvent({text}, {}, False)", [](Call& call) { call.a->DispatchEvent(call.text, Dictionary()); }},
    {20, 1, Words::Event, "a.AddEventListener({text}, listener({number}))",
     [](Call& call) { call.a->AddEventListener(call.text, call.stage.newListener(call.number)); }},
    {5, 1, Words::Event, "a.RemoveAllEventListeners({text})", [](Call& call) { call.a->RemoveAllEventListeners(call.text); }},
    {5, 0, Words::None, "event.StopPropagation()", [](Call& call) { if (call.stage.event()) call.stage.event()->StopPropagation(); }},

    // Documents and the context
    {200, 0, Words::None, "context.Update()", [](Call& call) { call.stage.context()->Update(); }},
    {12, 0, Words::Document, "context.LoadDocumentFromMemory({text}).Show()",
     [](Call& call) { if (const auto document = Adopt(call.stage.context()->LoadDocumentFromMemory(call.text))) document->Show(); }},
    {8, 1, Words::None, "a.owner_document.Show({number} % 3)",
     [](Call& call) { if (auto* document = call.a->GetOwnerDocument()) document->Show(call.number % 3); }},
    {5, 1, Words::None, "a.owner_document.Hide()", [](Call& call) { if (auto* document = call.a->GetOwnerDocument()) document->Hide(); }},
    {10, 1, Words::None, "a.owner_document.Close()", [](Call& call) { if (auto* document = call.a->GetOwnerDocument()) document->Close(); }},
    {5, 1, Words::None, "a.owner_document.PullToFront()",
     [](Call& call) { if (auto* document = call.a->GetOwnerDocument()) document->PullToFront(); }},
    {10, 2, Words::None, "a.AppendChild(b.owner_document)",
     [](Call& call) { if (auto* document = call.b->GetOwnerDocument()) call.a->AppendChild(document); }},
    {20, 0, Words::None, "context.root_element.RemoveChild(context.focus_element.owner_document)",
     [](Call& call) { removeFocusedDocument(*call.stage.context()); }},
    {1, 0, Words::None, "context.UnloadAllDocuments()", [](Call& call) { call.stage.context()->UnloadAllDocuments(); }},

    // Controls
    {12, 1, Words::Markup, "a.Add({text}, 'v', {number} - 1)",
     [](Call& call) { with<ElementFormControlSelect>(call.a, [&](auto& select) { select.Add(call.text, "v", call.number - 1); }); }},
    {8, 1, Words::None, "a.Remove({number})",
     [](Call& call) { with<ElementFormControlSelect>(call.a, [&](auto& select) { select.Remove(call.number); }); }},
    {8, 1, Words::None, "setattr(a, 'selection', {number})",
     [](Call& call) { with<ElementFormControlSelect>(call.a, [&](auto& select) { select.SetSelection(call.number); }); }},
    {10, 1, Words::Class, "setattr(a, 'value', {text})",
     [](Call& call) { with<ElementFormControl>(call.a, [&](auto& control) { control.SetValue(call.text); }); }},
    {5, 1, Words::None, "a.Submit()", [](Call& call) { with<ElementForm>(call.a, [](auto& form) { form.Submit(); }); }},
    {8, 1, Words::Markup, "a.SetPanel({number}, {text})",
     [](Call& call) { with<ElementTabSet>(call.a, [&](auto& tabs) { tabs.SetPanel(call.number, call.text); }); }},
    {8, 1, Words::None, "setattr(a, 'active_tab', {number} % 3)",
     [](Call& call) { with<ElementTabSet>(call.a, [&](auto& tabs) { tabs.SetActiveTab(call.number % 3); }); }},
    {8, 1, Words::None, "a.SetDataSource('data.top')",
     [](Call& call) { with<ElementDataGrid>(call.a, [](auto& grid) { grid.SetDataSource("data.top"); }); }},
    {5, 1, Words::Markup, "a.AddColumn('name', '', 0, {text})",
     [](Call& call) { with<ElementDataGrid>(call.a, [&](auto& grid) { grid.AddColumn("name", "", 0, call.text); }); }},
    {20, 0, Words::None, "setRows({number})", [](Call& call) { call.stage.setRows(call.number); }},

    // The node that shows the page
    {12, 0, Words::None, "node.update(0)", nullptr},
    {5, 0, Words::None, "node.removeAllChildren()", nullptr},
    {3, 0, Words::None, "node.removeFromParent()", nullptr},
    {5, 0, Words::None, "node.setTouchesEnabled({number} % 3 != 0)", nullptr},
    {12, 0, Words::None, "node.replaceScene('next', 0)", nullptr},
    {5, 1, Words::None, "a.SetNode(kavo.RML.create(nested, node.getContentSize()))", nullptr},
    {3, 1, Words::None, "a.SetNode(None)", nullptr},
};
// clang-format on

const int statementKindCount = std::size(statementKinds);

} // namespace random_pages
