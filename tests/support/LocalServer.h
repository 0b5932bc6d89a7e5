#pragma once

#include <map>
#include <string>
#include <sys/types.h>
#include <vector>

namespace support {

/// The sample family of server/families.json.
namespace family {
constexpr const char* email = "family@lanterns.example";
constexpr const char* password = "lantern";
/// Two children with pictures on the server, and one with a built-in avatar and nothing else.
constexpr const char* nur = "6f1c2a40-0001-4c1e-9a55-6c616e746572";
constexpr const char* mei = "6f1c2a40-0002-4c1e-9a55-6c616e746572";
constexpr const char* tom = "6f1c2a40-0003-4c1e-9a55-6c616e746572";
/// Another family, with the same password and no children.
constexpr const char* childlessEmail = "new@lanterns.example";
} // namespace family

/// The local account and content server as a child process on free ports. It ends with this object, or with the
/// process. Link `local_server`.
///
///     support::LocalServer server{files.package};
///     server.addRule(R"({"path": "/api/child", "status": 500, "times": 1})");
///
/// Every call has taken effect when it returns, and throws when the server refuses it. For one thread at a time.
class LocalServer {
public:
    struct Request {
        std::string method, target, body;
        std::map<std::string, std::string> headers;
        /// Counts the server's connections from 1.
        int connection;
        bool secure;
    };

    /// Writes "zuother/addresses.plist", "client.pem" and "cacert.pem" into the package folder, replacing links.
    explicit LocalServer(const std::string& package);
    ~LocalServer();
    LocalServer(const LocalServer&) = delete;
    LocalServer& operator=(const LocalServer&) = delete;

    std::string url(const std::string& path) const { return secureOrigin + path; }
    std::string plainUrl(const std::string& path) const { return plainOrigin + path; }

    /// A JSON object of the switches that server/rules.py lists. The first rule that matches a request applies.
    void addRule(const std::string& json);
    void clearRules();
    /// Sends the replies that "hold" or "holdAfter" keep back. Wait until `requests` shows them first.
    void release();

    /// Those whose target contains the text, in order. A request is listed after its effect and before its reply.
    std::vector<Request> requests(const std::string& targetPart = "");
    void clearRequests();

    /// Breaks off all connections and refuses new ones until `start`. Ports and state are kept.
    void stop();
    void start();
    /// As a server does with connections that have been idle.
    void closeConnections();
    /// One of the names in server/prepare, such as "expired".
    void useCertificate(const std::string& name);

    /// A file in the form of server/families.json.
    void useFamilies(const std::string& path);
    /// What the server has taken for a family's e-mail address or a child's UUID, sorted.
    std::vector<std::string> achievements(const std::string& profile);

    /// A folder in the form that server/content.py describes, in place of the sample's packs.
    void usePacks(const std::string& folder);
    /// Offers no version beyond this one. At first the newest is offered.
    void offerVersion(int version);

private:
    struct Answer;
    Answer ask(const std::string& command, const std::string& jsonArgument = "null");
    void end();

    pid_t process = 0;
    int channel = -1;
    std::string secureOrigin, plainOrigin;
};

} // namespace support
