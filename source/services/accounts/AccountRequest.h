#pragma once

#include "network/http/AsyncURLRequest.h"
#include "services/accounts/AchievementRegisters.h"
#include "services/accounts/Login.h"

#include <atomic>
#include <functional>
#include <memory>
#include <string>

namespace zu {

/// One request to the family account service.
///
/// A worker thread of its own does the HTTPS exchange and nothing else: what it needs is copied at the start, and the
/// reply takes effect on the GL thread, which polls once a frame. A request keeps itself alive until then, so callers
/// hold a reference only if they want to `stop` it.
///
/// An achievement enters the `AchievementsQueue` before it is sent and leaves it when the service has answered, so none
/// is lost when the program is killed. URLs carry the password, so no query and no body is logged.
class AccountRequest : public pelio2d::Object {
public:
    enum class Kind {
        Login = 1001,
        Achievement = 1004,
        Children = 1005,
        Avatar = 1006,
        ChildrenRefresh = 1007,
        QueuedAchievement = 1008,
        ForgottenPassword = 1009,
        Registration = 1010
    };
    /// Called at most once. The body is empty for any status but 200, and for a picture.
    using Callback = std::function<void(AccountRequest* request, std::string body, long status)>;
    using Thread = AsyncURLRequest::Thread;
    using Handle = pelio2d::Ref<AccountRequest>;

    /// Any other status is the reply's. One that broke off or is too large counts as no answer.
    static constexpr long pending = -1, noAnswer = 0;
    static constexpr auto familyUuid = "UUID_FAMILY";

    /// The base URL, from the package's addresses.
    static std::string api();

    // Each of these starts a request.
    static Handle loginRequest(Callback callback, const std::string& email, const std::string& password);
    static Handle forgotRequest(Callback callback, const std::string& email);
    static Handle registrationRequest(Callback callback, const std::string& email, const std::string& password);
    /// For the selected child, or the family when it has none. While the children are not known yet, and none was
    /// chosen earlier, it is only queued. Null for an empty id.
    static Handle achievementRequest(const std::string& id);
    static Handle achievementRequestForUUID(const std::string& uuid, const std::string& id);
    static Handle getpngRequest(Callback callback, const std::string& url, const std::string& path);
    /// For the two kinds of child list.
    static Handle create(Callback callback, Kind kind);

    /// Silences the callback. The reply still takes effect.
    void stop() { active = false; }
    /// Whether a reply with status 200 was taken in: it had the right shape, came for the login that is still saved,
    /// and could be stored.
    bool wasAccepted() const { return accepted; }
    /// Cancels every request and joins its worker, without any callback. For the end of the program.
    static void stopAll();

    /// By the copy in memory, and by the saved login. Both tell the analytics.
    static bool isLoggedIn();
    static bool isRealLoggedIn();
    static void logout();
    /// Unlike `logout` it keeps the anonymous profile's progress and leaves the chooser alone.
    static void cancelLogin();
    /// Sends each queued achievement that is not under way.
    static void doUnsendedAchievements();

    /// Replaces the file as a whole or not at all.
    static bool saveToFile(const std::string& path, const std::string& contents);
    /// Without carriage returns. Empty when the file is missing.
    static std::string getFromFile(const std::string& path);

private:
    AccountRequest(Kind kind, Callback callback);

    Handle start(const char* verb, const std::string& address, const std::string& body = "");
    Handle startAchievement(const std::string& uuid, const std::string& id);
    void updateThred();
    void update(float seconds);
    void finish();
    bool parseData(const std::string& body);
    bool takeLogin(const std::string& body);
    bool takeChildren(const std::string& body);
    void errors(long code, const std::string& body);
    bool isChildList() const { return kind == Kind::Children || kind == Kind::ChildrenRefresh; }
    bool isAchievement() const { return kind == Kind::Achievement || kind == Kind::QueuedAchievement; }
    const std::string& account() const { return (kind == Kind::Login ? typedLogin : savedLogin).email; }
    AchievementQueueItem queueItem() const { return {childUuid, achievementId, savedLogin.email}; }

    const Kind kind;
    Callback callback;
    /// When the request was made.
    const Login savedLogin = Login::saved();
    Login typedLogin;
    std::string avatarPath, childUuid, achievementId;
    bool active = true, accepted = false;
    /// An achievement waited or was earned before the reply, whose points may therefore be too low.
    bool missesAchievements = false;

    // The worker reads these three, and owns the next two until it has stored the status.
    const char* method = "GET";
    std::string url, requestBody;
    std::string responseBody, failure;
    std::atomic<long> status{pending};
    std::unique_ptr<Thread> thread;
};

} // namespace zu
