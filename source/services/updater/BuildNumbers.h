#pragma once

/// The user defaults with builds of the application.
namespace zu::keys {

/// The newest build that the content service has announced.
constexpr auto currentBuildNumber = "currentBuildNumber";
/// The newest build that the user has been told about; 0 for none.
constexpr auto lastNotifiedBuildNumber = "lastNotificatedBuildNumber";
/// The one that was started last.
constexpr auto startedBuildNumber = "startedBuildNumber";

} // namespace zu::keys
