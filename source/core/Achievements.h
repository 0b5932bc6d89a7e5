#pragma once

#include <map>
#include <string>
#include <vector>

namespace zu {

/// A book's achievements. The ids are those of the account service.
class Achievements {
public:
    virtual ~Achievements() = default;

    /// Fills the definitions.
    virtual void generate();

    /// Entry n - 1 comes with level n. An id with a "#" marks a level without one.
    std::vector<std::string> levelAchievements;
    /// Further ones, by level.
    std::map<int, std::string> extraAchievements;
    std::map<std::string, int> achievementPoints;
    /// For the whole family, when an account logs in.
    std::string familyAchievement;
    /// Comes with the last level; empty: none.
    std::string finalAchievement;
};

} // namespace zu

/// The book's own, from its list "zulists/Achievements.plist".
class MyAchievements : public zu::Achievements {
public:
    void generate() override;
};
