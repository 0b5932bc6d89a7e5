#pragma once

#include <istream>
#include <string>

/// Stands in for a socket stream: gives the prepared replies, and keeps what is written.
class ScriptedConnection : private std::streambuf, public std::iostream {
public:
    ScriptedConnection(std::string replies, std::string& sent)
        : std::iostream(this), replies(std::move(replies)), sent(sent)
    {
        setg(this->replies.data(), this->replies.data(), this->replies.data() + this->replies.size());
    }

private:
    int overflow(int byte) override
    {
        sent += char(byte);
        return byte;
    }

    std::string replies;
    std::string& sent;
};
