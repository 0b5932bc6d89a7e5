#include "File.h"
#include "animation/programs/Dao.h"
#include "animation/shaders/GLPDo.h"

#include <cstdlib>

/// Any file is read or refused, and both readers agree.
extern "C" int LLVMFuzzerTestOneInput(const unsigned char* data, size_t size)
{
    File file(data, size);
    GLPDo engineSide;
    DUD::GLP::Dao animationSide;
    bool sound = engineSide.open(file.path());
    if (sound != animationSide.open(file.path()) || engineSide.getVertexSource() != animationSide.getVertexSource())
        std::abort();
    return 0;
}
