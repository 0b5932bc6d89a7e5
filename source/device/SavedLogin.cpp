/*
 * Keeps the login's email and password in the user defaults, masked first and then encrypted;
 * reading undoes the two steps in reverse order. Each entry's name is also passed to the
 * encryption, so a text must be read under the name it was written with.
 */
#include "device/Encryption.h"
#include "device/LoginMask.h"
#include "device/NativeManager.h"
#include "platform/package/UserDefaults.h"

namespace zu {

using pelio2d::UserDefaults;

namespace {

constexpr auto emailKey = "x10_settings";
constexpr auto passwordKey = "x11_settings";

/// A login needs both texts, so when one cannot be decrypted, both are removed.
std::string read(const std::string& key)
{
    const std::string kept = UserDefaults::getText(key);
    if (kept.empty())
        return kept;
    const auto masked = Encryption::decrypt(kept, key);
    // Nothing came back, but the entry stays, so a later read can try again.
    if (!masked)
        return {};
    if (masked->empty()) {
        UserDefaults::remove(emailKey);
        UserDefaults::remove(passwordKey);
        UserDefaults::flush();
    }
    return getUNewMom(*masked);
}

void write(const std::string& key, const std::string& text)
{
    // An empty text is stored as it is, and read returns it without decrypting.
    UserDefaults::setText(key, text.empty() ? text : Encryption::encrypt(url_set_mask(text), key));
    UserDefaults::flush();
}

} // namespace

std::string NativeManager::getLoginEmail()
{
    return read(emailKey);
}

std::string NativeManager::getLoginPassword()
{
    return read(passwordKey);
}

void NativeManager::setLoginEmail(const std::string& email)
{
    write(emailKey, email);
}

void NativeManager::setLoginPassword(const std::string& password)
{
    write(passwordKey, password);
}

} // namespace zu
