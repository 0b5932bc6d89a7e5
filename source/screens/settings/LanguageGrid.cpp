#include "screens/settings/LanguageGrid.h"

#include "core/Debugger.h"
#include "core/Report.h"
#include "core/SettingsKeys.h"
#include "core/Utilities.h"
#include "platform/engine/base/Director.h"
#include "platform/package/Files.h"
#include "platform/package/UserDefaults.h"
#include "screens/settings/SettingsAnalyticsController.h"
#include "screens/settings/SettingsParts.h"
#include "ui/dialogs/DialogTools.h"
#include "ui/widgets/Mirroring.h"

#include <algorithm>

namespace zu {

using namespace pelio2d;

namespace {

constexpr auto languageList = "zulists/Languages.plist";
constexpr RgbColour currentColour{66, 174, 231}, otherColour{130, 130, 130};

/// The search paths come first: the texts may lie in the language's downloaded pack.
bool load(const std::string& code)
{
    Shared::setLangString(code);
    return tr.setLanguage(code.c_str());
}

} // namespace

void LanguageGrid::readLanguages(const std::set<std::string>& ignored)
{
    languages.clear();
    const std::vector<std::string> shipped = Shared::getAllLanguages();
    const Value known = Files::properties(languageList);
    if (known.kind() != Value::Kind::List)
        return logWarning("%s holds no list of languages", languageList);
    for (size_t i = 0; i < known.size(); i++) {
        const Language language{known[i]["code"].asText(), known[i]["name"].asText()};
        const bool isAllowed =
            !ignored.count(language.code) && std::count(shipped.begin(), shipped.end(), language.code);
        if (language.code.empty() || language.name.empty())
            logWarning("Entry %zu of %s lacks its code or name", i, languageList);
        else if (isAllowed || Debugger::usesDevelopmentContent())
            languages.push_back(language);
    }
}

std::string LanguageGrid::currentCode() const
{
    const std::string& current = tr.getLanguage();
    const auto offered = [&](size_t length) {
        return std::find_if(languages.begin(), languages.end(), [&](const Language& one) {
            return one.code.substr(0, length) == current.substr(0, length);
        });
    };
    const auto exact = offered(std::string::npos), sameLanguage = offered(2);
    return exact != languages.end() ? exact->code : sameLanguage != languages.end() ? sameLanguage->code : current;
}

void LanguageGrid::fillLargeDialog()
{
    setContentSize(pelio2d::Director::shared().visibleArea().size - Size(0, 90));
    setAnchorPoint({0.5f, 0.5f});
}

float LanguageGrid::largeGridHeight(const Layout& layout) const
{
    const int rows = (int(languages.size()) + layout.columns - 1) / layout.columns;
    return (layout.flagSide + 105) * rows + 95;
}

void LanguageGrid::makeList(const Size& size)
{
    list = KavoListView::create();
    list->setContentSize(size);
    list->setScrollBarAutoHide(false);
}

float LanguageGrid::addLargeList(float gridHeight)
{
    constexpr float trackWidth = 88;
    const auto [width, height] = getContentSize();
    makeList({width, height});
    addChild(list);
    if (height >= gridHeight) {
        list->setScrollBarEnabled(false);
        return width;
    }
    Node* track = DialogTools::ColoredRect::create({trackWidth, height}, {0.773f, 0.792f, 0.796f, 1});
    track->setAnchorPoint(mirroredAnchor({1, 0}));
    track->setPosition(mirrored({width, 0}, width));
    list->addProtectedChild(track);
    list->setScrollBarPosition(mirrored({trackWidth / 2, 5}, width));
    return width - trackWidth;
}

std::vector<Ref<Node>> LanguageGrid::addFlags(Node& parent, Menu& menu, const Layout& layout, const Size& grid,
                                              const std::string& hiddenCode)
{
    const Vec2 shift(ltrOrRtl(0.f, layout.rtlShift), 0);
    const int columnStep = int((grid.width - 2 * layout.margin) / (layout.columns - 1));
    // So that a drag that begins on a flag scrolls the list.
    menu.setSwallowsTouches(false);
    menu.setContentSize(grid);
    placeAnchored(parent, &menu, {0, 0}, shift);

    const std::string current = currentCode();
    std::vector<Ref<Node>> flags;
    for (size_t i = 0; i < languages.size(); i++) {
        const auto& [code, name] = languages[i];
        if (code == hiddenCode)
            continue;
        const int column = int(flags.size()) % layout.columns, row = int(flags.size()) / layout.columns;
        const Vec2 top(column * columnStep + layout.margin, grid.height - row * layout.rowHeight);

        auto* flag = MenuItemSpriteBlended::create(
            spriteOrStandIn(layout.flagFolder + code + ".png", {layout.flagSide, layout.flagSide}),
            [this](Object* sender) { languageButtonCallback(sender); }, BlendMultiply(FloatColour(0.6f, 0.6f, 0.6f, 1)),
            BlendDesaturate(0.8f));
        flag->setTag(int(i));
        flag->setName("flag-" + code);
        flags.push_back(place(menu, flag, top - Vec2(0, layout.flagDepth)));

        const RgbColour colour = code == current ? currentColour : otherColour;
        Label* label = makeLabel(name, getFont(fonts::body, code), layout.nameSize, colour);
        label->setBox(layout.nameBox);
        place(parent, label, top + shift - Vec2(0, layout.nameDepth));
    }
    return flags;
}

std::string LanguageGrid::accept(const Object* flag)
{
    const std::string& code = languages.at(size_t(dynamic_cast<const Node&>(*flag).getTag())).code;
    if (!ready || code == currentCode())
        return {};
    ready = false;
    playClick();
    return code;
}

void LanguageGrid::setLanguage(const std::string& code)
{
    SettingsAnalyticsController::getInstance()->setClosedFrom("language");
    const std::string before = Shared::getLang();
    if (!load(Shared::codeToRead(code))) {
        logWarning("There are no texts in the language %s", code.c_str());
        if (!load("en")) {
            ZU_REPORT("Failed to load fallback language");
            load(before);
        }
    }
    UserDefaults::setText(keys::chosenLanguage, code);
    UserDefaults::flush();
    goToMenu();
}

} // namespace zu
