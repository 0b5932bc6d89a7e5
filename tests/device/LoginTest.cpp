#include "DeviceFixture.h"
#include "device/LoginMask.h"
#include "device/NativeManager.h"

#include <algorithm>
#include <atomic>
#include <functional>
#include <sys/resource.h>
#include <sys/stat.h>

namespace zu {
namespace {

using pelio2d::UserDefaults;
using std::string;

const string email = "Nur.al_Fox+29@lanterns.example";

struct SavedLogin : DeviceFixture {
    NativeManager& manager = *NativeManager::shared();
    const string key = folder + "/writable/installation.key";
};

TEST_F(SavedLogin, survivesARestartAndStaysUnreadable)
{
    EXPECT_EQ(manager.getLoginEmail(), "");
    manager.setLoginEmail(email);
    manager.setLoginPassword("灯笼 7");
    UserDefaults::reload();
    EXPECT_EQ(manager.getLoginEmail(), email);
    EXPECT_EQ(manager.getLoginPassword(), "灯笼 7");

    struct stat status {};
    ASSERT_EQ(stat(key.c_str(), &status), 0);
    EXPECT_EQ(status.st_mode & 0777, 0600u);
    const string kept = UserDefaults::getText("x10_settings");
    EXPECT_EQ(kept.find(url_set_mask(email)), string::npos) << "the mask is all that hides it";
    manager.setLoginEmail(email);
    EXPECT_NE(UserDefaults::getText("x10_settings"), kept) << "equal logins look equal";

    manager.setLoginEmail("");
    EXPECT_EQ(UserDefaults::getText("x10_settings"), "");
    EXPECT_EQ(manager.getLoginEmail(), "");
}

TEST_F(SavedLogin, countsAsNoneWhenItWasChangedOrMoved)
{
    manager.setLoginEmail(email);
    manager.setLoginPassword("secret");
    const string kept = UserDefaults::getText("x10_settings");
    string changed = kept;
    changed.back() ^= 1;
    for (const string& damaged : {changed, kept.substr(0, 20), string("old"), UserDefaults::getText("x11_settings")}) {
        UserDefaults::setText("x10_settings", damaged);
        log.clear();
        EXPECT_EQ(manager.getLoginEmail(), "");
        EXPECT_EQ(manager.getLoginEmail() + manager.getLoginPassword(), "");
        UserDefaults::reload();
        EXPECT_EQ(UserDefaults::getText("x10_settings") + UserDefaults::getText("x11_settings"), "");
        EXPECT_EQ(log.failures().size(), 1u);
    }
    UserDefaults::setText("x10_settings", kept);
    EXPECT_EQ(manager.getLoginEmail(), email);
    std::filesystem::remove(key);
    EXPECT_EQ(manager.getLoginEmail(), "");
    manager.setLoginEmail(email);
    EXPECT_EQ(manager.getLoginEmail(), email);
}

TEST_F(SavedLogin, isLostWithItsKeyButTheNextOneIsKept)
{
    const std::function<void()> accidents[] = {
        [&] { support::writeFile(key, "short"); },
        [&] { support::writeFile(key, string(33, 'k')); },
        [&] {
            std::filesystem::remove(key);
            support::writeFile(key + "/a folder", "");
        },
    };
    for (const auto& spoil : accidents) {
        manager.setLoginEmail(email);
        spoil();
        EXPECT_EQ(manager.getLoginEmail(), "");
        EXPECT_TRUE(std::filesystem::exists(key + ".damaged"));
        manager.setLoginEmail(email);
        EXPECT_EQ(manager.getLoginEmail(), email);
    }
}

#if !defined(__SANITIZE_ADDRESS__) // the sanitizer looks at memory through a pipe of its own
TEST_F(SavedLogin, outlastsAMomentWithoutFreeFileDescriptors)
{
    manager.setLoginEmail(email);
    rlimit usual{};
    getrlimit(RLIMIT_NOFILE, &usual);
    const rlimit none{0, usual.rlim_max};
    setrlimit(RLIMIT_NOFILE, &none);
    EXPECT_EQ(manager.getLoginEmail(), "");
    setrlimit(RLIMIT_NOFILE, &usual);
    EXPECT_EQ(manager.getLoginEmail(), email);
}
#endif

TEST_F(SavedLogin, servesSeveralThreadsFromTheFirstCallOn)
{
    std::vector<std::thread> threads;
    std::atomic<int> right = 0;
    for (int i = 0; i < 4; i++)
        threads.emplace_back([&] {
            for (int round = 0; round < 20; round++) {
                manager.setLoginEmail(email);
                right += manager.getLoginEmail() == email;
            }
        });
    for (std::thread& thread : threads)
        thread.join();
    EXPECT_EQ(right, 80);
}

TEST(LoginMask, givesBackEveryTextUnderEveryMask)
{
    string bytes;
    for (int byte = 0; byte < 256; byte++)
        bytes += char(byte);
    const LoginMask standard = LoginMask::current();
    LoginMask other = standard;
    other.stride = 3;
    other.maskByte = ' ';
    std::reverse(other.codes.begin(), other.codes.end());
    for (const LoginMask& mask : {standard, other}) {
        LoginMask::current() = mask;
        for (const string& text : {string(), string("a"), string("@._"), email, bytes})
            EXPECT_EQ(getUNewMom(url_set_mask(text)), text);
    }
    // Column by column, and a blank turns capitals into small letters.
    EXPECT_EQ(setUNewDad("ABCDEFG"), "adgbecf");
    LoginMask::current() = standard;
}

} // namespace
} // namespace zu
