#pragma once

#include "document/elements/Plugin.h"

#include <unordered_map>

class RML;

/// Remembers for every element the node that was the current one when it was made.
///
/// Elements outlive their node when scripts hold them, and die whenever the interpreter's collector runs, also while
/// another node is the current one.
class ElementOwners : public Folio::Core::Plugin {
public:
    static ElementOwners& shared();

    int GetEventClasses() override { return EVT_ELEMENT; }
    void OnElementCreate(Folio::Core::Element* element) override;
    void OnElementDestroy(Folio::Core::Element* element) override { owners.erase(element); }

    /// For a node that dies: its elements stop their media and call nobody back any more.
    void detachElements(const RML& node);

private:
    std::unordered_map<Folio::Core::Element*, const RML*> owners;
};
