/*
 * Starts the server as a child process and talks to it over a socket pair that serves as the
 * child's standard input and output. The public commands go through ask, which writes one line
 * with a JSON array of command and argument, then blocks until one line of JSON comes back.
 * Replies carry no number that would match them to a command, so calls must follow one another
 * strictly. The constructor learns both origins before it points the package at the server.
 */
#include "support/LocalServer.h"

#include <rapidjson/document.h>
#include <rapidjson/writer.h>

#include <algorithm>
#include <csignal>
#include <spawn.h>
#include <stdexcept>
#include <sys/socket.h>
#include <sys/wait.h>
#include <unistd.h>

namespace support {
namespace {

// Gives the text as a JSON string with its quotes. As the length is passed along, a zero byte is
// escaped and does not end the text.
std::string quoted(const std::string& text)
{
    rapidjson::StringBuffer json;
    rapidjson::Writer<rapidjson::StringBuffer>(json).String(text.data(), rapidjson::SizeType(text.size()));
    return json.GetString();
}

std::string textOf(const rapidjson::Value& value)
{
    return {value.GetString(), value.GetStringLength()};
}

} // namespace

// Owns the document that result refers into, so a caller keeps the answer in a variable while it
// loops over the values.
struct LocalServer::Answer {
    rapidjson::Document document;
    const rapidjson::Value& result() const { return document["result"]; }
};

LocalServer::LocalServer(const std::string& package)
{
    int ends[2];
    // Close-on-exec leaves the child nothing but the two copies made below for its standard
    // streams. Without our end in its hands, it sees its input end when this process dies.
    if (socketpair(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC, 0, ends) != 0)
        throw std::runtime_error("No channel to the local server");
    channel = ends[0];

    posix_spawn_file_actions_t actions;
    posix_spawn_file_actions_init(&actions);
    posix_spawn_file_actions_adddup2(&actions, ends[1], STDIN_FILENO);
    posix_spawn_file_actions_adddup2(&actions, ends[1], STDOUT_FILENO);
    // Without our environment, in which the book's own interpreter may have left its settings.
    const char* arguments[] = {BOOK_SERVER, BOOK_SAMPLE_PACKAGE, "--control", nullptr};
    char* environment[] = {nullptr};
    // A failed start shows in the first ask: with ends[1] closed nobody holds the other end, so
    // reading finds the end of the stream and throws. The 0 keeps end from killing anything.
    if (posix_spawn(&process, BOOK_SERVER, &actions, nullptr, const_cast<char**>(arguments), environment) != 0)
        process = 0;
    posix_spawn_file_actions_destroy(&actions);
    close(ends[1]);

    try {
        secureOrigin = textOf(ask("origin", quoted("https")).result());
        plainOrigin = textOf(ask("origin", quoted("http")).result());
        ask("pointAt", quoted(package));
    } catch (...) {
        // No destructor runs for an object whose constructor throws, so child and channel are
        // released here.
        end();
        throw;
    }
}

LocalServer::~LocalServer()
{
    end();
}

void LocalServer::end()
{
    if (process > 0) {
        kill(process, SIGKILL);
        // Collects the killed child, which would otherwise remain as a zombie.
        waitpid(process, nullptr, 0);
    }
    close(channel);
}

LocalServer::Answer LocalServer::ask(const std::string& command, const std::string& jsonArgument)
{
    std::string line = "[" + quoted(command) + "," + jsonArgument + "]";
    // Inside JSON strings a line break is escaped, so a raw one is mere white space. A rule
    // written over several lines thus still travels as one.
    std::replace(line.begin(), line.end(), '\n', ' ');
    line += '\n';
    // If the server is gone, this fails without a SIGPIPE, and the read below reports it.
    send(channel, line.data(), line.size(), MSG_NOSIGNAL);

    std::string text;
    while (text.empty() || text.back() != '\n') {
        char block[4096];
        const ssize_t count = TEMP_FAILURE_RETRY(read(channel, block, sizeof block));
        if (count <= 0)
            throw std::runtime_error("The local server has ended");
        text.append(block, size_t(count));
    }
    Answer answer;
    if (answer.document.Parse(text.c_str()).HasParseError() || !answer.document.HasMember("result"))
        throw std::runtime_error("The local server refuses " + line + text);
    return answer;
}

void LocalServer::addRule(const std::string& json)
{
    ask("rule", json);
}

void LocalServer::clearRules()
{
    ask("clearRules");
}

void LocalServer::release()
{
    ask("release");
}

std::vector<LocalServer::Request> LocalServer::requests(const std::string& targetPart)
{
    const Answer answer = ask("requests", quoted(targetPart));
    std::vector<Request> requests;
    for (const rapidjson::Value& each : answer.result().GetArray()) {
        std::map<std::string, std::string> headers;
        for (const auto& header : each["headers"].GetObject())
            headers[textOf(header.name)] = textOf(header.value);
        requests.push_back({textOf(each["method"]), textOf(each["target"]), textOf(each["body"]), headers,
                            each["connection"].GetInt(), each["secure"].GetBool()});
    }
    return requests;
}

void LocalServer::clearRequests()
{
    ask("clearRequests");
}

void LocalServer::stop()
{
    ask("stop");
}

void LocalServer::start()
{
    ask("start");
}

void LocalServer::closeConnections()
{
    ask("closeConnections");
}

void LocalServer::useCertificate(const std::string& name)
{
    ask("certificate", quoted(name));
}

void LocalServer::useFamilies(const std::string& path)
{
    ask("families", quoted(path));
}

std::vector<std::string> LocalServer::achievements(const std::string& profile)
{
    const Answer answer = ask("achievements", quoted(profile));
    std::vector<std::string> ids;
    for (const rapidjson::Value& id : answer.result().GetArray())
        ids.push_back(textOf(id));
    return ids;
}

void LocalServer::usePacks(const std::string& folder)
{
    ask("packs", quoted(folder));
}

void LocalServer::offerVersion(int version)
{
    ask("version", std::to_string(version));
}

} // namespace support
