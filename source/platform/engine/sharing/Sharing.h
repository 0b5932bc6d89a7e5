#pragma once

#include "platform/engine/base/Dictionary.h"

#include <functional>
#include <string>

namespace pelio2d {

/// Stands in for a social-sharing SDK. Nothing leaves the machine.
///
/// Each post becomes one line of `device/sharing.log` in the writable folder, and is answered after a short delay with
/// the state that the user default `answerKey` names. Keys and credentials are neither recorded nor logged. GL thread.
class Sharing {
public:
    enum class State { Success = 1, Failure = 2, Cancelled = 3 };
    enum class Platform { Facebook = 10, Twitter = 11, Mail = 18, Wechat = 22, Pinterest = 30 };
    /// Runs once, later, on the GL thread. There are errors only after a failure: "error_code" and "error_msg".
    using Handler = std::function<void(State, Platform, const Dictionary* shared, const Dictionary* errors)>;

    /// An integer, one of `State`; success when it is not set.
    static constexpr auto answerKey = "sharingAnswer";
    static constexpr auto recordFile = "device/sharing.log";

    /// Before the first post, which fails otherwise. The flag means nothing here.
    static void open(const std::string& applicationKey, bool flag);
    /// The credentials of a site, or null for one that needs none. A post to a site that was never configured fails.
    static void configure(Platform platform, const Dictionary* credentials);
    static void share(Platform platform, const Dictionary* content, Handler handler);
};

} // namespace pelio2d
