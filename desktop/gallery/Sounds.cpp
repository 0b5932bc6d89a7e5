/*
 * Builds a board of six words, each with a sound behind it. The table `SoundBoard::words` ties a
 * text to a function, and both the menu items and the key listener go through it, so a new row
 * gets its item and key without further code. Rows that need memory between presses call a method
 * of the board, which keeps the tune and the wind's state; the others go straight to the shared
 * `SoundsController`.
 */
#include "desktop/gallery/Gallery.h"
#include "platform/engine/base/Director.h"
#include "platform/engine/input/EventDispatcher.h"
#include "platform/engine/input/KeyCode.h"
#include "platform/engine/input/Listener.h"
#include "platform/engine/text/TextLabel.h"
#include "platform/engine/widgets/LabelMenuItem.h"
#include "platform/engine/widgets/Menu.h"
#include "platform/package/Log.h"
#include "sound/SoundsController.h"

using namespace pelio2d;
using namespace zu::SoundEngine;

namespace {

constexpr const char* bells[] = {"sounds/sfx/bell1.mp3", "sounds/sfx/bell2.mp3", "sounds/sfx/bell3.mp3"};
constexpr auto evening = "sounds/music/evening.ogg", festival = "sounds/music/festival.ogg";

zu::SoundsController& sounds()
{
    return *zu::SoundsController::shared();
}

void playChord()
{
    // All three bells are handed over before the one flush, so that they start together as a
    // chord.
    for (const char* bell : bells)
        sounds().playEffectSync(bell, false, 0.5f);
    sounds().syncFlush();
}

void playEcho()
{
    sounds().setSoundFilter(sounds().playEffect("sounds/sfx/pop.mp3", false), {FilterType::Echo, 300, 50});
}

/// A row of words that make sound, at a touch or at the key in front of them.
class SoundBoard : public Node {
public:
    SoundBoard();

private:
    struct Word {
        const char* text;
        // A plain function pointer, so the lambdas of the table can't capture; they get the board
        // as an argument.
        void (*play)(SoundBoard& board);
    };
    static const Word words[];

    void playMusic();
    void muffleWind();

    const char* _music = nullptr;
    int _wind = -1;
    bool _isMuffled = false;
};

/// The first character is the key.
const SoundBoard::Word SoundBoard::words[] = {
    {"1 bell", [](SoundBoard&) { sounds().playEffect(bells[0], false); }},
    {"2 chord", [](SoundBoard&) { playChord(); }},
    {"3 music", [](SoundBoard& board) { board.playMusic(); }},
    {"4 muffled wind", [](SoundBoard& board) { board.muffleWind(); }},
    {"5 backwards", [](SoundBoard&) { sounds().playReverse("sounds/voice/en/p1-1.mp3", {}); }},
    {"6 echo", [](SoundBoard&) { playEcho(); }},
};

SoundBoard::SoundBoard()
{
    std::vector<Ref<MenuItem>> items;
    float x = -560;
    for (const Word& word : words) {
        auto* label = TextLabel::create(word.text, "", 28);
        label->setFillColor({255, 226, 170, 255});
        // `word` can be held by reference because the table is static and outlives the board.
        auto* item = LabelMenuItem::create(label, [this, &word](auto*) { word.play(*this); });
        item->setAnchorPoint({0, 0.5f});
        item->setPosition(x, 270);
        // Items are anchored at their left edge: after a word 100 wide at -560 the next one starts
        // at -410.
        x += item->getContentSize().width + 50;
        items.push_back(item);
    }
    addChild(Menu::create(items));

    auto* keys = KeyListener::create();
    keys->pressed = [this](int code, Event&) {
        for (const Word& word : words)
            if (code == keyCodeOf(char32_t(word.text[0])))
                word.play(*this);
    };
    Director::shared().events().add(keys, this);
}

void SoundBoard::playMusic()
{
    // The first press finds null and picks `evening`, then the two tunes alternate. The callback
    // gets its own copy of the name, since `_music` already names the next tune when the old one
    // ends.
    _music = _music == evening ? festival : evening;
    // It loops, so it ends when the next one begins.
    sounds().playBackgroundMusicWithCallback(
        _music, [music = _music] { logLine("The music %s has ended", music); }, true, 0.5f);
}

void SoundBoard::muffleWind()
{
    // The first press just starts the wind, unfiltered. The second muffles it, the third clears it
    // again, and so on.
    if (_wind < 0) {
        _wind = sounds().playEffect("sounds/sfx/wind.ogg", true);
        return;
    }
    _isMuffled = !_isMuffled;
    if (_isMuffled)
        sounds().setSoundFilter(_wind, {FilterType::LowPass, 1250, 0});
    else
        sounds().removeAllFilters(_wind);
}

const gallery::Entry entry("sounds", "Effects, a chord, music, filters and a reversed voice; keys 1 to 6", [] {
    Scene* scene = gallery::sceneWith();
    scene->addChild(pooled(new SoundBoard));
    return scene;
});

} // namespace
