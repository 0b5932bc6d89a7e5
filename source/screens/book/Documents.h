#pragma once

#include "pages/RML.h"

/// A document node as large as the visible area, whose scripts reach the scene. Raises what `RML::create` raises.
RML* makeDocumentNode(const std::string& path, pelio2d::Node& scene);

/// The same for a document without which there is no book. When it is missing or empty the result is null, and the
/// application ends as failed.
RML* makeEssentialDocumentNode(const std::string& path, pelio2d::Node& scene);
