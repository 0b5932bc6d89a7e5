// The data side of KavoAccountController.

#include "core/Report.h"
#include "core/Shared.h"
#include "core/Textures.h"
#include "platform/engine/scene/Sprite.h"
#include "platform/package/JsonFile.h"
#include "services/accounts/AccountFiles.h"
#include "services/accounts/KavoAccountController.h"
#include "services/accounts/KavoAccountItem.h"

#include <boost/algorithm/hex.hpp>
#include <openssl/evp.h>

#include <algorithm>
#include <cstdio>

namespace zu {

using namespace pelio2d;
using Json = rapidjson::Value;

namespace {

// The ids 0 to 20 have a picture in the package.
constexpr int builtInAvatars = 21;
/// Each child costs a texture, and may cost a download.
constexpr size_t maxChildren = 100;
constexpr float firstLayoutDelay = 1.2f;

/// Null where there is no such member, or no object.
const Json& member(const Json& object, const char* name)
{
    // Static because a reference to it is returned. Being null, it can be passed in again, so a
    // chain of lookups needs no checks in between.
    static const Json none;
    return object.IsObject() && object.HasMember(name) ? object[name] : none;
}

std::string textOf(const Json& value)
{
    return value.IsString() ? std::string(value.GetString(), value.GetStringLength()) : "";
}

std::string uuidOf(const Json& child)
{
    return textOf(member(child, "uuid"));
}

/// Null until the service has sent one for this login.
rapidjson::Document cachedList()
{
    return parseJson(AccountRequest::getFromFile(accountFilePath(Shared::getLoginEmail())));
}

// The pointers lead into the given list, so the caller must keep that document while using them.
// Entries without a uuid are left out and do not count towards the limit.
std::vector<const Json*> childrenOf(const Json& list)
{
    std::vector<const Json*> children;
    if (const Json& array = member(list, "children"); array.IsArray())
        for (const Json& child : array.GetArray())
            if (!uuidOf(child).empty() && children.size() < maxChildren)
                children.push_back(&child);
    return children;
}

std::string md5(const std::string& text)
{
    unsigned char digest[EVP_MAX_MD_SIZE];
    unsigned size = 0;
    // MD5 sets the size to 16 bytes, which become 32 digits. generateChildrens compares them to
    // see whether the list has changed.
    EVP_Digest(text.data(), text.size(), digest, &size, EVP_md5(), nullptr);
    std::string digits;
    boost::algorithm::hex_lower(digest, digest + size, std::back_inserter(digits));
    return digits;
}

/// What was finished for the family, before it had children or before they were known, is the selected child's.
void handLevelsOn()
{
    const std::string family = Shared::getLoginEmail();
    for (const bool extra : {false, true}) {
        const int levels = Shared::getNumberOfFinishedLevelForUUID(family, extra);
        if (levels == 0)
            continue;
        // The higher count wins: 7 for the family and 4 for the child give the child 7, while a
        // child with 9 keeps 9. The family then goes to 0, so the next call has nothing to hand
        // on.
        Shared::resetNumberOfFinishLevelTo(std::max(levels, Shared::getNumberOfFinishedLevel(extra)), extra);
        Shared::resetNumberOfFinishLevelToForUUID(0, family, extra);
    }
}

Ref<Texture> roundTextureOrNull(const std::string& path)
{
    // Running out of memory is treated like a missing picture, so callers can fall back to another
    // one. Other exceptions pass through.
    try {
        return Ref<Texture>::adopt(getRoundTexture(path.c_str(), 0, colours::white));
    } catch (const std::bad_alloc&) {
        return nullptr;
    }
}

} // namespace

bool KavoAccountController::isChildless()
{
    const auto list = cachedList();
    // A list that has not arrived yet is not an empty one, so the answer is false until an object
    // is stored.
    return list.IsObject() && childrenOf(list).empty();
}

Kid KavoAccountController::getKidStructForUUID(const std::string& uuid)
{
    const auto list = cachedList();
    for (const Json* child : childrenOf(list))
        if (uuidOf(*child) == uuid)
            return getKidStructFromJson(*child, false);
    return {};
}

Kid KavoAccountController::getKidStructFromJson(const Json& child, bool applyPoints)
{
    Kid kid;
    kid.uuid = uuidOf(child);
    kid.name = textOf(member(child, "name"));
    kid.birthDay = textOf(member(child, "birthDay"));
    kid.gender = textOf(member(child, "gender"));
    // Stored before kid.points is read below, so applied points show up in the result. Without
    // applyPoints the reply's number is ignored and the points kept on the device stand.
    if (const Json& points = member(child, "points"); applyPoints && points.IsInt())
        Shared::setPointsForUUID(points.GetInt(), kid.uuid);
    kid.points = Shared::getPointsForUUID(kid.uuid);
    if (const Json& colour = member(child, "color"); colour.IsString())
        kid.color = stringColorToUint32(textOf(colour));

    const Json& avatar = member(child, "avatar");
    kid.avatarUrl = textOf(member(member(member(avatar, "instances"), "280x280"), "url"));
    // A built-in picture counts only when avatar is null or absent. An avatar object takes
    // precedence, even one without a usable URL.
    if (const Json& id = member(child, "avatarId"); avatar.IsNull() && id.IsInt())
        kid.avatarId = id.GetInt();
    return kid;
}

uint32_t KavoAccountController::stringColorToUint32(const std::string& text)
{
    // Starts as opaque black and puts the first pair of digits in the lowest byte: "FF8000" gives
    // 0xFF0080FF. Channels beyond the end of the text stay 0, as do pairs that are not
    // hexadecimal.
    uint32_t colour = 0xFF000000;
    for (size_t channel = 0; channel < 3 && 2 * channel < text.size(); ++channel)
        colour |= uint8_t(std::strtol(text.substr(2 * channel, 2).c_str(), nullptr, 16)) << 8 * channel;
    return colour;
}

Ref<Texture> KavoAccountController::getCachedAvatar(const std::string& uuid)
{
    const std::string path = accountFilePath(uuid);
    if (!canOpenFile(path))
        return nullptr;
    const Ref<Texture> texture = roundTextureOrNull(path);
    // A file that yields no texture is deleted, so that later calls do not try it again.
    if (!texture)
        std::remove(path.c_str());
    return texture;
}

Sprite* KavoAccountController::getSpriteFromUUID(const std::string& uuid, int width)
{
    const Kid kid = getKidStructForUUID(uuid);
    // The cached picture is used only while the list names a URL, since the file may outlast the
    // avatar it came from. After it come the built-in picture, the general one and finally an
    // empty sprite.
    Ref<Texture> texture = kid.avatarUrl.empty() ? nullptr : getCachedAvatar(uuid);
    if (!texture && kid.avatarId >= 0 && kid.avatarId < builtInAvatars)
        texture = roundTextureOrNull("accounts/avatars/" + std::to_string(kid.avatarId) + ".png");
    if (!texture)
        texture = roundTextureOrNull("accounts/avatar.png");
    if (!texture)
        return Sprite::create();
    Sprite* sprite = Sprite::create(texture.get());
    // A texture 280 wide shown at width 140 gets the scale 0.5.
    sprite->setScale(width / sprite->getContentSize().width);
    return sprite;
}

void KavoAccountController::checkIfProfileChanged()
{
    if (const Login saved = Login::saved(); Login::inMemory() != saved) {
        if (!instance)
            goToMenuAfterChange("state changed");
        // From here on isLoggedIn, which goes by the copy in memory, speaks of the saved login.
        // The check below relies on that.
        saved.copyToMemory();
    }

    const auto list = cachedList();
    const std::vector<const Json*> children = childrenOf(list);
    // Fetched before the selection is replaced, because the last condition asks what was selected
    // earlier.
    const std::string selected = Shared::getSelectedProfileId();
    const auto isSelected = [&](const Json* child) { return uuidOf(*child) == selected; };
    if (!AccountRequest::isLoggedIn() || children.empty())
        return;
    const bool isThere = std::any_of(children.begin(), children.end(), isSelected);
    if (!isThere)
        Shared::setSelectedProfileId(uuidOf(*children.front()));
    // Must follow the selection above, as the levels go to whichever child is selected now.
    handLevelsOn();
    // An empty earlier selection means that this was the first choice, not that a child vanished,
    // so the game is not interrupted.
    if (!isThere && !selected.empty() && !instance)
        goToMenuAfterChange("no selected child");
}

void KavoAccountController::goToMenuAfterChange(const char* reason)
{
    logLine("%s", reason);
    if (const auto callback = gotoMenuCallback)
        callback();
    else
        ZU_REPORT("Account state was changed, but no callback to call!");
}

void KavoAccountController::reloadIfExistsSomeInstance(bool animated)
{
    if (instance)
        instance->generateChildrens(animated);
}

void KavoAccountController::reloadIfExistsSomeInstanceOnline()
{
    checkIfProfileChanged();
    if (instance)
        return instance->regenerateFromServer();
    // With no chooser open there is nothing to redraw, so the answer only leads to another check
    // of login and selection.
    AccountRequest::create([](auto...) { checkIfProfileChanged(); }, AccountRequest::Kind::ChildrenRefresh);
    if (Login::saved().isComplete())
        AccountRequest::doUnsendedAchievements();
}

void KavoAccountController::takeChildList(bool hasAllPoints)
{
    // The digest covers the text of the list alone. Clearing it makes the next generateChildrens
    // rebuild even if only points kept elsewhere have changed.
    if (instance)
        instance->dataHash.clear();
    checkIfProfileChanged();

    const auto list = cachedList();
    const std::vector<const Json*> children = childrenOf(list);
    // Called for its side effect of storing the points; the returned Kid is dropped. If the reply
    // may lack achievements, the device's points are left alone.
    if (hasAllPoints)
        for (const Json* child : children)
            getKidStructFromJson(*child, true);
    // A family's own points come with its account. Stopped, the request cannot undo a later login.
    if (const Login login = Login::saved(); children.empty())
        AccountRequest::loginRequest({}, login.email, login.password)->stop();
    AccountRequest::doUnsendedAchievements();
}

std::string KavoAccountController::getDataHash()
{
    return instance ? instance->dataHash : "";
}

void KavoAccountController::regenerateFromServer()
{
    // Silences the previous refresh, so only the newest one reports back to this chooser.
    if (const auto earlier = std::exchange(refreshRequest, nullptr))
        earlier->stop();
    if (!AccountRequest::isRealLoggedIn())
        return reloadIfExistsSomeInstance(false);
    refreshRequest =
        AccountRequest::create(whileAlive(this, [this](auto... reply) { regenerateFromServerComplete(reply...); }),
                               AccountRequest::Kind::ChildrenRefresh);
    AccountRequest::doUnsendedAchievements();
}

void KavoAccountController::regenerateFromServerComplete(AccountRequest*, std::string, long status)
{
    refreshRequest = nullptr;
    // After a failure the items on screen stay as they are.
    if (status != 200)
        return;
    // Without items no layout is to come that a rebuild could wait for.
    if (laidOut || itemsByUuid.empty())
        return reloadIfExistsSomeInstance(false);
    // The items still await their first layout, so the rebuild is only noted, in the flags that
    // generateChildrens sets when it is not idle.
    regeneratePending = true;
    regenerateAnimated = false;
}

void KavoAccountController::generateChildrens(bool animated)
{
    // Several calls during this time merge into one pending rebuild, and the last one decides
    // whether it is animated.
    if (!idle) {
        regeneratePending = true;
        regenerateAnimated = animated;
        return;
    }
    if (!AccountRequest::isRealLoggedIn())
        return showGhostInstead(animated);

    const std::string path = accountFilePath(Login::saved().email);
    if (!canOpenFile(path)) {
        // Needs no callback, because the reply takes effect without one. The ghost button stands
        // in until then.
        AccountRequest::create({}, AccountRequest::Kind::Children);
        return showGhostInstead(animated);
    }

    // Settles login and selection before any item is built from the list.
    checkIfProfileChanged();
    const std::string text = AccountRequest::getFromFile(path), digest = md5(text);
    if (digest == dataHash)
        return logLine("There is no need to reload data - md5 is same");
    removeChildrens(animated);
    dataHash = digest;
    showChildList(text, animated);
}

void KavoAccountController::showGhostInstead(bool animated)
{
    removeChildrens(animated);
    generateGhostButton(animated);
    // Without a digest the next list is built even if its text equals the one shown before the
    // ghost.
    dataHash.clear();
}

void KavoAccountController::showChildList(const std::string& text, bool animated)
{
    const auto list = parseJson(text);
    if (!member(list, "children").IsArray())
        return;
    const std::vector<const Json*> children = childrenOf(list);
    // Also reached when the array has entries but none of them has a uuid.
    if (children.empty())
        return generateFamilyButton(animated);
    for (const Json* child : children)
        addChildren(getKidStructFromJson(*child, false));
    // A single child leaves nothing to choose. Taking the first item relies on addChildren having
    // entered it in the map.
    if (children.size() == 1)
        itemsByUuid.begin()->second->setTouchEnabled(false);
    if (animated)
        after(firstLayoutDelay, [this] { reposition(true); });
    else
        reposition(false);
}

} // namespace zu
