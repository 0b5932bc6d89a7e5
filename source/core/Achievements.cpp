/*
 * Loads a book's achievement definitions from a property list into the containers that the base
 * class has emptied.
 */
#include "core/Achievements.h"

#include "core/Product.h"

namespace zu {

void Achievements::generate()
{
    levelAchievements.clear();
    extraAchievements.clear();
    achievementPoints.clear();
}

} // namespace zu

void MyAchievements::generate()
{
    // Must come first: levels are appended, so a second call would otherwise double them.
    Achievements::generate();
    const pelio2d::Value list = zu::Product::newestList("zulists/Achievements.plist", {"levels"});
    for (size_t i = 0; i < list["levels"].size(); i++)
        levelAchievements.push_back(list["levels"][i].asText());
    // The keys are text, so each is converted to a number through a Value.
    for (const std::string& level : list["extra"].keys())
        extraAchievements[int(pelio2d::Value(level).asInt())] = list["extra"][level].asText();
    for (const std::string& id : list["points"].keys())
        achievementPoints[id] = int(list["points"][id].asInt());
    familyAchievement = list["family"].asText();
    finalAchievement = list["final"].asText();
}
