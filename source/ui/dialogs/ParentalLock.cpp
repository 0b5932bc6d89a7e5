/*
 * Asks the user to hold the picture of a named animal until the ring around it is full, and
 * reports the result as true or false. initContent draws the target animal, writes the instruction
 * and lays out three pictures in shuffled columns. A press runs beginCallback, which starts a fill
 * that ends in timerFinished; an earlier release runs endCallback, which cancels the fill and
 * drains the ring. Held pictures, the close button and the back key all answer through tell, which
 * empties the stored callback so that a second answer finds nothing.
 */
#include "ui/dialogs/ParentalLock.h"

#include "core/Debugger.h"
#include "core/Shared.h"
#include "core/Utilities.h"
#include "platform/engine/base/Director.h"
#include "platform/engine/render/Image.h"
#include "ui/widgets/CallFunc.h"
#include "ui/widgets/TouchableSpriteWithCallbacks.h"

#include <algorithm>
#include <map>
#include <random>

namespace zu {

using namespace pelio2d;
using Section = ParentalLock::Section;

namespace {

constexpr float secondsToFill = 1.1f;
constexpr int squareZ = 1, ringZ = 2;
constexpr RgbColour instructionColour{166, 166, 166};
constexpr ByteColour squareColour{208, 215, 229, 255};
/// From the middle of the body.
constexpr std::array<Vec2, 3> columns{{{-340, -130}, {0, -130}, {340, -130}}};
constexpr std::array<const char*, 8> allAnimals{"bear", "bird", "cat", "dog", "dolphine", "elephant", "frog", "horse"};

std::string sectionText(Section section)
{
    static const std::map<Section, std::string> keys{
        {Section::Gateway, "GATEWAY"}, {Section::Store, "GOOGLEPLAY"},      {Section::Settings, "SETTINGS"},
        {Section::Share, "SHARE"},     {Section::ForParents, "FORPARENTS"}, {Section::Question, "GATEWAY"}};
    // A section without an entry, such as PlayTime, gives an empty text, which makes
    // instructionFor choose the generic wording.
    const auto key = keys.find(section);
    return key == keys.end() ? "" : tr("PARENTALLOCK_SECTION", key->second).getText();
}

void replaceFirst(std::string& text, const std::string& placeholder, const std::string& value)
{
    // Only the first occurrence is replaced, and a text without the placeholder stays as it is.
    if (const size_t at = text.find(placeholder); at != text.npos)
        text.replace(at, placeholder.size(), value);
}

template <class T>
T takeRandom(std::vector<T>& list)
{
    // The list must not be empty, because the upper bound is its size minus 1. The gate draws
    // three of eight animals and at most three of three positions.
    std::random_device random;
    const auto chosen = list.begin() + std::uniform_int_distribution<size_t>(0, list.size() - 1)(random);
    T result = *chosen;
    list.erase(chosen);
    return result;
}

} // namespace

void ParentalLock::ask(Section section, Callback callback)
{
    // The callback is passed as a copy, so it can still be called here when no gate could be made.
    if (ParentalLock* gate = create(callback, section))
        gate->open();
    else
        callback(false);
}

ParentalLock* ParentalLock::create(Callback callback, Section section)
{
    auto* gate = pooled(new ParentalLock);
    if (!gate->init(CloseButtonType::Cross))
        return nullptr;
    // Section and callback are set before initContent, since the instruction is worded by the
    // section.
    gate->section = section;
    gate->callback = std::move(callback);
    gate->initContent();
    gate->setCloseButtonCallback([gate] { gate->closeButtonCallback(); });
    return gate;
}

void ParentalLock::initContent()
{
    addTitle(tr["LABEL_PARENTAL_LOCK_TITLE"], 45);
    initVectors();
    // Drawing the target removes it from the list, so neither of the other two pictures can show
    // the same animal.
    const std::string target = getRandomAnimal();

    // The body begins at the lower edge of the visible area, which wide screens raise.
    const float middle = middleOf(*header).x, top = getContentSize().height;
    const char* font = getFont(fonts::displayRegular);
    if (Label* instruction =
            place(*body, makeLabel(instructionFor(target), font, 56, instructionColour, 800), {middle, top - 235})) {
        instruction->setLineHeight(1.3f);
        instruction->setName("gate-instruction");
    }
    if (Debugger::easesParents() || Debugger::usesDevelopmentContent())
        place(*body, makeLabel("[flag5 debug: " + target + "]", font, 24, instructionColour, 800), {middle, 30});
    initPictures(target);
}

Translator::Result ParentalLock::instructionFor(const std::string& animal) const
{
    const std::string purpose = sectionText(section);
    Translator::Result instruction =
        tr[purpose.empty() ? "PARENTALLOCK_INSTRUCTION_GENERIC" : "PARENTALLOCK_INSTRUCTION"];
    replaceFirst(instruction.getText(), "{animal}", getTranslateFor(animal).getText());
    replaceFirst(instruction.getText(), "{section}", purpose);
    return instruction;
}

void ParentalLock::initVectors()
{
    // Refills both lists, so this has to run before the first animal or position is drawn.
    rings = {};
    animals.assign(allAnimals.begin(), allAnimals.end());
    freePositions.assign(columns.begin(), columns.end());
}

std::string ParentalLock::getRandomAnimal()
{
    return takeRandom(animals);
}

Vec2 ParentalLock::getRandomPosition()
{
    return takeRandom(freePositions);
}

Translator::Result ParentalLock::getTranslateFor(const std::string& animal)
{
    // The check also guarantees lowercase letters only, on which the arithmetic below relies: 'b'
    // - 'a' + 'A' is 'B', so "bear" becomes "BEAR".
    if (!std::count(allAnimals.begin(), allAnimals.end(), animal))
        return Translator::emptyResult;
    std::string name = animal;
    std::transform(name.begin(), name.end(), name.begin(), [](char letter) { return letter - 'a' + 'A'; });
    return tr("LABEL_PARENTAL_LOCK_ANIMAL", name);
}

void ParentalLock::initPictures(const std::string& target)
{
    // The number 1 marks the right answer; timerFinished compares against it. The place on screen
    // is drawn separately and tells nothing about the number.
    addPicture(1, target);
    addPicture(2, getRandomAnimal());
    addPicture(3, getRandomAnimal());
}

void ParentalLock::addPicture(int picture, const std::string& animal)
{
    Sprite* front = Sprite::create("images/parental_lock/circleForeground.png");
    ProgressRing* ring = ProgressRing::create(Sprite::create("images/parental_lock/circleBackground.png"));
    // Returns before a position is drawn. The ring slot stays null, but no touchable picture is
    // made either, so no press can reach it.
    if (!front || !ring)
        return;
    const Vec2 offset = getRandomPosition(), position = middleOf(*body) + offset;
    // An offset of -340 gives column 0, 0 gives column 1 and 340 gives column 2.
    const int column = offset.x < 0 ? 0 : offset.x > 0 ? 2 : 1, side = int(front->getContentSize().width);

    rings.at(picture - 1) = place(*body, ring, position, ringZ);
    // The tag leads squareBehind from a ring to its square, because rings are stored by picture
    // and squares by column.
    ring->setTag(column);
    ring->setName("gate-picture-" + std::to_string(picture));
    front->setAnchorPoint({0, 0});
    ring->addChild(front);
    squares.at(column) = place(*body, createSpriteSquare(side, squareColour), position, squareZ);
    // Starts invisible; beginCallback fades it in while the ring fills.
    squares[column]->setOpacity(0);

    const auto begin = [this, picture](Object*) { beginCallback(picture); };
    const auto end = [this, picture](Object*) { endCallback(picture); };
    const std::string file = "images/parental_lock/animals/" + animal + ".png";
    place(*front, TouchableSpriteWithCallbacks::create(file, begin, end), Vec2(side / 2, side / 2));
}

Sprite* ParentalLock::createSpriteSquare(int side, const ByteColour& colour)
{
    // One texel, stretched.
    auto* texture = pooled(new Texture);
    texture->initWithData(&colour, PixelFormat::Rgba8888, 1, 1, Size(side, side));
    Sprite* square = Sprite::create(texture);
    square->setScale(Shared::isRetina() ? 2 : 1);
    return square;
}

void ParentalLock::beginCallback(int picture)
{
    // One picture at a time: a second finger on another picture is ignored until the first is
    // released.
    if (pressed)
        return;
    pressed = picture;
    ProgressRing& ring = *rings.at(picture - 1);
    // Only the missing part takes time: a ring at 50 percent needs 1.1 * 0.5 = 0.55 seconds.
    const float filled = ring.getPercentage(), seconds = secondsToFill * (1 - filled / 100);
    fadeAction = FadeIn::create(seconds);
    squareBehind(ring).runAction(fadeAction);
    // The answer is the second step of the same sequence, so stopping this one action on an early
    // release also cancels the answer.
    fillAction = Sequence::create(
        {ProgressFromTo::create(seconds, filled, 100), CallFunc::create([this, picture] { timerFinished(picture); })});
    ring.runAction(fillAction);
}

void ParentalLock::endCallback(int picture)
{
    // Ignores the release of a picture whose press was ignored.
    if (picture != pressed)
        return;
    stopFilling();
    pressed = 0;
    ProgressRing& ring = *rings.at(picture - 1);
    const float filled = ring.getPercentage();
    if (filled >= 100)
        return;
    // Drains at the speed of filling: from 25 percent it takes 1.1 * 0.25 = 0.275 seconds. An
    // empty ring takes the full time, which then only matters for the fading square.
    const float seconds = filled > 0 ? secondsToFill * filled / 100 : secondsToFill;
    squareBehind(ring).runAction(FadeOut::create(seconds));
    ring.runAction(ProgressFromTo::create(seconds, filled, 0));
}

void ParentalLock::stopFilling()
{
    // Both fields are emptied before anything is stopped, so a repeated call does nothing. An
    // action without a target is skipped, as there is no node to stop it on.
    for (const Ref<Action>& action : {std::exchange(fillAction, nullptr), std::exchange(fadeAction, nullptr)})
        if (action && action->target())
            action->target()->stopAction(action);
}

void ParentalLock::timerFinished(int picture)
{
    stopFilling();
    callbackFunc(picture == 1);
}

void ParentalLock::tell(bool passed)
{
    // The callback moves into a local variable before it runs, so a call back into the gate cannot
    // answer twice and the function object lasts until it returns.
    if (const Callback called = std::exchange(callback, nullptr))
        called(passed);
}

void ParentalLock::callbackFunc(bool passed)
{
    // A gate that has already answered is not closed again from here.
    if (!callback)
        return;
    // The callback may release the last other reference to the gate, and close still needs the
    // object.
    const Ref<ParentalLock> alive(this);
    tell(passed);
    close();
}

bool ParentalLock::backPressed()
{
    // The answer false goes out before the base class handles the key, and the reference keeps the
    // gate alive through both.
    const Ref<ParentalLock> alive(this);
    closeButtonCallback();
    return StandardDialogLarge::backPressed();
}

} // namespace zu
