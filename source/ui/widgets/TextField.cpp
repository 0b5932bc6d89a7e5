/*
 * Runs the input of a text field from tap to keyboard and back. `focus` attaches the field; typed
 * bytes then arrive in `insertText`, pass the delegate, and go through `append` and `setString` to
 * the label, after which the change callback is told. `unfocus` detaches it and slides the scene
 * back. The label shows either the text or the placeholder, each with its own colour, so `focused`
 * and the emptiness of `getString` decide which look applies. The static `currentFocused` links
 * all fields.
 */
#include "ui/widgets/TextField.h"

#include "core/Shared.h"
#include "core/Translator.h"
#include "device/NativeManager.h"
#include "platform/engine/actions/Actions.h"
#include "platform/engine/base/Director.h"
#include "platform/engine/input/EventDispatcher.h"
#include "platform/engine/input/Touch.h"
#include "platform/engine/scene/Scene.h"
#include "platform/package/Log.h"
#include "ui/widgets/CallFunc.h"
#include "ui/widgets/Theme.h"

#include <algorithm>

namespace zu {

using namespace pelio2d;

namespace {

constexpr int passwordKeyboard = 12;
constexpr float sceneMoveSeconds = 0.1f;
/// Of the field's height, above and below it: accents and descenders are not cut off.
constexpr float clipMargin = 0.2f;

/// Whether the text begins with a Hebrew or Arabic character, by the first byte of its UTF-8.
bool growsLeftwards(const std::string& text)
{
    // These lead bytes cover U+05C0 to U+06FF. Text that starts with a digit or a space counts as
    // growing rightwards, whatever follows.
    return !text.empty() && uint8_t(text[0]) >= 0xD7 && uint8_t(text[0]) <= 0xDB;
}

} // namespace

TextField* TextField::create(const std::string& text, const std::string& fontFile, float fontSize, bool allowOverflow)
{
    auto* field = pooled(new TextField);
    return field->initWithString(text, fontFile, fontSize, allowOverflow) ? field : nullptr;
}

bool TextField::initWithString(const std::string& text, const std::string& fontFile, float fontSize, bool overflows)
{
    allowOverflow = overflows;
    textFont = placeholderFont = fontFile;
    if (!EditableLabel::initWithString(text, fontFile, fontSize))
        return false;
    cursor = place(*this, TextLabel::create("|", fontFile, fontSize), {});
    cursor->setVisible(false);
    setColor(textColor);
    return true;
}

TextField::~TextField()
{
    stopListening();
    // The static pointer doesn't own the field; left in place, it would have the next `focus` call
    // a destroyed object.
    if (currentFocused == this)
        currentFocused = nullptr;
}

void TextField::onEnter()
{
    EditableLabel::onEnter();
    touchListener = TouchListener::create();
    touchListener->began = [this](Touch& touch, Event& event) { return onTouchBegan(touch, event); };
    touchListener->moved = [this](Touch& touch, Event& event) { onTouchMoved(touch, event); };
    touchListener->ended = [this](Touch& touch, Event& event) { onTouchEnded(touch, event); };
    pelio2d::Director::shared().events().add(touchListener, touchPriority);
}

void TextField::onExit()
{
    stopListening();
    // Leaving the scene tree resets the scene's position at once instead of starting the move of
    // `unfocus`. The stopped move no longer reaches its closing call, so the flag is cleared here
    // too.
    if (focused) {
        closeInput();
        if (Node* scene = ownScene()) {
            if (sceneMove)
                scene->stopAction(sceneMove);
            scene->setPosition(0, 0);
        }
        enableAnimation();
    }
    EditableLabel::onExit();
}

void TextField::stopListening()
{
    if (const Ref<TouchListener> added = std::exchange(touchListener, nullptr))
        pelio2d::Director::shared().events().remove(added);
}

Rect TextField::area() const
{
    const Size whole(std::trunc(size.width), std::trunc(size.height));
    // With a size of 200.7 by 40 and the anchor in the middle, this gives the origin (-100, -20)
    // and the size 200 by 40.
    return {{-whole.width * getAnchorPoint().x, -whole.height * getAnchorPoint().y}, whole};
}

bool TextField::onTouchBegan(Touch& touch, Event&)
{
    const bool isInside = area().containsPoint(toNodeFromAnchor(touch.location()));
    if (isInside)
        focus();
    else
        unfocus();
    return isInside;
}

void TextField::focus()
{
    // This may be the field itself: a second tap ends its input and starts it anew.
    if (currentFocused)
        currentFocused->unfocus();
    currentFocused = this;
    NativeManager::setKeyboardType(keyboardType);
    focused = true;
    useTextLook();
    // The label may be showing the placeholder, which `getString` doesn't return. Setting the text
    // again replaces it, and since `focused` is already true the placeholder stays away and the
    // cursor appears.
    setString(getString());
    attach();
}

void TextField::unfocus()
{
    if (!focused)
        return;
    closeInput();
    logLine("TEXTFIELD UNFOCUS");
    moveScene({0, 0});
}

void TextField::closeInput()
{
    // Cleared first, because the placeholder and the cursor depend on it, and because an `unfocus`
    // caused by the closing keyboard then does nothing.
    focused = false;
    if (currentFocused == this)
        currentFocused = nullptr;
    placePlaceholder();
    setCursor();
    detach();
    NativeManager::shared()->closeKeyboard();
}

void TextField::setPasswordMode(bool on)
{
    setSecure(on);
    placePlaceholder();
    if (on)
        keyboardType = passwordKeyboard;
}

void TextField::setTextColor(const RgbColour& colour)
{
    textColor = colour;
    setColor(colour);
    placePlaceholder();
}

void TextField::setColor(const RgbColour& colour)
{
    EditableLabel::setColor(colour);
    if (cursor)
        cursor->setColor(colour);
}

void TextField::useTextLook()
{
    setFont(textFont);
    setColor(textColor);
}

void TextField::setPlaceHolder(const std::string& text)
{
    placeholder = text;
    placePlaceholder();
}

void TextField::setPlaceholderFont(const std::string& fontFile)
{
    placeholderFont = fontFile;
    placePlaceholder();
}

void TextField::setPlaceholderColor(const RgbColour& colour)
{
    placeholderColor = colour;
    placePlaceholder();
}

void TextField::placePlaceholder()
{
    if (focused || !getString().empty() || placeholder.empty())
        return;
    // Past the editable label, which would take it for typed text and hide it in password mode.
    TextLabel::setString(placeholder);
    setColor(placeholderColor);
    const std::string language = tr.getLanguage();
    if (language != "zh" && language != "ru" && language != "ja" && !placeholderFont.empty())
        setFont(placeholderFont);
}

void TextField::setCursor()
{
    if (!cursor)
        return;
    cursor->setVisible(focused);
    cursor->setPosition(growsLeftwards(getString()) ? 0 : getContentSize().width, getContentSize().height / 2);
}

void TextField::setString(const std::string& text)
{
    // An empty field without focus may wear the placeholder's font and colour, which the new text
    // must not inherit.
    if (!focused && getString().empty())
        useTextLook();
    EditableLabel::setString(text);
    placePlaceholder();
    setCursor();
}

void TextField::insertText(const char* bytes, size_t length)
{
    const Ref<TextField> alive(this);
    const auto isAllowed = [this](const std::string& text) {
        return !inputDelegate() || inputDelegate()->allowsInsertion(*this, text);
    };
    // What follows a line break is dropped: "ab\ncd" adds "ab" and then, if the delegate allows
    // the break, ends the input.
    const std::string typed(bytes, std::find(bytes, bytes + length, '\n'));
    if (!typed.empty()) {
        if (!isAllowed(typed))
            return;
        append(typed);
    }
    if (typed.size() < length && isAllowed("\n"))
        unfocus();
}

void TextField::append(const std::string& typed)
{
    std::string text = getString() + typed;
    if (uppercase)
        for (char& letter : text)
            if (letter >= 'a' && letter <= 'z')
                letter = char(letter - 'a' + 'A');
    setString(text);

    // Each deletion tells the change itself, so the callback can see text that is still too long.
    // With a limit of 5, "abcd" plus "xyz" takes two deletions and three calls. The width counts
    // as well, so `setSize` must come before typing.
    while (!allowOverflow && isTooLong()) {
        const size_t before = getString().size();
        deleteBackward();
        // The delegate may veto every deletion.
        if (getString().size() >= before)
            break;
    }
    tellChange();
}

bool TextField::isTooLong() const
{
    return getContentSize().width > size.width || (maxLength != -1 && int(getString().size()) > maxLength);
}

void TextField::deleteBackward()
{
    const Ref<TextField> alive(this);
    const size_t before = getString().size();
    EditableLabel::deleteBackward();
    if (getString().size() != before)
        tellChange();
}

void TextField::tellChange()
{
    // Called through a copy, so that the callback may replace itself while it runs.
    if (const ChangeCallback callback = textChangedCallback)
        callback(this);
}

void TextField::keyboardWillShow(const KeyboardNotice&)
{
    const Node* scene = ownScene();
    if (!focused || !scene)
        return;
    // The scene may still stand where it was moved for another field.
    const float y = Shared::getAbsolutePosition(this).y - scene->getPositionY();
    // For a visible height of 800, a field at 300 in a scene already raised by 100 rests at 200,
    // so the scene goes to 600 - 200 = 400.
    moveScene({0, std::trunc(pelio2d::Director::shared().visibleArea().size.height / 4 * 3 - y)});
    animationInProgress = true;
}

Node* TextField::ownScene()
{
    Node* node = this;
    while (node && !dynamic_cast<Scene*>(node))
        node = node->getParent() ? node->getParent() : node->host();
    return node;
}

void TextField::moveScene(const Vec2& target)
{
    Node* scene = ownScene();
    if (!scene)
        return;
    sceneMove = Sequence::create({MoveTo::create(sceneMoveSeconds, target), CallFunc::create(enableAnimation)});
    // An earlier move, up or down, would otherwise compete with the new one for the scene's
    // position.
    scene->stopActions();
    scene->runAction(sceneMove);
}

void TextField::visit(Renderer& renderer, const Mat4& parentTransform, uint32_t parentFlags)
{
    if (!isVisible())
        return;
    const Rect field = area();
    const Vec2 margin(0, field.size.height * clipMargin);
    const Rect shown(field.origin + getAnchorPointInPoints() - margin, field.size + Size(margin * 2));
    // The end of a long text stays in view.
    const float excess = std::max(getContentSize().width - size.width, 0.f);
    // Text 300 wide in a field of 200, anchored in the middle, moves by 100 * (0.5 - 1) = -50,
    // which brings its right end to the field's edge; leftward text moves by +50. The clip
    // rectangle doesn't take part in the shift.
    const float shift = excess * (getAnchorPoint().x - (growsLeftwards(getString()) ? 0 : 1)) * getScaleX();

    clip.begin(renderer, nodeToWorld().transform(shown));
    EditableLabel::visit(renderer, parentTransform * Mat4::translation(shift, 0), parentFlags);
    clip.end(renderer);
}

} // namespace zu
