#include "platform/engine/render/GlResource.h"

#include "platform/engine/render/GlRecord.h"

#include <vector>

namespace pelio2d {

namespace {

unsigned contextsMade = 0;
unsigned currentContext = 0;

// Never destroyed: what scripts hold dies after all static objects.
std::vector<GlResource*>& living()
{
    static auto& resources = *new std::vector<GlResource*>;
    return resources;
}

} // namespace

void GlResource::contextMade()
{
    currentContext = ++contextsMade;
    GlRecord::shared().forget();
}

void GlResource::contextEnds()
{
    currentContext = 0;
}

GlResource::GlResource() : _place(living().size())
{
    living().push_back(this);
}

GlResource::~GlResource()
{
    GlResource* last = living().back();
    living()[_place] = last;
    last->_place = _place;
    living().pop_back();
}

void GlResource::joinContext()
{
    _context = currentContext;
}

bool GlResource::isInContext() const
{
    return currentContext && _context == currentContext;
}

void GlResource::recreateAll()
{
    // All go before the first comes back: a new name may equal an old one.
    for (GlResource* resource : living())
        resource->dropGl();
    GlRecord::shared().forget();
    for (size_t place = 0; place < living().size(); ++place)
        living()[place]->makeGl();
}

} // namespace pelio2d
