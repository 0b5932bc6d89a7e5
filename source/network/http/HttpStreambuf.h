#pragma once

#include <boost/noncopyable.hpp>

#include <array>
#include <cstdint>
#include <exception>
#include <iosfwd>
#include <streambuf>

namespace httpclient {

class HttpClient;

/// Frames the bodies of one exchange: writes the request's in chunks, and reads the reply's by its length or its
/// chunks. It never reads past the reply, so that the connection can serve another one.
class HttpStreambuf : public std::streambuf, public boost::noncopyable {
public:
    HttpStreambuf(HttpClient* client, std::iostream* connection);

    /// Sets the framing of the reply's body: its length, or a negative number for chunks.
    void attach(long length);
    /// Writes the terminating chunk, once.
    void finish();
    /// Throws what made sending fail. The stream's output functions catch it and only set the bad bit.
    void rethrowSendFailure() const;

protected:
    int sync() override;
    int_type underflow() override;
    int_type overflow(int_type byte) override;

private:
    static constexpr unsigned blockSize = 4096, putBackSize = 1024;

    bool flush_();
    void writeChunk(const char* bytes, size_t count);
    unsigned underflow_plain(char* destination);
    unsigned underflow_chunked(char* destination);
    unsigned read(char* destination, unsigned length);
    void beginChunk();
    void readChunkEnd();

    HttpClient* client;
    std::iostream* connection;
    std::array<char, blockSize> output{};
    std::array<char, putBackSize + blockSize> input{};
    bool finished = false;
    /// Of the current chunk, or of the whole body.
    uint32_t remaining = 0;
    bool chunked = false;
    bool lastChunkSeen = false;
    std::exception_ptr sendFailure;
};

} // namespace httpclient
