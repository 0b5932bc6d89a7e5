#include "Host.h"

#include "document/render/RenderInterface.h"
#include "document/render/Texture.h"
#include "document/render/TextureDatabase.h"

#include <gmock/gmock.h>

namespace Folio::Core {
namespace {

using ::testing::ElementsAre;
using ::testing::IsEmpty;
using ::testing::UnorderedElementsAre;

/// Hands out a new handle for every picture but those that are missing.
class Pictures : public RenderInterface {
public:
    void RenderGeometry(Vertex*, int, unsigned short*, int, TextureHandle, const Vector2f&) override {}
    void EnableScissorRegion(bool) override {}
    void SetScissorRegion(int, int, int, int) override {}

    bool LoadTexture(TextureHandle& handle, Vector2i& dimensions, const String& source) override
    {
        return Make(handle, dimensions, std::string("file ") + source.CString());
    }
    bool DudTexture(TextureHandle& handle, Vector2i& dimensions, const String& source) override
    {
        return Make(handle, dimensions, std::string("dud ") + source.CString());
    }
    bool GenerateTexture(TextureHandle& handle, const unsigned char* pixels, const Vector2i& size) override
    {
        Vector2i unused;
        return Make(handle, unused, "pixels " + std::to_string(pixels[size.x * size.y * 4 - 1]));
    }
    void ReleaseTexture(TextureHandle handle) override { released.push_back(handle); }

    std::vector<std::string> loaded;
    std::vector<TextureHandle> released;

private:
    bool Make(TextureHandle& handle, Vector2i& dimensions, const std::string& source)
    {
        loaded.push_back(source);
        handle = loaded.size();
        dimensions = Vector2i(64, 32);
        return source.find("missing") == std::string::npos;
    }
};

class Textures : public ::testing::Test {
protected:
    ~Textures() noexcept override {}
    void SetUp() override { TextureDatabase::Initialise(); }
    void TearDown() override { TextureDatabase::Shutdown(); }

    LogKeeper host;
    Pictures pictures;
};

TEST_F(Textures, AreSharedBySourceUnlessTheyRunOnTheirOwn)
{
    const struct {
        const char* source;
        const char* loaded;
        bool shared;
    } cases[] = {
        {"lamp.png", "file pages/lamp.png", true},
        {"lamp.png!", "file pages/lamp.png!", false},
        {"?dud::lamp.dud", "dud lamp.dud", false},
    };
    for (const auto& expected : cases) {
        pictures.loaded.clear();
        Texture first, second;
        EXPECT_TRUE(first.Load(expected.source, "pages/one.rml"));
        EXPECT_TRUE(second.Load(expected.source, "pages/two.rml"));
        EXPECT_THAT(pictures.loaded, IsEmpty()) << "nothing is loaded before it is shown";

        EXPECT_EQ(first.GetHandle(&pictures) == second.GetHandle(&pictures), expected.shared) << expected.source;
        EXPECT_EQ(pictures.loaded.front(), expected.loaded);
        EXPECT_EQ(pictures.loaded.size(), expected.shared ? 1u : 2u);
    }
}

TEST_F(Textures, AMissingPictureIsAskedForAndReportedOnce)
{
    Texture texture;
    EXPECT_TRUE(texture.Load("missing.png", ""));
    for (int frame = 0; frame < 3; ++frame) {
        EXPECT_EQ(texture.GetHandle(&pictures), 0u);
        EXPECT_EQ(texture.GetDimensions(&pictures), Vector2i(0, 0));
    }
    EXPECT_THAT(host.Take(), ElementsAre("Failed to load texture from missing.png."));
    EXPECT_EQ(pictures.loaded.size(), 1u);
}

TEST_F(Textures, AReleaseReachesEveryAnimationOfOneSource)
{
    Texture first, second;
    first.Load("?dud::lamp.dud", "");
    second.Load("?dud::lamp.dud", "");
    const TextureHandle handles[] = {first.GetHandle(&pictures), second.GetHandle(&pictures)};
    TextureDatabase::ReleaseTextures();
    EXPECT_THAT(pictures.released, UnorderedElementsAre(handles[0], handles[1]));
    EXPECT_EQ(first.GetHandle(&pictures), 3u) << "shown again, it is loaded again";
}

TEST_F(Textures, AFontSourceMeansOnlyWhatALivingFontAnnounced)
{
    const String announced = "?font::0x1000/0x2000/0";
    TextureDatabase::AnnounceFontTexture(announced, [](Vector2i& size) {
        size = Vector2i(1, 1);
        return std::unique_ptr<const unsigned char[]>(new unsigned char[4]{255, 255, 255, 77});
    });

    Texture known, forged;
    known.Load(announced, "");
    forged.Load("?font::0x3000/0x2000/0", "");
    EXPECT_NE(known.GetHandle(&pictures), 0u);
    EXPECT_EQ(known.GetDimensions(&pictures), Vector2i(1, 1));
    EXPECT_EQ(forged.GetHandle(&pictures), 0u);

    TextureDatabase::WithdrawFontTexture(announced);
    TextureDatabase::ReleaseTextures();
    EXPECT_EQ(known.GetHandle(&pictures), 0u);
    EXPECT_THAT(pictures.loaded, ElementsAre("pixels 77"));
}

} // namespace
} // namespace Folio::Core
