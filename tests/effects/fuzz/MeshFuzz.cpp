/*
 * Feeds arbitrary bytes to TriSprite as a mesh file and, if a mesh comes of them, runs its point
 * lookup, collision, inside test and drawing. The pool is emptied after each input, so objects do
 * not pile up between runs.
 */
#include "animation/fuzz/File.h"
#include "animation/fuzz/Screen.h"
#include "ui/effects/TriSprite.h"

using namespace pelio2d;

extern "C" int LLVMFuzzerInitialize(int*, char***)
{
    openScreen(BOOK_SAMPLE_PACKAGE);
    return 0;
}

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size)
{
    const File file(data, size);
    if (TriSprite* mesh = TriSprite::create(file.path(), 1)) {
        const Vec2 corner = mesh->getPointWithIndexGlobal(size);
        std::vector<MathOperations::Collision> crossings;
        mesh->updateCollisionPoints(crossings, corner, {50, 50});
        mesh->isInside(corner);
        mesh->customDraw(Mat4::identity);
    }
    Object::emptyPool();
    return 0;
}
