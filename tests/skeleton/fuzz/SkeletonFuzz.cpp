/*
 * Feeds arbitrary bytes to the skeleton reader, once as the atlas and once as the skeleton. If a
 * skeleton results, its animations are played, outlined and drawn.
 */
#include "animation/fuzz/File.h"
#include "animation/fuzz/Screen.h"
#include "platform/skeleton/Skeleton.h"
#include "platform/skeleton/SkeletonReader.h"

using namespace pelio2d;

extern "C" int LLVMFuzzerInitialize(int*, char***)
{
    openScreen(BOOK_SAMPLE_PACKAGE);
    return 0;
}

/// The input stands in for each of the fox's two files.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size)
{
    const File file(data, size);
    skeleton::readSkeleton("fox/fox.json", file.path(), 1);
    if (auto* fox = skeleton::Skeleton::create(file.path(), "fox/fox_full.atlas", 1)) {
        const char* earlier = "";
        for (const char* animation : {"idle", "walk", "wave", "jump", "tail", "scarf"}) {
            // Each animation is mixed with the one before it; steps of 0.3 and 5 land inside and
            // beyond the 0.5 mix.
            fox->setMix(std::exchange(earlier, animation), animation, 0.5f);
            fox->play(0, animation, size & 1, size & 2);
            for (const float seconds : {0.3f, 5.f})
                fox->advance(seconds);
            for (size_t slot = 0; slot < fox->slots().size(); ++slot)
                fox->outline(slot);
        }
        fox->draw(Mat4::identity, 0);
    }
    // Empties the pool so that pooled objects do not pile up from input to input.
    Object::emptyPool();
    return 0;
}
