/*
 * Builds a random page from a seed and can write it out as a document with a Python script.
 * makePage lets a Writer draw styles, elements, handlers and steps from one Random, in a fixed
 * order. Pieces that can be dropped take a number from a shared counter, and leftOut names the
 * numbers to drop; a dropped piece is still drawn, so the others come out unchanged. toMarkup
 * turns the statements of a finished Page into Python functions, while its gestures become markup
 * comments that name their step.
 */
#include "random/Page.h"

#include "random/Random.h"
#include "random/Statements.h"

#include <string_view>
#include <utility>

namespace random_pages {
namespace {

// In the script the steps are numbered behind the handlers, so step 5 becomes handler21.
constexpr int HANDLERS = 16, STEPS = 200;

// Keeps a name together with values that suit it, so that both are drawn as a pair.
struct Choice {
    const char* name;
    std::vector<const char*> values;
};

// Used for inline styles and for statements that set a property. An entry or value listed twice,
// such as absolute, has two chances of being drawn.
const Choice styles[] = {
    {"position", {"static", "relative", "absolute", "absolute", "fixed"}},
    {"float", {"none", "left", "right"}},
    {"display", {"block", "inline", "inline-block", "none", "block"}},
    {"overflow", {"visible", "hidden", "auto", "scroll", "scroll"}},
    {"width", {"auto", "10px", "60px", "150px", "50%"}},
    {"height", {"auto", "10px", "60px", "150px", "50%"}},
    {"width", {"30px", "70px", "110px", "80%"}},
    {"height", {"30px", "70px", "110px", "80%"}},
    {"left", {"auto", "0px", "20px", "50%"}},
    {"top", {"auto", "0px", "20px", "50%"}},
    {"right", {"auto", "0px", "20px"}},
    {"margin", {"0px", "5px", "auto"}},
    {"padding", {"0px", "5px"}},
    {"border-width", {"0px", "2px"}},
    {"z-index", {"auto", "-1", "3", "top"}},
    {"visibility", {"visible", "hidden"}},
    {"transform", {"none", "rotate(20)", "scale(2, 2)", "perspective(100px) rotateY(40)"}},
    {"perspective", {"none", "200px"}},
    {"opacity", {"1", "0.5"}},
    {"background", {"transparent", "#f008"}},
    {"font-size", {"12px", "30px", "2em"}},
    {"line-height", {"1.2", "30px"}},
    {"white-space", {"normal", "pre", "nowrap"}},
    {"text-align", {"left", "justify"}},
    {"text-decoration", {"none", "underline"}},
    {"direction", {"ltr", "rtl"}},
    {"unicode-bidi", {"normal", "plaintext"}},
    {"vertical-align", {"baseline", "top", "5px"}},
    {"min-width", {"0px", "80px"}},
    {"max-height", {"-1", "40px"}},
    {"clip", {"auto", "none", "1"}},
    {"drag", {"none", "drag", "drag-drop", "clone", "block"}},
    {"tab-index", {"none", "auto"}},
    {"focus", {"auto", "auto", "none"}},
    {"min-rows", {"0", "2"}},
};

// element passes over class, id and style from this list, as it handles them itself, but
// statements can still use them. An empty value gives no attribute in markup and an empty text in
// a statement.
const Choice attributes[] = {
    {"class", {"c0", "c1", "c2", "c3 c0", ""}},
    {"type", {"text", "password", "checkbox", "radio", "range", "submit", "button"}},
    {"type", {"text", "range", "checkbox"}},
    {"value", {"", "7", "some words", "long long long text that is cut"}},
    {"disabled", {"1"}},
    {"checked", {"1"}},
    {"name", {"n0", "n1"}},
    {"size", {"3", "20"}},
    {"cols", {"3", "20"}},
    {"rows", {"1", "5"}},
    {"max", {"5", "100"}},
    {"step", {"1", "3"}},
    {"maxlength", {"-1", "2"}},
    {"orientation", {"horizontal", "vertical"}},
    {"playing", {"1", "0", "1"}},
    {"repeat", {"0", "1"}},
    {"src", {"proof.dud", "proof.dud", "bird.wav", "missing.png", ""}},
    {"width", {"10", "80"}},
    {"id", {"e0", "e1", "e2"}},
    {"source", {"data.top", ""}},
    {"move_target", {"e1", "e2"}},
    {"size_target", {"e1", "e2"}},
    {"style", {"position: absolute;", "overflow: scroll; width: 40px; height: 40px;", "float: left;", ""}},
};

// Layout, focus and updates tell of these in the middle of their own work.
const char* const innerEvents[] = {"resize", "resize", "resize", "focus", "blur", "scroll", "change", "load"};
// event() takes one of these in about a third of its draws, and one of innerEvents in the others.
const char* const events[] = {"unload",     "show",          "hide",        "update",    "click",      "mousedown",
                              "mouseup",    "mouseover",     "mouseout",    "mousemove", "touchbegan", "touchmoved",
                              "touchended", "touchcanceled", "dragstart",   "drag",      "dragend",    "dragover",
                              "dragout",    "dragdrop",      "keydown",     "textinput", "end",        "everyframe",
                              "submit",     "tabchange",     "rowadd",      "rowremove", "rowchange",  "rowupdate",
                              "columnadd",  "handledrag",    "scrollchange"};

const char* const inputTypes[] = {"text", "text", "range", "password", "checkbox", "radio", "submit", "button"};
const char* const classes[] = {"c0", "c1", "c2", "c3"};
const char* const pseudoClasses[] = {"hover", "active", "focus", "checked", "disabled"};
const char* const words[] = {"a", "some words", "one two three four five six seven", "x"};

// "{}" stands for what it holds.
const struct Tag {
    // The weights add up to 114, so about 35 of 100 elements are a div and about one is a camera.
    int weight;
    const char* name;
    const char* content;
    // Starts with a space where it isn't empty, because element appends it right behind the
    // closing quote of the id.
    const char* attributes = "";
} tags[] = {
    {40, "div", "{}"},
    {10, "p", "{}"},
    {8, "b", "{}"},
    {12, "input", ""},
    {5, "textarea", "some text"},
    {6, "select", "<option value='a'>A</option><option value='b' selected='1'>B</option>"},
    {2, "dataselect", ""},
    {4, "form", "{}"},
    {4, "tabset", "<tab>one</tab><panel>{}</panel><tab>two</tab><panel>{}</panel>"},
    {4, "datagrid", "<col fields='name' width='50%'>{}</col><col fields='#depth'>n</col>"},
    {4, "dud", "", " src='proof.dud' playing='1'"},
    {3, "sound", "", " src='bird.wav' playing='1'"},
    {2, "img", ""},
    {1, "camera", ""},
    {4, "pelio", ""},
    {3, "handle", "{}"},
    {2, "br", ""},
};

// Parts of controls and scroll bars show only with a size.
constexpr auto STYLE =
    "body { display: block; left: 0; top: 0; width: 400px; height: 300px; font-family: Sans; "
    "font-size: 12px; color: #000; } "
    "div, p, form, tabset, tabs, panels, panel, datagrid, datagridrow, datagridheader { display: "
    "block; } "
    "div { width: 120px; height: 60px; } "
    "input, select, textarea, tab, dataselect, pelio { display: inline-block; width: 80px; height: "
    "20px; } "
    "selectbox { display: block; width: 60px; height: 50px; overflow: auto; } "
    "datagridexpand { display: block; width: 9px; height: 9px; } "
    "scrollbarvertical { width: 12px; } scrollbarhorizontal { height: 12px; } "
    "sliderbar, sliderarrowdec, sliderarrowinc { width: 12px; height: 12px; } "
    ".c0 { position: relative; } .c1 { position: absolute; overflow: scroll; } "
    ".c2 { float: left; width: 50px; } .c3 { display: inline-block; overflow: auto; height: 30px; } ";
const char* const rules[] = {
    ":hover { width: 50%; }",         ":focus { position: absolute; }",  ":active { display: none; }",
    ":first-child { height: 80px; }", ":last-child { overflow: auto; }", "div div { margin: 3px; }",
    ".c0 .c1 { float: right; }",      ":empty { display: none; }",
};

// Good for one call of write, since page, items and nextId are not reset. Its methods have to draw
// from random and take item numbers in the same way whether a piece is wanted or not. A draw made
// just for wanted pieces would shift what follows, and leaving out one item would change the rest
// of the page.
class Writer {
public:
    Writer(uint64_t seed, const std::set<int>& leftOut) : random(seed), leftOut(leftOut) {}

    Page write()
    {
        page.style = STYLE;
        for (int i = 0; i < 3; ++i) {
            const std::string rule = random.of(rules);
            if (isWanted())
                page.style += rule + " ";
        }
        // Comes before the statements, so the elements of the body are the first to receive ids,
        // and markup inside statements takes what remains.
        page.body = markup(6 + random.below(6), 3);
        for (int i = 0; i < HANDLERS; ++i)
            page.handlers.push_back(statements(1 + random.below(4)));
        // Braces evaluate from left to right, so the gesture takes its item number before the
        // statements of its step. About three steps in ten have no statements.
        for (int i = 0; i < STEPS; ++i)
            page.steps.push_back(
                {gesture(), random.chance(70) ? statements(1 + random.below(3)) : std::vector<Statement>()});
        page.items = items;
        // page is a member, which a plain return would copy.
        return std::move(page);
    }

private:
    // Takes the next number, so it must be called exactly once for a piece. With 2 in leftOut, the
    // third call is the one that returns false. The final count goes to Page::items and bounds the
    // numbers that leftOut can usefully hold.
    bool isWanted() { return !leftOut.count(items++); }

    // About a quarter of the pieces are words. depth limits the nesting: elements at depth 0 have
    // their holes left empty, so the body, begun with 3, has at most four levels of drawn
    // elements.
    std::string markup(int count, int depth)
    {
        std::string text;
        while (count--) {
            if (random.chance(25)) {
                const char* word = random.of(words);
                text += isWanted() ? word : "";
            } else {
                text += element(depth);
            }
        }
        return text;
    }

    std::string element(int depth)
    {
        // The element takes its number before its attributes and children do. A div with number 10
        // gives 11 to its class, even if that turns out empty.
        const bool wanted = isWanted();
        const Tag& tag = random.weighted(tags);
        std::string text = std::string("<") + tag.name;
        // The first ones are what most statements speak of.
        const int id = nextId < ELEMENT_IDS ? nextId++ : random.below(ELEMENT_IDS);
        // An element that is dropped at the end still uses up its id, so the others keep theirs.
        // Once ELEMENT_IDS ids are handed out, they repeat.
        text += " id='e" + std::to_string(id) + "'" + tag.attributes;
        if (std::string_view(tag.name) == "input")
            text += attribute("type", random.of(inputTypes));
        text += attribute("class", random.chance(50) ? random.of(classes) : "");
        std::string style;
        for (int i = random.below(4); i > 0; --i) {
            const Choice& choice = random.of(styles);
            const std::string value = random.of(choice.values);
            // Declarations have numbers of their own, so a reduced page can keep an element and
            // lose a single property.
            if (isWanted())
                style += std::string(choice.name) + ": " + value + "; ";
        }
        text += style.empty() ? "" : " style='" + style + "'";
        for (int i = random.below(3); i > 0; --i) {
            const Choice& choice = random.of(attributes);
            const std::string_view name = choice.name;
            if (name != "style" && name != "class" && name != "id")
                text += attribute(choice.name, random.of(choice.values));
        }
        for (int i = random.below(5); i > 0; --i)
            text += eventAttribute();

        std::string content = tag.content;
        // Holes are filled one by one, so the two panels of a tabset get separate content. The
        // loop ends because markup returns text whose own holes are filled already, and no word or
        // value contains one.
        for (size_t hole; (hole = content.find("{}")) != content.npos;)
            content.replace(hole, 2, depth > 0 ? markup(random.below(4), depth - 1) : "");
        text += ">" + content + "</" + tag.name + ">";
        // The decision takes effect here, after the children have been drawn and numbered. They
        // vanish with the element even if leftOut doesn't name them.
        return wanted ? text : "";
    }

    std::string attribute(const std::string& name, const std::string& value)
    {
        // isWanted stands first so that an empty value uses up a number too. The value goes
        // between double quotes and must not contain one itself.
        return isWanted() && !value.empty() ? " " + name + "=\"" + value + "\"" : "";
    }

    const char* event() { return random.chance(65) ? random.of(innerEvents) : random.of(events); }

    // Gives for example onresize="run(3, event, self)". In the script of toMarkup, run is the
    // function from PRELUDE that calls entry 3 of handlers.
    std::string eventAttribute()
    {
        const std::string event = this->event();
        return attribute("on" + event, "run(" + std::to_string(random.below(HANDLERS)) + ", event, self)");
    }

    std::vector<Statement> statements(int count)
    {
        std::vector<Statement> list;
        while (count--) {
            Statement statement = this->statement();
            // The statement is complete by now, with the draws it needed, so dropping it leaves
            // the next ones as they are.
            if (isWanted())
                list.push_back(std::move(statement));
        }
        return list;
    }

    Statement statement()
    {
        Statement statement;
        // The address stays valid because Kinds walks the table statementKinds and owns nothing
        // itself.
        statement.kind = &random.weighted(Kinds());
        // Without markup in the statement, this is the number that isWanted is about to use for
        // it. Markup takes numbers in between: if it starts at 100 and holds 5 items, item is 100,
        // but leftOut has to name 105 to drop the statement.
        statement.item = items;
        for (int i = 0; i < statement.kind->elements; ++i)
            statement.places[i] = place();
        statement.number = random.below(KEPT_ELEMENTS);
        switch (statement.kind->words) {
        case Words::None:
            break;
        case Words::Style:
            choose(statement, random.of(styles));
            break;
        case Words::Attribute:
            choose(statement, random.of(attributes));
            break;
        case Words::Class:
            statement.text = random.of(classes);
            break;
        case Words::PseudoClass:
            statement.text = random.of(pseudoClasses);
            break;
        case Words::Event:
            statement.text = event();
            break;
        case Words::Tag:
            statement.text = random.weighted(tags).name;
            break;
        case Words::Markup:
            statement.text = markup(1 + random.below(2), 1);
            break;
        case Words::Document:
            statement.text = "<rml><head><style>" + std::string(STYLE) + "</style></head><body" + eventAttribute();
            // It gets the focus as the document is shown.
            statement.text += ">" + markup(3, 1) + "<input/></body></rml>";
            break;
        }
        return statement;
    }

    // Puts begin and end around a bare pointer and count, so that random.weighted can walk the
    // table as it walks an array.
    struct Kinds {
        const StatementKind* begin() const { return statementKinds; }
        const StatementKind* end() const { return statementKinds + statementKindCount; }
    };

    void choose(Statement& statement, const Choice& choice)
    {
        statement.name = choice.name;
        statement.text = random.of(choice.values);
    }

    Place place()
    {
        // The weights add up to 134, so about 37 of 100 places are looked up by id.
        static constexpr struct {
            int weight;
            Place::Kind kind;
        } kinds[] = {{50, Place::ById},   {20, Place::Kept},   {25, Place::Target}, {20, Place::Self},
                     {4, Place::Focused}, {2, Place::Hovered}, {10, Place::Below},  {3, Place::Document}};
        static constexpr const char* neighbours[] = {"parent_node",  "first_child",   "last_child",
                                                     "next_sibling", "offset_parent", "owner_document"};
        Place place;
        place.kind = random.weighted(kinds).kind;
        place.number = random.below(place.kind == Place::Kept ? KEPT_ELEMENTS : ELEMENT_IDS);
        if (place.kind == Place::Below) {
            // Counts down to 0 inclusive, so the path has at least one index. An index may exceed
            // the number of children, as below in PRELUDE takes it modulo that number: 7 among 3
            // children is child 1.
            for (int i = random.below(4); i >= 0; --i)
                place.path.push_back(random.below(8));
        }
        if (random.chance(12))
            place.neighbour = random.of(neighbours);
        return place;
    }

    Gesture gesture()
    {
        static constexpr struct {
            int weight;
            Gesture::Kind kind;
        } kinds[] = {{15, Gesture::None},  {25, Gesture::Down}, {15, Gesture::Move},      {20, Gesture::Up},
                     {2, Gesture::Cancel}, {10, Gesture::Key},  {8, Gesture::Text},       {6, Gesture::Wheel},
                     {3, Gesture::Resize}, {6, Gesture::Wait},  {10, Gesture::EndEditing}};
        Gesture gesture;
        gesture.kind = random.weighted(kinds).kind;
        gesture.x = random.below(WIDTH);
        gesture.y = random.below(HEIGHT);
        gesture.finger = random.chance(80) ? 0 : 1;
        // A dropped gesture becomes None instead of vanishing, so its step keeps its statements
        // and later steps keep their index.
        if (!isWanted())
            gesture.kind = Gesture::None;
        return gesture;
    }

    Random random;
    const std::set<int>& leftOut;
    Page page;
    // items is the number the next piece gets, and nextId the next id not yet handed out.
    int items = 0, nextId = 0;
};

/// A string of Python that a script in a page can hold.
std::string quote(const std::string& text)
{
    // The text ends up inside a script element, so a less-than sign is written as \x3c, which
    // Python reads back. That escape takes exactly two hex digits, so a letter b behind it isn't
    // swallowed. Quotes and backslashes get a backslash in front: it's becomes 'it\'s'.
    std::string quoted = "'";
    for (char letter : text) {
        if (letter == '<')
            quoted += "\\x3c";
        else if (letter == '\'' || letter == '\\')
            quoted += std::string("\\") + letter;
        else
            quoted += letter;
    }
    return quoted + "'";
}

std::string toPython(const Place& place)
{
    // The expression may give None when the script runs, and do in PRELUDE then skips the
    // statement. The names event and self are parameters of the generated handlers, so the result
    // makes sense just inside one.
    const std::string number = std::to_string(place.number);
    std::string text;
    switch (place.kind) {
    case Place::ById:
        text = "e(" + number + ")";
        break;
    case Place::Kept:
        text = "kept[" + number + "]";
        break;
    case Place::Target:
        text = "target(event)";
        break;
    case Place::Self:
        text = "self";
        break;
    case Place::Focused:
        text = "context.focus_element";
        break;
    case Place::Hovered:
        text = "context.hover_element";
        break;
    case Place::Below:
        text = "below(document";
        for (int index : place.path)
            text += ", " + std::to_string(index);
        text += ")";
        break;
    case Place::Document:
        text = "page(" + number + ")";
        break;
    }
    // The first character tells whether there is a neighbour, so the pointer must not be null. A
    // kept place with number 2 and first_child gives near(kept[2], 'first_child').
    return *place.neighbour ? std::string("near(") + text + ", '" + place.neighbour + "')" : text;
}

std::string toPython(const Statement& statement)
{
    std::string action = statement.kind->python;
    // The text is filled in last, so the name of another hole inside it would stay as it is.
    const std::pair<const char*, std::string> holes[] = {{"{name}", quote(statement.name)},
                                                         {"{number}", std::to_string(statement.number)},
                                                         {"{text}", quote(statement.text)}};
    for (const auto& [hole, text] : holes) {
        // Goes on behind the inserted text, so a replacement that contained its own hole couldn't
        // keep the loop running.
        for (size_t at = 0; (at = action.find(hole, at)) != action.npos; at += text.size())
            action.replace(at, std::string_view(hole).size(), text);
    }
    std::string names, places;
    for (int i = 0; i < statement.kind->elements; ++i) {
        // The parameters are called a, b and c, so a statement can have three elements at most.
        names += std::string(i ? ", " : " ") + "abc"[i];
        places += ", " + toPython(statement.places[i]);
    }
    // Item 57 with two places gives do(57, lambda a, b: ACTION, e(3), self), indented as part of a
    // function body. The lambda delays the action until do has checked the elements, passed the
    // item to at and entered its try block.
    return "    do(" + std::to_string(statement.item) + ", lambda" + names + ": " + action + places + ")\n";
}

// "enter", "leave" and "at" belong to the player: it limits how much handlers do in a frame, and knows where they are.
constexpr auto PRELUDE = R"(
import __main__, kavo
from _foliocontrols import DataSource
if not hasattr(__main__, 'kept'):
    __main__.kept = [None] * 6
if not hasattr(__main__, 'enter'):
    __main__.enter, __main__.leave, __main__.at = lambda: True, lambda: None, lambda item: None
kept, context = __main__.kept, document.context

def e(number): return document and document.GetElementById('e%d' % number)
def near(element, neighbour): return element and getattr(element, neighbour)
def target(event): return event and event.target_element
def page(number): return context.documents[number % len(context.documents)] if len(context.documents) else None
def below(element, *path):
    for number in path:
        nodes = element.child_nodes if element else ()
        element = nodes[number % len(nodes)] if len(nodes) else None
    return element

def do(item, action, *elements):
    if None in elements or not (elements or document):
        return
    at(item)
    try:
        action(*elements)
    except Exception:
        pass

def run(number, event=None, self=None):
    if enter():
        try:
            handlers[number](event, self)
        finally:
            leave()
def listener(number): return lambda: run(number, event, self)
__main__.run = run

class Rows(DataSource):
    count = 3
    def GetNumRows(self, table): return self.count if table == 'top' else 2
    def GetRow(self, table, index, columns):
        return ['data.sub' if column == self.COLUMN_CHILD_SOURCE and table == 'top' and index == 1 else
                '' if column == self.COLUMN_CHILD_SOURCE else '<datagridexpand/>x' for column in columns]
rows = Rows('data')
def setRows(count):
    former, rows.count = rows.count, count
    if count > former:
        rows.NotifyRowAdd('top', former, count - former)
    else:
        rows.NotifyRowRemove('top', count, former - count)
)";

} // namespace

Page makePage(uint64_t seed, const std::set<int>& leftOut)
{
    return Writer(seed, leftOut).write();
}

std::string toMarkup(const Page& page)
{
    // PRELUDE sets enter, leave and at to simple defaults if __main__ has none, so the document
    // doesn't depend on a player having defined them.
    std::string script = PRELUDE;
    int count = 0;
    const auto define = [&](const std::vector<Statement>& statements) {
        // The pass keeps the function valid Python when it has no statements.
        script += "def handler" + std::to_string(count++) + "(event, self):\n    pass\n";
        for (const Statement& statement : statements)
            script += toPython(statement);
    };
    // Handlers have to come before the steps, because the event attributes call them by index from
    // 0.
    for (const auto& statements : page.handlers)
        define(statements);
    for (const Step& step : page.steps)
        define(step.statements);
    // run looks up this list when it is called, so it can be defined behind the functions that use
    // it.
    script += "handlers = [globals()['handler%d' % number] for number in range(" + std::to_string(count) + ")]\n";
    std::string gestures;
    for (size_t i = 0; i < page.steps.size(); ++i) {
        const Gesture& gesture = page.steps[i].gesture;
        // Indexed by Gesture::Kind, so the order has to match the enumerators.
        static constexpr const char* kinds[] = {"none", "down",  "move",   "up",   "cancel",     "key",
                                                "text", "wheel", "resize", "wait", "end editing"};
        // As comments the gestures do nothing when the page is loaded; they tell a reader what to
        // do by hand, and when.
        if (gesture.kind != Gesture::None)
            gestures += "<!-- before step " + std::to_string(i) + ": " + kinds[gesture.kind] + " " +
                        std::to_string(gesture.x) + " " + std::to_string(gesture.y) + ", finger " +
                        std::to_string(gesture.finger) + " -->\n";
    }
    return gestures + "<rml><head><style>" + page.style + "</style><script>" + script + "</script></head><body>" +
           page.body + "</body></rml>";
}

} // namespace random_pages
