#pragma once

#include "platform/engine/scene/ColourLayer.h"
#include "platform/engine/scene/Scene.h"
#include "platform/package/Value.h"
#include "screens/buttonbar/StandardButtons.h"
#include "ui/widgets/BackKeyController.h"

#include <ctime>

namespace zu {

/// The closing diploma of a book, for the selected child and in its colour, with a button that saves it as a photo and
/// one that promotes the next book behind the parental gate.
///
/// It is built when it enters the scene, from the entry that DiplomaData.h describes; what that lacks is logged and
/// left out. A photo takes three answers: the capture, the photo library and a native dialog. The page lives until the
/// library has answered, even when it was left meanwhile.
class DiplomaScene : public pelio2d::ColourLayer, public BackKeyDelegate {
public:
    /// The callback gets the play-next button, or null for the back key.
    static pelio2d::Scene* scene(SenderCallback onBack);
    static DiplomaScene* create();
    bool init() override { return initWithColour({255, 255, 255, 255}); }

    void onEnter() override;
    void onEnterTransitionDidFinish() override;
    void onExit() override;
    bool backPressed() override;
    bool onTouchBegan(pelio2d::Touch& touch, pelio2d::Event& event) override { return touchBegan(touch, event); }
    bool touchBegan(pelio2d::Touch& touch, pelio2d::Event& event);

    static std::string getGameIconLabel();
    static std::string getSkillIconLabel();
    static std::string getNameAndAgeLabel();
    /// The name alone for a child born this year, and for a date that is not year, month and day.
    static std::string nameAndAge(const std::string& name, const std::string& birthDay, const std::tm& today);

    void menuHandler(Object* sender);
    void onNextGameCallback(Object* sender);
    void goToStoreCallbackParentalLock(bool passed);

    void takePhoto(Object* sender);
    void afterCapture(bool succeeded, const std::string& path);
    void afterSavingScreenShoot(bool saved);
    void afterScreenshotCallback();

private:
    void addButtonBar();
    void addCertificate(const pelio2d::Value& book);
    void addPromotion(const pelio2d::Value& nextGame);
    void chooseLink(const std::string& nextGameId);
    /// The offset counts from the centre of the visible area.
    Node* add(Node* node, const pelio2d::Vec2& offset, int z = 0);

    SenderCallback backCallback;
    pelio2d::Ref<StandardButtons> buttonBar;
    pelio2d::Ref<Node> promotionButton, avatar;
    std::string nextGameName, link;
    bool nextGameInstalled = false, busy = false;
};

} // namespace zu
