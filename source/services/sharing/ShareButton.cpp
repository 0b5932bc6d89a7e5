/*
 * Runs a centre button that opens and closes a ring of petals, and shares a recommendation on the
 * site whose petal is tapped. The flag `open` decides whether petal taps count. A tap goes from
 * shareContent to post, which disables the petals, builds the content from the settings and calls
 * the SDK; the answer comes to the static shareResultHandler. That handler gets no button, so it
 * finds its way back through selfPointer, which post sets beforehand. Instagram takes a path of
 * its own that leaves the petals enabled.
 */
#include "services/sharing/ShareButton.h"

#include "device/NativeManager.h"
#include "device/PLFlurry.h"
#include "network/http/Addresses.h"
#include "platform/engine/actions/Actions.h"
#include "platform/engine/base/Director.h"
#include "platform/engine/scene/Scene.h"
#include "platform/engine/scene/Sprite.h"
#include "platform/package/Log.h"
#include "services/sharing/InstagramShareManager.h"
#include "services/sharing/ShareTag.h"
#include "ui/dialogs/AlertDialog2.h"
#include "ui/widgets/MenuItemSprite.h"

namespace zu {

using namespace pelio2d;
using std::string;
using Platform = Sharing::Platform;

// One row of the table in shareContent, joining a petal's tag to the names and the platform that
// post needs.
struct ShareButton::Site {
    int tag;
    /// In analytics, and in the settings.
    const char *name, *key;
    Platform platform;
    /// Below the base address. Without one, the short link stands for the picture.
    const char* picture;
};

namespace {

// The closed flower is shrunk, not hidden, so its petals still exist behind the centre. The
// duration also sets how long the centre stays disabled after a tap.
constexpr float closedScale = 0.55f, openingSeconds = 0.5f;
constexpr int contentType = 2;

// Offsets from the centre before spacing, each about 60 long, with the rotation being the
// clockwise angle from the top. Instagram at {36, -48} has length 60 and lies 143 degrees round;
// Pinterest at {-57, 19} lies 72 degrees the other way. Move a petal and its rotation has to
// follow. The name is also the picture's file name.
const struct {
    const char* name;
    Vec2 position;
    float rotation;
    int tag;
} petals[] = {
    {"facebook", {0, 60}, 0, shareTag::facebook},
    {"instagram", {36, -48}, 143, shareTag::instagram},
    {"pinterest", {-57, 19}, -72, shareTag::pinterest},
    {"twitter", {-36, -48}, -143, shareTag::twitter},
    {"mail", {57, 19}, 72, shareTag::mail},
};

Sprite* picture(const string& name)
{
    return Sprite::create(phoneOrTablet("images/share/phone/", "images/share/") + name + ".png");
}

MenuItem* centreLook(const string& name)
{
    return MenuItemSprite::create(picture(name), picture(name), picture(name));
}

/// Null for a site that has none.
Dictionary* credentialsOf(const Value& site)
{
    const Value& settings = site["credentials"];
    Dictionary* credentials = settings.size() ? Dictionary::create() : nullptr;
    for (const string& key : settings.keys())
        credentials->set(key, settings[key].asText());
    return credentials;
}

void showAlert(const string& message, AlertDialog2::Callback answer)
{
    // The alert takes a translation result, so the finished message is wrapped in one without
    // being looked up.
    Translator::Result untranslated;
    untranslated.getText() = message;
    if (auto* alert = AlertDialog2::create(pelio2d::Director::shared().runningScene(), std::move(answer), untranslated))
        alert->showOKButton(colours::teal)->show(false);
}

string installHint(const string& application)
{
    return "Thank you, you're almost there! Just install the " + application +
           " app on your device & share your Kavo experience in no time!";
}

// The parameter is there only so that the function fits as an alert's answer; either answer
// enables the petals. It does nothing once the button of the latest post is destroyed.
void enablePetals(bool = true)
{
    if (ShareButton::selfPointer)
        ShareButton::selfPointer->setPetalsEnabled(true);
}

void reportFailure(Platform platform, const Dictionary* errors)
{
    logLine("share fail!");
    // A null dictionary counts as one without keys, so the steps after the loop still run.
    for (const string& key : errors ? errors->keys() : std::vector<string>()) {
        const Value& value = errors->get(key);
        const bool isText = value.kind() == Value::Kind::Text;
        logLine("key = %s", key.c_str());
        logLine("value = %s", isText || value.kind() == Value::Kind::Integer ? value.asText().c_str() : "no_value");
        if (key == "error_msg" && platform == Platform::Mail)
            showAlert(isText ? value.asText() : "", enablePetals);
    }
    // Every Pinterest failure is answered with the hint to install the application, and the petals
    // wait until that alert is answered. Other platforms get them back at once.
    if (platform == Platform::Pinterest)
        showAlert(installHint("Pinterest"), enablePetals);
    else
        enablePetals();
}

} // namespace

ShareButton* ShareButton::create()
{
    return pooled(new ShareButton);
}

ShareButton::ShareButton() : petalMenu(MMenu::create()), toggleMenu(MMenu::create())
{
    // Opens the SDK with the application key before a petal exists that could share.
    Sharing::open(Addresses::all()["share"]["applicationKey"].asText(), false);
    // The order of the looks matters: index 0 is the closed flower and index 1 the open one, which
    // lets toggleState use `open` as the index.
    toggle = MenuItemToggle::createWithTarget(whileAlive(this, [this](Object*) { toggleState(); }),
                                              MenuItems{centreLook("share"), centreLook("face")});
    toggle->setName("share flower");
    toggleMenu->addChild(toggle);
    addPetals();
    addChild(petalMenu);
    // Added after the petals, so the centre is drawn over them and, as touches follow the drawing
    // order, gets its taps first.
    addChild(toggleMenu);
}

ShareButton::~ShareButton()
{
    // A different button may have posted since, and its pointer must stay.
    if (selfPointer == this)
        selfPointer = nullptr;
}

void ShareButton::addPetals()
{
    // Phones spread the ring by 1.24, so the top petal moves from {0, 60} to {0, 74.4}.
    const float spacing = phoneOrTablet(1.24f, 1.f);
    for (const auto& [name, position, rotation, tag] : petals) {
        auto* petal = MenuItemSprite::create(picture(name), picture(name),
                                             whileAlive(this, [this](Object* sender) { shareContent(sender); }));
        // A petal that could not be placed is left out, and the rest of the ring is still built.
        if (!place(*petalMenu, petal, position * spacing))
            continue;
        petal->setRotation(rotation);
        petal->setTag(tag);
        petal->setName(string(name) + " petal");
    }
    petalMenu->setScale(closedScale);
    petalMenu->setContentSize({});
}

void ShareButton::setTouchEnabled(bool on)
{
    toggleMenu->setTouchEnabled(on);
    petalMenu->setTouchEnabled(on);
}

void ShareButton::setTouchMode(TouchMode mode)
{
    toggleMenu->setTouchMode(mode);
    petalMenu->setTouchMode(mode);
}

void ShareButton::toggleState()
{
    // A tap during the animation is undone: `open` as 0 or 1 picks the look that matches the real
    // state.
    if (petalMenu->runningActionCount() > 0) {
        // The toggle has already turned to its other picture.
        toggle->setSelectedIndex(open);
        return;
    }
    playClick();
    // The centre stays off until the sequence below calls enableCenter half a second later.
    toggle->setEnabled(false);
    // The event names the state before the tap.
    PLFlurry::logEvent(open ? "SHARING FLOWER open" : "SHARING FLOWER closed", "location", "FLOWER TITLE SCREEN",
                       false);
    // Flipped only after logging, so the first tap logs "closed" and then scales the petals from
    // 0.55 to 1.
    open = !open;
    petalMenu->runAction(ScaleTo::create(openingSeconds, open ? 1 : closedScale));
    // Runs beside the scaling, not after it; the delay equals the scaling time, so both end
    // together.
    petalMenu->runAction(
        Sequence::create({Delay::create(openingSeconds), Call::create(whileAlive(this, [this] { enableCenter(); }))}));
}

void ShareButton::shareContent(Object* sender)
{
    // Instagram is absent because it is handled before the table is searched. A tag found in
    // neither place shares nothing.
    static constexpr Site sites[] = {
        {shareTag::facebook, "FACEBOOK", "facebook", Platform::Facebook, "faceboook.png"},
        {shareTag::twitter, "TWITTER", "twitter", Platform::Twitter, nullptr},
        {shareTag::pinterest, "PINTEREST", "pinterest", Platform::Pinterest, "pinterest.png"},
        {shareTag::mail, "EMAIL", "mail", Platform::Mail, "mail.png"},
    };
    const auto* petal = dynamic_cast<Node*>(sender);
    // `open` is set when opening starts, so petals already answer while they grow, and stop
    // answering as soon as closing starts.
    if (!open || !petal)
        return;
    playClick();
    if (petal->getTag() == shareTag::instagram)
        return handToInstagram();
    for (const Site& site : sites)
        if (site.tag == petal->getTag())
            post(site);
}

void ShareButton::handToInstagram()
{
    // The shown manager returns false for any path, so the tap ends in the hint. The answer is
    // empty because no petals were disabled.
    if (!InstagramShareManager::shared()->shareImgFromPathToInstagram("instagram"))
        showAlert(installHint("Instagram"), {});
}

void ShareButton::post(const Site& site)
{
    setPetalsEnabled(false);
    PLFlurry::logEvent("PETAL click", "PETAL click", site.name, false);

    const Value settings = Addresses::all()["share"];
    const string link = settings["shortLink"].asText(), text = settings[site.key]["text"].asText() + link;
    content = Dictionary::create();
    content->set("content", text);
    // With the base "B/", mail gets "B/mail.png", while Twitter has no picture and gets the short
    // link.
    content->set("image", site.picture ? settings["base"].asText() + site.picture : link);
    content->set("title", settings["title"].asText());
    content->set("description", text);
    content->set("type", contentType);

    Sharing::configure(site.platform, credentialsOf(settings[site.key]));
    // Set before the call, so that even an answer given during it finds this button.
    selfPointer = this;
    // The member `content` holds the dictionary after this method returns, until the next post or
    // setContent replaces it.
    Sharing::share(site.platform, content, shareResultHandler);
    if (isPhone())
        runAction(
            Sequence::create({Delay::create(2.5f), Call::create([] { NativeManager::shared()->showShareClose(); })}));
}

// Hides the close control whatever the state. After a success the petals return once the alert is
// answered, after a cancellation at once. A state other than the three handled here leaves them
// disabled, so a later answer must release them.
void ShareButton::shareResultHandler(Sharing::State state, Platform platform, const Dictionary*,
                                     const Dictionary* errors)
{
    NativeManager::shared()->hideShareClose();
    if (state == Sharing::State::Success)
        showAlert("Thank you for sharing!", enablePetals);
    else if (state == Sharing::State::Failure)
        reportFailure(platform, errors);
    else if (state == Sharing::State::Cancelled)
        enablePetals();
}

} // namespace zu
