/*
 * Lets the core reach the accounts through one object that holds no state of its own and forwards
 * to AccountRequest, KavoAccountController or the register of granted achievements.
 */
#include "services/accounts/AccountsModule.h"

#include "core/Services.h"
#include "services/accounts/AchievementRegisters.h"
#include "services/accounts/KavoAccountController.h"

namespace zu {
namespace {

using std::string;

class Accounts : public AccountServices {
    bool isLoggedIn() override { return AccountRequest::isLoggedIn(); }
    bool isChildless() override { return KavoAccountController::isChildless(); }
    void refreshChildren() override { KavoAccountController::reloadIfExistsSomeInstanceOnline(); }
    Callback goToMenu() override { return KavoAccountController::getGotoMenuCallback(); }

    void sendAchievement(const string& id) override { AccountRequest::achievementRequest(id); }
    // The owner goes in as the uuid and the login stays empty, so the key is the owner followed by
    // the id.
    bool isGranted(const string& owner, const string& id) override { return granted().isSended({owner, id}); }
    void rememberGranted(const string& owner, const string& id) override { granted().add({owner, id}); }
    void forgetGranted(const string& owner) override { granted().removeAllAchievementsForUUID(owner); }

    static AchievementsSended& granted() { return *AchievementsSended::shared(); }
};

} // namespace

void installAccounts()
{
    static auto* accounts = new Accounts;
    AccountServices::install(accounts);
    // Takes the entries from the file again, even if shared() made the register earlier.
    AchievementsQueue::shared()->syncIn();
    AchievementsSended::shared()->syncIn();
}

} // namespace zu
