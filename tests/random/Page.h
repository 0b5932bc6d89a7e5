#pragma once

#include <set>
#include <string>
#include <vector>

namespace random_pages {

struct StatementKind;

/// Where a statement finds an element. All of it depends on the page alone, never on an address or the time.
struct Place {
    enum Kind { ById, Kept, Target, Self, Focused, Hovered, Below, Document };
    Kind kind = ById;
    int number = 0;
    /// From the document down, each the index of a child.
    std::vector<int> path;
    /// Last a step to a neighbour, such as "parent_node", or nothing.
    const char* neighbour = "";
};

struct Statement {
    int item;
    const StatementKind* kind;
    Place places[3];
    int number;
    std::string name, text;
};

/// What the host does before a frame.
struct Gesture {
    enum Kind { None, Down, Move, Up, Cancel, Key, Text, Wheel, Resize, Wait, EndEditing };
    Kind kind = None;
    int x = 0, y = 0;
    int finger = 0;
};

struct Step {
    Gesture gesture;
    std::vector<Statement> statements;
};

/// A page with everything that will happen in it. Both players carry out the same one: as calls of the document engine,
/// or as Python in a page of the book.
///
/// Every element, attribute, statement and input is an item with a number. Those left out don't change the others, so a
/// page that fails can be made smaller.
struct Page {
    /// Elements with the ids "e0", "e1" and so on. Event attributes call "run(HANDLER, event, self)".
    std::string style, body;
    std::vector<std::vector<Statement>> handlers;
    std::vector<Step> steps;
    int items = 0;
};

constexpr int WIDTH = 400, HEIGHT = 300;
constexpr int KEPT_ELEMENTS = 6;
constexpr int ELEMENT_IDS = 30;
constexpr int MOST_ELEMENTS = 400;

Page makePage(uint64_t seed, const std::set<int>& leftOut = {});

/// The page as a file, which `lanterns` or a test can open too.
std::string toMarkup(const Page& page);

} // namespace random_pages
