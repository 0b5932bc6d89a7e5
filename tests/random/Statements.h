#pragma once

#include "document/elements/ElementReference.h"
#include "document/values/String.h"

#include <string>

namespace Folio::Core {
class Context;
class Event;
class EventListener;
} // namespace Folio::Core

namespace random_pages {

/// What the statements of a page without scripts reach.
class Stage {
public:
    virtual ~Stage() = default;
    virtual Folio::Core::Context* context() = 0;
    virtual Folio::Core::EventListener* newListener(int handler) = 0;
    virtual void keep(int slot, Folio::Core::Element* element) = 0;
    virtual Folio::Core::Event* event() = 0;
    virtual void setRows(int count) = 0;
};

struct Call {
    Stage& stage;
    Folio::Core::Element *a, *b, *c;
    int number;
    Folio::Core::String name, text;
};

/// The kinds of random text that statements take.
enum class Words { None, Style, Attribute, Class, PseudoClass, Event, Tag, Markup, Document };

/// One row of the language that random pages are written in, as Python and as C++.
///
/// The Python may name the elements a, b and c, "context" and "node"; {name}, {text} and {number} stand for the random
/// words. Either does nothing when one of its elements is missing.
struct StatementKind {
    int weight;
    int elements;
    Words words;
    const char* python;
    /// Null for what only scripts can do.
    void (*run)(Call&);
};

extern const StatementKind statementKinds[];
extern const int statementKindCount;

} // namespace random_pages
