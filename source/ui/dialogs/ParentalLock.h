#pragma once

#include "platform/engine/scene/ProgressRing.h"
#include "ui/dialogs/StandardDialog.h"

#include <array>

namespace zu {

/// The parental gate: names an animal in a sentence that a young child cannot read, and shows three in random order.
///
/// The callback runs once. It gets true only when the named picture was held until its ring was full; another picture,
/// the close button and the back key give false. When the gate leaves with its scene or with all dialogs, it gets
/// nothing. Pictures are numbered 1 to 3, and the named one is 1.
class ParentalLock : public StandardDialogLarge {
public:
    using Callback = std::function<void(bool passed)>;
    /// Chooses the wording.
    enum class Section {
        Generic = 0,
        Gateway = 1,
        Store = 2,
        Settings = 5,
        Share = 6,
        ForParents = 7,
        Question = 8,
        PlayTime = 9,
        WebsiteLink = 10,
        GameLink = 11
    };

    /// Opens a gate. The callback gets false if none can be made.
    static void ask(Section section, Callback callback);
    /// Not yet open.
    static ParentalLock* create(Callback callback, Section section);
    void initContent();
    virtual void initPictures(const std::string& target);
    virtual void initVectors();

    /// Each takes what it returns out of its list.
    std::string getRandomAnimal();
    pelio2d::Vec2 getRandomPosition();
    static Translator::Result getTranslateFor(const std::string& animal);
    static pelio2d::Sprite* createSpriteSquare(int side, const pelio2d::ByteColour& colour);

    void beginCallback(int picture);
    void endCallback(int picture);
    void timerFinished(int picture);
    void callbackFunc(bool passed);
    void closeButtonCallback() { tell(false); }
    bool backPressed() override;

private:
    Translator::Result instructionFor(const std::string& animal) const;
    void addPicture(int picture, const std::string& animal);
    pelio2d::Sprite& squareBehind(const pelio2d::ProgressRing& ring) const { return *squares.at(ring.getTag()); }
    void stopFilling();
    void tell(bool passed);

    std::vector<std::string> animals;
    std::vector<pelio2d::Vec2> freePositions;
    /// By picture, and by column.
    std::array<pelio2d::Ref<pelio2d::ProgressRing>, 3> rings;
    std::array<pelio2d::Ref<pelio2d::Sprite>, 3> squares;
    pelio2d::Ref<pelio2d::Action> fillAction, fadeAction;
    /// The picture that is held, or 0.
    int pressed = 0;
    Callback callback;
    Section section = Section::Generic;
};

} // namespace zu
