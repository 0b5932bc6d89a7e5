#include "network/http/HttpStreambuf.h"

#include "network/http/HttpClient.h"

#include <algorithm>
#include <charconv>

namespace httpclient {
namespace {

constexpr unsigned chunkHeaderLimit = 78, chunkEndLimit = 2;
constexpr const char* missingNewline = "Missing newline at end of input";

} // namespace

HttpStreambuf::HttpStreambuf(HttpClient* client, std::iostream* connection) : client(client), connection(connection)
{
    // The last byte is room for the one that `overflow` is given.
    setp(output.data(), output.data() + output.size() - 1);
}

void HttpStreambuf::attach(long length)
{
    chunked = length < 0;
    remaining = chunked ? 0 : uint32_t(length);
}

void HttpStreambuf::finish()
{
    if (!std::exchange(finished, true))
        *connection << "0\r\n\r\n" << std::flush;
}

void HttpStreambuf::rethrowSendFailure() const
{
    if (sendFailure)
        std::rethrow_exception(sendFailure);
}

int HttpStreambuf::sync()
{
    return flush_() ? 0 : -1;
}

HttpStreambuf::int_type HttpStreambuf::overflow(int_type byte)
{
    if (byte == traits_type::eof() || (client->headersSent() && connection->fail()))
        return traits_type::eof();
    *pptr() = traits_type::to_char_type(byte);
    pbump(1);
    return flush_() ? byte : traits_type::eof();
}

bool HttpStreambuf::flush_()
{
    const size_t count = size_t(pptr() - pbase());
    setp(pbase(), epptr());
    rethrowSendFailure();
    try {
        if (!client->headersSent())
            client->sendHeaders();
        // Behind the terminating chunk, bytes would be taken for the next request.
        if (client->method().hasBody() && count > 0 && !finished)
            writeChunk(output.data(), count);
    } catch (...) {
        sendFailure = std::current_exception();
        throw;
    }
    return !connection->fail();
}

void HttpStreambuf::writeChunk(const char* bytes, size_t count)
{
    char digits[2 * sizeof count];
    const char* end = std::to_chars(std::begin(digits), std::end(digits), count, 16).ptr;
    connection->write(digits, end - digits) << "\r\n";
    connection->write(bytes, std::streamsize(count)) << "\r\n";
}

HttpStreambuf::int_type HttpStreambuf::underflow()
{
    client->finishRequest();

    char* const fresh = input.data() + putBackSize;
    const size_t kept = std::min<size_t>(putBackSize, size_t(gptr() - eback()));
    std::copy_backward(gptr() - kept, gptr(), fresh);
    setg(fresh - kept, fresh, fresh);

    const unsigned count = chunked ? underflow_chunked(fresh) : underflow_plain(fresh);
    setg(fresh - kept, fresh, fresh + count);
    return count > 0 ? traits_type::to_int_type(*fresh) : traits_type::eof();
}

unsigned HttpStreambuf::underflow_plain(char* destination)
{
    if (remaining == 0)
        return 0;
    const auto count = unsigned(connection->read(destination, std::min(blockSize, remaining)).gcount());
    if (count == 0)
        throw Error("Connection closed");
    remaining -= count;
    return count;
}

unsigned HttpStreambuf::underflow_chunked(char* destination)
{
    return read(destination, blockSize);
}

unsigned HttpStreambuf::read(char* destination, unsigned length)
{
    unsigned placed = 0;
    while (placed < length && !lastChunkSeen) {
        if (remaining == 0) {
            beginChunk();
            continue;
        }
        const unsigned count = std::min(length - placed, remaining);
        if (!connection->read(destination + placed, count))
            throw Error(missingNewline);
        placed += count;
        remaining -= count;
        if (remaining == 0)
            readChunkEnd();
    }
    return placed;
}

void HttpStreambuf::beginChunk()
{
    std::string line;
    if (!readLimitedLine(*connection, line, chunkHeaderLimit))
        throw Error("Chunk header line too long");
    // Parsing stops at a chunk extension.
    const size_t start = std::min(line.find_first_not_of(" \t\v\f\r"), line.size());
    if (std::from_chars(line.data() + start, line.data() + line.size(), remaining, 16).ec != std::errc())
        throw Error("Invalid chunk size");
    if (remaining == 0) {
        readChunkEnd();
        lastChunkSeen = true;
    }
}

void HttpStreambuf::readChunkEnd()
{
    std::string line;
    if (!readLimitedLine(*connection, line, chunkEndLimit))
        throw Error(missingNewline);
}

} // namespace httpclient
