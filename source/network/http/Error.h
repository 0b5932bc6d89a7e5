#pragma once

#include "network/http/Status.h"

#include <stdexcept>
#include <string>

namespace httpclient {

/// A fault of the URL, the request or the reply. Faults of the connection are the socket streams' own exceptions.
class Error : public std::runtime_error {
public:
    explicit Error(const std::string& message) : std::runtime_error(message) {}
};

class HeadersAlreadySent : public Error {
public:
    HeadersAlreadySent() : Error("Headers already sent") {}
};

/// For callers that treat a status as a failure. The client itself never does.
///
/// Offered to other books; the sample book doesn't use it.
class HttpError : public Error {
public:
    explicit HttpError(Status status) : Error(status), replied(status) {}
    const Status& status() const { return replied; }

private:
    Status replied;
};

} // namespace httpclient
