#include "animation/fuzz/File.h"
#include "desktop/HeadlessHost.h"
#include "platform/engine/base/Director.h"
#include "platform/engine/base/View.h"
#include "platform/package/Package.h"
#include "ui/effects/TriSprite.h"

using namespace pelio2d;

extern "C" int LLVMFuzzerInitialize(int*, char***)
{
    static desktop::HeadlessHost& host = *new desktop::HeadlessHost({64, 64, 160, "en", "", "", ""});
    Package::setFolder(BOOK_SAMPLE_PACKAGE "/");
    Director::shared().setView(View::create("fuzz"));
    host.frames(1);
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
