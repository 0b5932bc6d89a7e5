#pragma once

/// The user defaults through which the update flow tells others about new builds of the application.
namespace zu::keys {

/// The newest build that the content service has announced.
constexpr auto currentBuildNumber = "currentBuildNumber";
/// The newest build that the user has been told about; 0 for none.
constexpr auto lastNotifiedBuildNumber = "lastNotificatedBuildNumber";

} // namespace zu::keys
