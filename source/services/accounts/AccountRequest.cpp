#include "services/accounts/AccountRequest.h"

#include "core/Shared.h"
#include "core/Utilities.h"
#include "network/http/Addresses.h"
#include "network/http/HttpClient.h"
#include "platform/engine/base/Callback.h"
#include "platform/engine/base/Director.h"
#include "platform/engine/base/Scheduler.h"
#include "platform/package/Files.h"
#include "platform/package/JsonFile.h"
#include "platform/package/Log.h"
#include "services/accounts/AccountFiles.h"
#include "services/accounts/AchievementRegisters.h"
#include "services/accounts/KavoAccountController.h"

#include <boost/thread/exceptions.hpp>
#include <rapidjson/stringbuffer.h>
#include <rapidjson/writer.h>

#include <algorithm>

namespace zu {

using pelio2d::logLine;
using pelio2d::logWarning;
using Handle = AccountRequest::Handle;

namespace {

constexpr int timeoutSeconds = 5;
constexpr unsigned maxLine = 65536;
constexpr size_t maxJsonBytes = 256 << 10, maxPictureBytes = 8 << 20;

/// Whether the service may still take an achievement that it answered in this way. It may be restarting, or busy, and
/// a wrong login may be put right.
bool isWorthRepeating(long status)
{
    const bool isServersFault = status / 100 == 5;
    return isServersFault || status == AccountRequest::noAnswer || status == 403 || status == 408 || status == 429;
}

std::vector<Handle>& underWay()
{
    static auto* requests = new std::vector<Handle>;
    return *requests;
}

std::string jsonString(const std::string& text)
{
    rapidjson::StringBuffer buffer;
    rapidjson::Writer<rapidjson::StringBuffer>(buffer).String(text.data(), rapidjson::SizeType(text.size()));
    return buffer.GetString();
}

std::string urlWithLogin(const std::string& path, const Login& login)
{
    return AccountRequest::api() + path + "?email=" + urlEscape(login.email) + "&password=" + urlEscape(login.password);
}

/// Empty when that is not known: no child has been chosen before the family's children were known.
std::string selectedRecipient()
{
    const std::string profile = Shared::getSelectedProfileId();
    return !profile.empty() && profile == Shared::getLoginEmail() ? AccountRequest::familyUuid : profile;
}

bool checkLogin(const Login& login)
{
    reportRegistered(login.isComplete());
    return login.isComplete();
}

} // namespace

std::string AccountRequest::api()
{
    // A book without accounts names no service. Its requests end as invalid URLs.
    return Addresses::all().has("accounts") ? Addresses::accounts() : "";
}

AccountRequest::AccountRequest(Kind kind, Callback callback) : kind(kind), callback(std::move(callback)) {}

Handle AccountRequest::loginRequest(Callback callback, const std::string& email, const std::string& password)
{
    const auto request = Handle::adopt(new AccountRequest(Kind::Login, std::move(callback)));
    request->typedLogin = {email, password};
    return request->start("GET", urlWithLogin("/user/me", request->typedLogin));
}

Handle AccountRequest::forgotRequest(Callback callback, const std::string& email)
{
    return Handle::adopt(new AccountRequest(Kind::ForgottenPassword, std::move(callback)))
        ->start("POST", api() + "/user/password/forgot?email=" + urlEscape(email), "{}");
}

Handle AccountRequest::registrationRequest(Callback callback, const std::string& email, const std::string& password)
{
    return Handle::adopt(new AccountRequest(Kind::Registration, std::move(callback)))
        ->start("PUT", api() + "/user",
                R"({"email":)" + jsonString(email) + R"(, "password":)" + jsonString(password) + "}");
}

Handle AccountRequest::achievementRequest(const std::string& id)
{
    if (id.empty())
        return nullptr;
    return Handle::adopt(new AccountRequest(Kind::Achievement, {}))->startAchievement("", id);
}

Handle AccountRequest::achievementRequestForUUID(const std::string& uuid, const std::string& id)
{
    return Handle::adopt(new AccountRequest(Kind::QueuedAchievement, {}))->startAchievement(uuid, id);
}

Handle AccountRequest::getpngRequest(Callback callback, const std::string& url, const std::string& path)
{
    const auto request = Handle::adopt(new AccountRequest(Kind::Avatar, std::move(callback)));
    request->avatarPath = path;
    return request->start("GET", url);
}

Handle AccountRequest::create(Callback callback, Kind kind)
{
    if (!PELIO_CHECK(kind == Kind::Children || kind == Kind::ChildrenRefresh))
        return nullptr;
    const auto request = Handle::adopt(new AccountRequest(kind, std::move(callback)));
    return request->start("GET", urlWithLogin("/child", request->savedLogin));
}

Handle AccountRequest::startAchievement(const std::string& uuid, const std::string& id)
{
    childUuid = uuid.empty() ? selectedRecipient() : uuid;
    achievementId = id;
    AchievementsQueue::shared()->add(queueItem());
    for (const Handle& request : underWay())
        request->missesAchievements = true;
    if (childUuid.empty()) {
        // It waits in the queue for the list of children.
        if (std::none_of(underWay().begin(), underWay().end(), [](auto& request) { return request->isChildList(); }))
            create({}, Kind::Children);
        return this;
    }

    const bool isForFamily = childUuid == familyUuid;
    logLine(isForFamily ? "send family achievement" : "send child achievement");
    logLine("request: %s/achievement", api().c_str());
    return start("PUT", urlWithLogin("/achievement", savedLogin),
                 R"({"achievement":)" + jsonString(id) + (isForFamily ? "" : R"(,"child":)" + jsonString(childUuid)) +
                     "}");
}

Handle AccountRequest::start(const char* verb, const std::string& address, const std::string& body)
{
    missesAchievements = !AchievementsQueue::shared()->itemsFor(account()).empty();
    method = verb;
    url = address;
    requestBody = body;
    thread = std::make_unique<Thread>([this] { updateThred(); });
    underWay().emplace_back(this);
    // A scheduler that a dialog installs is thrown away with it, and would take the reply along.
    pelio2d::Director::shared().services().addUpdate(this, [this](float seconds) { update(seconds); });
    return this;
}

void AccountRequest::updateThred()
{
    long result = noAnswer;
    try {
        const boost::posix_time::seconds timeout(timeoutSeconds);
        httpclient::HttpClient client(std::string(method), url, timeout, timeout, timeout, maxLine);
        if (!requestBody.empty()) {
            client.headersOut().add("Content-Type", "application/json");
            client << requestBody << std::flush;
        }
        responseBody = client.readBody(kind == Kind::Avatar ? maxPictureBytes : maxJsonBytes);
        result = int(client.status());
    } catch (const std::exception& error) {
        failure = error.what();
    } catch (const boost::thread_interrupted&) {
        return;
    }
    status.store(result, std::memory_order_release);
}

void AccountRequest::update(float)
{
    const long code = status.load(std::memory_order_acquire);
    if (code == pending)
        return;

    const Handle alive(this);
    // While this request still counts as under way, so that a failed one is not repeated at once.
    if (kind == Kind::Achievement)
        doUnsendedAchievements();
    finish();

    const Callback report = std::exchange(callback, nullptr);
    const std::string body = std::exchange(responseBody, {});
    constexpr int noContent = 204;
    if (code == 200 || (isAchievement() && code == noContent))
        accepted = parseData(body);
    else
        errors(code, body);
    // The service has taken all that waited here, and its figures count from now on.
    if (isAchievement() && Login::saved() == savedLogin && AchievementsQueue::shared()->itemsFor(account()).empty())
        KavoAccountController::reloadIfExistsSomeInstanceOnline();
    if (!active)
        return;
    if (accepted && kind == Kind::Children)
        KavoAccountController::reloadIfExistsSomeInstance(true);
    if (report)
        report(this, code == 200 && kind != Kind::Avatar ? body : "", code);
}

void AccountRequest::finish()
{
    thread.reset();
    pelio2d::Director::shared().services().removeAll(this);
    underWay().erase(std::find(underWay().begin(), underWay().end(), this));
}

void AccountRequest::stopAll()
{
    while (!underWay().empty()) {
        const Handle request = underWay().back();
        request->finish();
        request->callback = nullptr;
    }
}

bool AccountRequest::parseData(const std::string& body)
{
    Login::saved().copyToMemory();
    switch (kind) {
    case Kind::Login:
        return takeLogin(body);
    case Kind::Children:
    case Kind::ChildrenRefresh:
        return takeChildren(body);
    case Kind::Avatar:
        return saveToFile(avatarPath, body) && saveToFile(pictureSourcePath(avatarPath), url);
    case Kind::Achievement:
    case Kind::QueuedAchievement:
        logLine("achievement - %s ok - %s", kind == Kind::Achievement ? "normal" : "from quoe", achievementId.c_str());
        AchievementsQueue::shared()->remove(queueItem());
        return true;
    default:
        return true;
    }
}

bool AccountRequest::takeLogin(const std::string& body)
{
    const rapidjson::Document user = pelio2d::parseJson(body);
    if (!user.IsObject()) {
        logWarning("The reply to the login is no JSON object");
        return false;
    }
    // An attempt that was given up must not replace a later login.
    if (!typedLogin.isComplete() || (!active && Login::saved() != savedLogin))
        return false;
    if (typedLogin != savedLogin) {
        typedLogin.save();
        const Achievements* book = Shared::getAchievements();
        if (book && !book->familyAchievement.empty() &&
            !AchievementsSended::shared()->isSended({typedLogin.email, book->familyAchievement}))
            achievementRequestForUUID(familyUuid, book->familyAchievement);
    }

    if (const auto points = user.FindMember("points"); points != user.MemberEnd() && points->value.IsInt()) {
        logLine("family points: %d", points->value.GetInt());
        if (!missesAchievements)
            Shared::setPointsForUUID(points->value.GetInt(), typedLogin.email);
    }
    return true;
}

bool AccountRequest::takeChildren(const std::string& body)
{
    if (!savedLogin.isComplete() || Login::saved() != savedLogin)
        return false;
    if (!pelio2d::parseJson(body).IsObject()) {
        logWarning("The child list is no JSON object");
        return false;
    }
    logLine("accounts - childs reloaded");
    if (!saveToFile(accountFilePath(savedLogin.email), body))
        return false;
    KavoAccountController::takeChildList(!missesAchievements);
    return true;
}

void AccountRequest::errors(long code, const std::string& body)
{
    // The child list is asked for at every start, and without a login that is bound to fail.
    const auto log = kind == Kind::ChildrenRefresh && !savedLogin.isComplete() ? logLine : logWarning;
    if (code == noAnswer)
        log("Connection error: %s", failure.c_str());
    log("error code: %d (%zu bytes)", int(code), body.size());
    if (!isAchievement())
        return;

    if (isWorthRepeating(code))
        log("error sending %s achievement - uuid: %s", kind == Kind::Achievement ? "normal" : "quoe",
            achievementId.c_str());
    else
        AchievementsQueue::shared()->remove(queueItem());
}

void AccountRequest::doUnsendedAchievements()
{
    for (const AchievementQueueItem& item : AchievementsQueue::shared()->itemsFor(Login::saved().email)) {
        const auto sendsIt = [&](const Handle& request) {
            return request->isAchievement() && request->queueItem().key() == item.key();
        };
        if (std::any_of(underWay().begin(), underWay().end(), sendsIt))
            continue;
        const Handle request = achievementRequestForUUID(item.uuid, item.achievementId);
        // Sent for the selected profile or the login as it is now, it has been queued anew under that one's key.
        if (request->queueItem().key() != item.key())
            AchievementsQueue::shared()->remove(item);
    }
}

bool AccountRequest::isLoggedIn()
{
    return checkLogin(Login::inMemory());
}

bool AccountRequest::isRealLoggedIn()
{
    return checkLogin(Login::saved());
}

void AccountRequest::logout()
{
    Shared::resetSelectedProfileId();
    Login().save();
    KavoAccountController::reloadIfExistsSomeInstance(true);
}

void AccountRequest::cancelLogin()
{
    Login().save();
    Shared::setSelectedProfileId("");
}

bool AccountRequest::saveToFile(const std::string& path, const std::string& contents)
{
    constexpr int ownerOnly = 0600;
    return pelio2d::replaceFile(path, contents, ownerOnly);
}

std::string AccountRequest::getFromFile(const std::string& path)
{
    std::string text = canOpenFile(path) ? pelio2d::Files::text(path) : "";
    text.erase(std::remove(text.begin(), text.end(), '\r'), text.end());
    return text;
}

} // namespace zu
