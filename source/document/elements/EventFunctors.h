#pragma once

namespace Folio::Core {

class Dictionary;
class ElementReference;
template <typename T>
class StringBase;

/// Sends one event to every element that it is called with. Refers to the caller's name and parameters.
class FolioEventFunctor {
public:
    FolioEventFunctor(const StringBase<char>& event, const Dictionary& parameters, bool interruptible)
        : event(&event), parameters(&parameters), interruptible(interruptible)
    {
    }
    void operator()(const ElementReference& element) const;

private:
    const StringBase<char>* event;
    const Dictionary* parameters;
    bool interruptible;
};

/// Sets or clears one pseudo-class on every element that it is called with.
class PseudoClassFunctor {
public:
    PseudoClassFunctor(const StringBase<char>& pseudo_class, bool set) : pseudo_class(&pseudo_class), set(set) {}
    void operator()(const ElementReference& element) const;

private:
    const StringBase<char>* pseudo_class;
    bool set;
};

} // namespace Folio::Core
