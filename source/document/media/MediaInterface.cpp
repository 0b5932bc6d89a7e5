#include "document/media/MediaInterface.h"

namespace Folio::Core {

static MediaInterface* installed = nullptr;

void MediaInterface::Install(MediaInterface* media_interface)
{
    installed = media_interface;
}

MediaInterface& MediaInterface::Get()
{
    static MediaInterface silence;
    return installed ? *installed : silence;
}

} // namespace Folio::Core
