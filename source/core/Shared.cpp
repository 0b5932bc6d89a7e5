/*
 * Holds the parts of `Shared` that lean on other modules: stored settings, the product's list, the
 * installed services and the scene tree. Most are short passages to those modules and keep nothing
 * here; only the audio type is stored. The real work lies in adding up positions along the parents
 * and in finding installed companions.
 */
#include "core/Shared.h"

#include "core/DataStorage.h"
#include "core/Product.h"
#include "core/Services.h"
#include "core/SettingsKeys.h"
#include "platform/engine/scene/Node.h"
#include "platform/package/Files.h"
#include "platform/package/Log.h"
#include "platform/package/UserDefaults.h"

#include <cmath>
#include <cstdlib>

namespace zu {

using namespace pelio2d;

void Shared::setAudioType(int type)
{
    constexpr int lastType = 3;
    audioType = type < 0 || type > lastType ? 0 : type;
    SoundServices::current().useEngine(audioType);
}

std::string Shared::getGameName()
{
    return Product::properties()["GameName"].asText();
}

int Shared::getNumberOfRuns()
{
    return int(UserDefaults::getInt(keys::numberOfRuns));
}

bool Shared::showMoreGames()
{
    return UserDefaults::getBool(keys::showMoreGames, true);
}

void Shared::startFlurry(const std::string& key, const std::string& version)
{
    AnalyticsServices::current().startFlurry(key, version);
}

std::string Shared::getWritablePath()
{
    return getWritablePathLibrary() + "tmp";
}

std::string Shared::getWritablePathLibrary()
{
    return DataStorage::getWritablePath();
}

int Shared::rand(int low, int high)
{
    // For 3 and 7 the remainder by 4 is 0 to 3, so the result is 3 to 6. The test for `high > low`
    // also keeps the divisor from being zero.
    const int number = high > low ? int(low + lrand48() % (long(high) - low)) : low;
    logLine("std::rand %i", number);
    return number;
}

Vec2 Shared::getAbsolutePosition(Node* node)
{
    Vec2 sum;
    // Climbs one parent per round. Each offset is turned and scaled by the direct parent only, so
    // a grandparent's scale doesn't reach it.
    for (Node* parent = node->getParent(); parent; node = parent, parent = node->getParent()) {
        Vec2 offset(node->getPositionX() * parent->getScaleX(), node->getPositionY() * parent->getScaleY());
        if (!parent->ignoresAnchor()) {
            const Vec2 anchor = parent->getAnchorPoint();
            const Size size = parent->getContentSize();
            // Moves the origin from the parent's anchor to its corner: a width of 200, anchor 0.5
            // and scale 2 take off 200.
            offset.x -= anchor.x * size.width * parent->getScaleX();
            offset.y -= anchor.y * size.height * parent->getScaleY();
        }
        const double turn = parent->getRotation() * M_PI / 180;
        const double cosine = std::cos(turn), sine = std::sin(turn);
        // Turns the offset about the parent's position: at 90 degrees (10, 0) becomes (0, 10).
        sum = sum + Vec2(float(offset.x * cosine - offset.y * sine), float(offset.x * sine + offset.y * cosine));
    }
    // `node` is now the topmost one, whose position has no parent to change it. A node without a
    // parent gets just its own position.
    return sum + node->getPosition();
}

void Shared::logLocalyticsInstalledGames()
{
    const Value companions = Files::properties("zulists/Promo.plist");
    std::vector<std::string> installed;
    for (const std::string& name : companions.keys()) {
        const std::string scheme = companions[name]["urlscheme"].asText();
        const size_t end = scheme.rfind("://");
        if (end != scheme.npos && DeviceServices::current().canOpenUrl(scheme))
            installed.push_back(scheme.substr(0, end));
    }
    AnalyticsServices::current().setValues(getGameName() + " [Android]", installed);
}

} // namespace zu
