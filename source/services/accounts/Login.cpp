/*
 * Moves the login between the device's store, reached through `NativeManager`, and the copy in
 * `TempData`, and reports the registration state to the analytics.
 */
#include "services/accounts/Login.h"

#include "core/DataStorage.h"
#include "core/SettingsKeys.h"
#include "core/Shared.h"
#include "device/KLocalytics.h"
#include "device/NativeManager.h"

namespace zu {

Login Login::saved()
{
    return {NativeManager::shared()->getLoginEmail(), NativeManager::shared()->getLoginPassword()};
}

Login Login::inMemory()
{
    return {Shared::getLoginEmail(), Shared::getLoginPassword()};
}

void Login::save() const
{
    NativeManager::shared()->setLoginEmail(email);
    NativeManager::shared()->setLoginPassword(password);
    // The copy is taken from what the store gives back and not from this object, so both sides
    // start out equal when they are compared later.
    saved().copyToMemory();
}

void Login::copyToMemory() const
{
    TempData[keys::loginEmail] = email;
    TempData[keys::loginPassword] = password;
}

void reportRegistered(bool registered)
{
    constexpr int accountDimension = 3;
    KLocalytics::setDimension(registered ? "Registered" : "Unregistered", accountDimension);
}

} // namespace zu
