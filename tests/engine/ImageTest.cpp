/*
 * Checks how pictures are read and written, which pixel formats come out, and that damaged files
 * are refused. Most files are made on the spot: a small picture is saved, and its bytes are
 * written back under another name, cut short or altered. Every kind of broken file must give null
 * and one line in the log, be it a picture, a font or a particle description.
 */
#include "GlFixture.h"

#include "platform/engine/scene/ParticleSystem.h"
#include "platform/engine/text/TextLabel.h"
#include "support/Fonts.h"

using namespace pelio2d;

namespace {

class ImageTest : public GlFixture {
protected:
    static std::string bytesOf(const std::string& path)
    {
        std::ifstream file(path, std::ios::binary);
        return {std::istreambuf_iterator<char>(file), {}};
    }
};

TEST_F(ImageTest, picturesAreToldApartByTheirContent)
{
    Image saved = picture({"r ", "gb"}, 16);
    const std::string png = BOOK_TEST_OUTPUT "/saved.png", jpeg = BOOK_TEST_OUTPUT "/saved.jpg";
    ASSERT_TRUE(saved.save(png));
    ASSERT_TRUE(saved.save(jpeg));
    // The names mislead on purpose: PNG bytes under an unknown ending and JPEG bytes under that of
    // a PNG. Saving goes by the ending, loading must go by the content.
    write("avatar.dat", bytesOf(png));
    write("photo.png", bytesOf(jpeg));

    Image image;
    ASSERT_TRUE(image.load("avatar.dat"));
    EXPECT_EQ(image.format(), PixelFormat::Rgba8888);
    // PNG loses nothing, so all 32 by 32 pixels of four bytes must come back the same.
    EXPECT_TRUE(std::equal(saved.pixels(), saved.pixels() + 32 * 32 * 4, image.pixels()));
    ASSERT_TRUE(image.load("photo.png"));
    // JPEG has no alpha, hence three bytes a pixel. It is also lossy, so the red corner is only
    // asked to be bright.
    EXPECT_EQ(image.format(), PixelFormat::Rgb888);
    EXPECT_GT(image.pixels()[0], 200);

    // The flag leaves out the alpha channel, although the picture has a transparent square.
    ASSERT_TRUE(saved.save(png, true));
    ASSERT_TRUE(image.load(png));
    EXPECT_FALSE(image.hasAlpha());
    EXPECT_FALSE(saved.save(BOOK_TEST_OUTPUT "/saved.tiff"));
}

TEST_F(ImageTest, greyPicturesAreNamedAsSuch)
{
    // A PNG of 8-bit grey: one black and one white pixel.
    static const char grey[] = "\x89\x50\x4e\x47\x0d\x0a\x1a\x0a\x00\x00\x00\x0d\x49\x48\x44\x52\x00\x00\x00\x02\x00"
                               "\x00\x00\x01\x08\x00\x00\x00"
                               "\x00\xd1\x49\x20\x56\x00\x00\x00\x0b\x49\x44\x41\x54\x78\x9c\x63\x60\xf8\x0f\x00\x01"
                               "\x02\x01\x00\x42\xbe\xbc\x68"
                               "\x00\x00\x00\x00\x49\x45\x4e\x44\xae\x42\x60\x82";
    // The length is given because the data contains zero bytes, at which a C string would end. One
    // is taken off for the zero that closes the literal.
    write("grey.png", std::string(grey, sizeof grey - 1));
    Image image;
    ASSERT_TRUE(image.load("grey.png"));
    EXPECT_EQ(image.format(), PixelFormat::Grey8);
    EXPECT_EQ(image.pixels()[1], 255);
    Texture* texture = pooled(new Texture);
    EXPECT_TRUE(texture->initWithImage(image));

    ASSERT_TRUE(image.load(BOOK_TEST_DATA "/grey-with-key.png"));
    ASSERT_EQ(image.format(), PixelFormat::GreyAlpha88);
    // Two pixels of two bytes each, grey and then alpha: the key colour 0x40 has become
    // transparent, while 0x90 stays opaque.
    EXPECT_THAT(std::vector<int>(image.pixels(), image.pixels() + 4), testing::ElementsAre(0x40, 0, 0x90, 255));
}

TEST_F(ImageTest, damagedFilesGiveNullAndOneLineThatNamesThem)
{
    picture({"rg", "by"}, 32).save(BOOK_TEST_OUTPUT "/whole.png");
    picture({"rg", "by"}, 32).save(BOOK_TEST_OUTPUT "/whole.jpg");
    // The damaged files below are made from these bytes. For huge.jpg, an offset of 5 from the
    // frame marker skips the marker itself, the length (two bytes each) and the precision (one
    // byte), and reaches height and width. They take two bytes each, and 0x4e20 is 20,000.
    const std::string png = bytesOf(BOOK_TEST_OUTPUT "/whole.png"), jpeg = bytesOf(BOOK_TEST_OUTPUT "/whole.jpg");
    const std::string font = bytesOf(support::fonts::sans);
    write("cut.png", png.substr(0, png.size() / 2));
    write("cut.jpg", jpeg.substr(0, jpeg.size() - 20));
    // The decoder would make up the 20,000 by 20,000 pixels that the frame header now claims.
    write("huge.jpg", std::string(jpeg).replace(jpeg.find("\xff\xc0") + 5, 4, "\x4e\x20\x4e\x20"));
    write("text.png", "no picture");
    write("empty.png", "");
    write("cut.ttf", font.substr(0, 1000));
    write("broken.json", "{\"picture\": ");
    // This one is valid JSON, so it passes the parser and has to be refused for what it lacks.
    write("bare.json", "{\"rate\": 5}");

    auto sprite = [](const std::string& file) -> Node* { return Sprite::create(file); };
    auto label = [](const std::string& file) -> Node* { return TextLabel::create("text", file, 20); };
    auto particles = [](const std::string& file) -> Node* { return ParticleSystem::create(file); };
    const std::pair<const char*, std::function<Node*(const std::string&)>> cases[] = {
        {"cut.png", sprite},        {"cut.jpg", sprite},      {"text.png", sprite},       {"empty.png", sprite},
        {"absent.png", sprite},     {"cut.ttf", label},       {"text.png", label},        {"absent.ttf", label},
        {"broken.json", particles}, {"bare.json", particles}, {"absent.json", particles}, {"huge.jpg", sprite}};
    for (auto& [file, create] : cases) {
        // Clearing the log makes each case answer for its own line only.
        log.clear();
        EXPECT_EQ(create(file), nullptr) << file;
        // One matcher stands for exactly one line: silence fails, and so does a second complaint
        // about the same file.
        EXPECT_THAT(log.lines(), testing::ElementsAre(testing::HasSubstr(file)));
    }
}

} // namespace
