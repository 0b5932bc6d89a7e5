/*
 * Makes RML nodes the size of the visible area and ties them to a scene, raising an error or, for
 * an essential document, ending the application.
 */
#include "screens/book/Documents.h"

#include "platform/engine/base/Application.h"
#include "platform/engine/base/Director.h"
#include "platform/package/Files.h"

#include <stdexcept>

using namespace pelio2d;

RML* makeDocumentNode(const std::string& path, Node& scene)
{
    RML* node = RML::create(path, Director::shared().visibleArea().size);
    if (!node)
        throw std::runtime_error("Can't make a node for " + path);
    node->setScene(&scene);
    return node;
}

RML* makeEssentialDocumentNode(const std::string& path, Node& scene)
{
    try {
        // A file without a single "<" holds no markup and counts as empty. A missing file is left
        // to `makeDocumentNode`.
        if (Files::exists(path) && Files::text(path).find('<') == std::string::npos)
            throw std::runtime_error(path + " is empty");
        return makeDocumentNode(path, scene);
    } catch (const std::exception& error) {
        // The caller still gets control back, with null, and must check for it.
        Application::fail(std::string("The book cannot be shown: ") + error.what());
        return nullptr;
    }
}
