#include "Canvas.h"
#include "ShownPage.h"

#include "document/text/FontDatabase.h"

namespace Folio::Core {
namespace {

/// A page of 800 by 600 whose texts can be looked at.
class TextPage : public ShownPage {
protected:
    ~TextPage() noexcept override {}

    void SetUp() override
    {
        ShownPage::SetUp();
        for (const auto& [family, file] : fonts)
            ASSERT_TRUE(FontDatabase::LoadFontFace(file, family, Font::STYLE_NORMAL, Font::WEIGHT_NORMAL));
        context->SetRenderInterface(&canvas);
    }

    static constexpr std::pair<const char*, const char*> fonts[] = {
        {"Sans", "/usr/share/fonts/truetype/dejavu/DejaVuSans.ttf"},
        {"Serif", "/usr/share/fonts/truetype/dejavu/DejaVuSerif.ttf"},
        {"Andika", "/usr/share/fonts/truetype/andika/Andika-Regular.ttf"},
        {"Amiri", "/usr/share/fonts/opentype/fonts-hosny-amiri/Amiri-Regular.ttf"},
        {"Hei", "/usr/share/fonts/truetype/wqy/wqy-microhei.ttc"},
    };

    Canvas canvas{800, 600};
};

TEST_F(TextPage, Smoke)
{
    Show("body { font-family: Sans; font-size: 24px; color: black; } p { display: block; margin: 4px; }",
         "<p>Hello <i>World</i> AVATAR file fluffy SMALL</p>"
         "<p style=\"font-family: Amiri; direction: rtl; font-charset: auto;\">السَّلامُ عليكم (كتاب) يا أصدقاء</p>"
         "<p style=\"font-charset: auto;\">a&#x301;e&#x300;o&#x308; Ça va? e&#x323; fi</p>"
         "<p style=\"font-family: Hei; font-charset: auto;\">你好，世界！</p>"
         "<p style=\"direction: rtl; font-charset: auto;\">שלום לכולם</p>");
    canvas.Save("smoke.png");
}

} // namespace
} // namespace Folio::Core
