#pragma once

#include "pages/FolioPelioFileInterface.h"
#include "pages/FolioPelioMediaInterface.h"
#include "pages/FolioPelioRenderInterface.h"
#include "pages/FolioPelioSystemInterface.h"
#include "platform/engine/base/Geometry.h"

#include <string>
#include <vector>

namespace Folio::Core {
class Context;
}

class RML;

/// Joins scripts, the document engine and the scene.
///
/// The first call of `instance` starts them all, and runs the book's own start-up script. They live for the rest of the
/// process.
///
/// The document engine knows no nodes. So whoever works for a document node makes it the current one for that time, and
/// drawing, animations, the keyboard and the camera go to the node that is current. GL thread.
class FolioGlue {
public:
    /// Adds a script module of a higher module, to be initialised after the engine's own and before the importer. Call
    /// it before the first `instance`; adding the same one again changes nothing.
    static void addScriptModule(void (*initialise)());
    /// Raises what the start raised; a later call tries again.
    static FolioGlue* instance();
    /// Stops the document engine. Nodes that scripts still keep stay empty.
    static void end();

    /// Null when the name is taken. The caller holds the one reference.
    Folio::Core::Context* createContext(const std::string& name, const pelio2d::Vec2& size);
    void deleteContext(Folio::Core::Context* context);

    /// Null when nobody works for a node.
    RML* getCurrentNode() const { return currentNodes.empty() ? nullptr : currentNodes.back(); }
    void pushCurrentNode(RML* node) { currentNodes.push_back(node); }
    void popCurrentNode() { currentNodes.pop_back(); }

private:
    void startScripts();
    void startDocuments();

    FolioPelioSystemInterface systemInterface;
    FolioPelioFileInterface fileInterface;
    FolioPelioRenderInterface renderInterface;
    FolioPelioMediaInterface mediaInterface;
    std::vector<RML*> currentNodes;

    static FolioGlue* instance_;
};

/// Raises `std::runtime_error` when nobody works for a node.
RML& currentNode();

/// Makes a node the current one for its own life.
class CurrentNode {
public:
    explicit CurrentNode(RML* node) : glue(*FolioGlue::instance()) { glue.pushCurrentNode(node); }
    ~CurrentNode() { glue.popCurrentNode(); }
    CurrentNode(const CurrentNode&) = delete;
    CurrentNode& operator=(const CurrentNode&) = delete;

private:
    FolioGlue& glue;
};
