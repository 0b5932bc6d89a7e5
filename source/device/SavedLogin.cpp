#include "device/LoginMask.h"
#include "device/NativeManager.h"
#include "device/Seal.h"
#include "platform/package/UserDefaults.h"

namespace zu {

using pelio2d::UserDefaults;

namespace {

constexpr auto emailKey = "x10_settings";
constexpr auto passwordKey = "x11_settings";

std::string read(const std::string& key)
{
    const std::string kept = UserDefaults::getText(key);
    return kept.empty() ? kept : getUNewMom(Seal::open(kept, key));
}

void write(const std::string& key, const std::string& text)
{
    UserDefaults::setText(key, text.empty() ? text : Seal::close(url_set_mask(text), key));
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
