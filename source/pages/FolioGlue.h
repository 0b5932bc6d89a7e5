#pragma once

#include "document/elements/Plugin.h"
#include "document/values/FileInterface.h"
#include "document/values/SystemInterface.h"
#include "pages/FolioPelioMediaInterface.h"
#include "pages/FolioPelioRenderInterface.h"
#include "platform/engine/Geometry.h"

#include <boost/python/object_fwd.hpp>

#include <chrono>
#include <string>
#include <vector>

class RML;

/// The document engine's clock, log and keyboard.
class FolioPelioSystemInterface : public Folio::Core::SystemInterface {
public:
    Folio::Core::Time GetElapsedTime() override;
    bool LogMessage(Folio::Core::Log::Type type, const Folio::Core::String& message) override;
    // For the current node; `std::runtime_error` without one.
    void ActivateKeyboard() override;
    void DeactivateKeyboard() override;

private:
    // Double clicks and timers must not jump with the device's wall clock.
    const std::chrono::steady_clock::time_point startTime = std::chrono::steady_clock::now();
};

/// Files of documents, along the search paths. A handle is the address of its reader.
class FolioPelioFileInterface : public Folio::Core::FileInterface {
public:
    /// Raises `std::runtime_error` for a file that cannot be read.
    Folio::Core::FileHandle Open(const Folio::Core::String& path) override;
    void Close(Folio::Core::FileHandle file) override;
    size_t Read(void* buffer, size_t size, Folio::Core::FileHandle file) override;
    bool Seek(Folio::Core::FileHandle file, long offset, int origin) override;
    size_t Tell(Folio::Core::FileHandle file) override;
};

/// Joins scripts, the document engine and the scene.
///
/// The first call of `instance` starts them all, in an order that counts, and runs the book's own start-up script. They
/// live for the rest of the process.
///
/// The document engine knows no nodes. So whoever works for a document node makes it the current one for that time, and
/// drawing, animations, the keyboard and the camera go to the node that is current. GL thread.
class FolioGlue {
public:
    /// Raises what the start raised; a later call tries again.
    static FolioGlue* instance();
    static void end();

    /// Null when the name is taken. The caller holds the one reference.
    Folio::Core::Context* createContext(const std::string& name, const pelio2d::Vec2& size);
    void deleteContext(Folio::Core::Context* context);

    /// Null when nobody works for a node.
    RML* getCurrentNode() const { return currentNodes.empty() ? nullptr : currentNodes.back(); }
    void pushCurrentNode(RML* node) { currentNodes.push_back(node); }
    void popCurrentNode() { currentNodes.pop_back(); }

private:
    FolioGlue();
    ~FolioGlue();

    FolioPelioSystemInterface systemInterface;
    FolioPelioFileInterface fileInterface;
    FolioPelioRenderInterface renderInterface;
    FolioPelioMediaInterface mediaInterface;
    std::vector<RML*> currentNodes;

    static FolioGlue* instance_;
};

/// Makes a node the current one for its own life.
class CurrentNode {
public:
    explicit CurrentNode(RML* node) { FolioGlue::instance()->pushCurrentNode(node); }
    ~CurrentNode() { FolioGlue::instance()->popCurrentNode(); }
    CurrentNode(const CurrentNode&) = delete;
    CurrentNode& operator=(const CurrentNode&) = delete;
};

/// A whole file as a byte string, or None: downloaded content before the package's, as documents find their files. The
/// caller holds the interpreter's lock.
boost::python::object getAsset(const std::string& path);
