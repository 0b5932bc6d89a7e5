/*
 * Checks file-backed and memory-backed streams where positions, lengths and refusals meet. The
 * file tests share a fixture that keeps the log and installs a file interface before the stream is
 * made. The memory tests take a stream through a chain of writes, seeks and cuts, so a step there
 * often depends on the position and length that the one before it left.
 */
#include "document/Host.h"
#include "document/values/FileInterfaceDefault.h"
#include "document/values/SharedReference.h"
#include "document/values/StreamFile.h"
#include "document/values/StreamMemory.h"

#include <gtest/gtest.h>

#include <cstdio>

using namespace Folio::Core;

namespace {

using Memory = SharedReference<StreamMemory>;

struct InstalledFiles : FileInterfaceDefault {
    InstalledFiles() { SetFileInterface(this); }
    ~InstalledFiles() noexcept override { SetFileInterface(nullptr); }
};

class StreamFileTest : public testing::Test {
protected:
    // Members are destroyed from the last to the first, so the stream goes while the file
    // interface is still installed.
    LogKeeper host;
    InstalledFiles files;
    SharedReference<StreamFile> stream = Adopt(new StreamFile());
};

TEST_F(StreamFileTest, ReadsAFileWithADriveInItsPath)
{
    std::FILE* file = std::fopen(BOOK_TEST_OUTPUT "/C:lantern.txt", "w");
    std::fputs("0123456789", file);
    std::fclose(file);

    // The file on disk has a colon in its name, yet it opens with '|' in that place, and the URL
    // keeps the '|'.
    ASSERT_TRUE(stream->Open(BOOK_TEST_OUTPUT "/C|lantern.txt"));
    EXPECT_EQ(stream->GetSourceURL().GetURL(), BOOK_TEST_OUTPUT "/C|lantern.txt");
    EXPECT_EQ(stream->Length(), 10u);

    char peeked[4] = {};
    EXPECT_EQ(stream->Peek(peeked, 3), 3u);
    String text("ab");
    // Peeking left the position at 0, so this begins with '0', and the bytes go behind the "ab"
    // that is already there.
    EXPECT_EQ(stream->Read(text, 4), 4u);
    EXPECT_EQ(text, "ab0123");
    EXPECT_TRUE(stream->IsReadReady());
    EXPECT_EQ(stream->Read(text, 100), 6u);
    EXPECT_EQ(text, "ab0123456789");
    EXPECT_TRUE(stream->IsEOS());
    EXPECT_TRUE(host.lines.empty());
}

TEST_F(StreamFileTest, AClosedStreamIsEmpty)
{
    EXPECT_FALSE(stream->Open("missing.txt"));
    EXPECT_FALSE(stream->Open("."));
    EXPECT_EQ(host.Take(), (std::vector<std::string>{"Unable to open file missing.txt.", "Unable to open file .."}));
    ASSERT_TRUE(stream->Open(BOOK_TEST_DATA "/text-page.rml"));
    stream->Close();
    String text;
    EXPECT_EQ(stream->Read(text, 10), 0u);
    EXPECT_FALSE(stream->Seek(0, SEEK_SET));
    EXPECT_TRUE(stream->IsEOS());
    EXPECT_TRUE(text.Empty());
}

TEST(StreamMemory, WritesAndGrows)
{
    const Memory stream = Adopt(new StreamMemory());
    EXPECT_TRUE(stream->IsEOS() && !stream->IsReadReady() && stream->IsWriteReady());
    const String text(300, 'x');
    EXPECT_EQ(stream->Write(text), 300u);
    EXPECT_EQ(stream->Tell(), 300u);
    // Bytes 2 to 5 are overwritten in place; 2 + 4 stays below 300, so the length doesn't change.
    ASSERT_TRUE(stream->Seek(2, SEEK_SET));
    stream->Write("abcd");
    EXPECT_EQ(stream->Length(), 300u);
    EXPECT_EQ(String(stream->RawStream(), stream->RawStream() + 8), "xxabcdxx");

    const Memory target = Adopt(new StreamMemory(1));
    // The last write left the position at 6. Without going back, the copy below would miss the
    // first bytes.
    stream->Seek(0, SEEK_SET);
    EXPECT_EQ(target->Write(stream.Get(), 5000), 300u);
    EXPECT_EQ(target->Length(), 300u);
    const Memory copy = Adopt(new StreamMemory(*target));
    EXPECT_EQ(copy->GetReferenceCount(), 1);
    EXPECT_EQ(copy->Tell(), 300u);
    EXPECT_EQ(String(copy->RawStream(), copy->RawStream() + 8), "xxabcdxx");
}

TEST(StreamMemory, MovesItsPositionWithItsBytes)
{
    const Memory stream = Adopt(new StreamMemory());
    stream->Write("0123456789");
    // From the end the offset counts backwards: 10 - 3 = 7. Then 7 - 2 = 5, and the two refused
    // seeks, to 11 and to -1, leave it at 5.
    EXPECT_TRUE(stream->Seek(3, SEEK_END));
    EXPECT_EQ(stream->Tell(), 7u);
    EXPECT_TRUE(stream->Seek(-2, SEEK_CUR));
    EXPECT_FALSE(stream->Seek(11, SEEK_SET));
    EXPECT_FALSE(stream->Seek(-6, SEEK_CUR));
    EXPECT_EQ(stream->Tell(), 5u);

    // Three bytes in front move the position from 5 to 8, so the next byte is still '5'.
    stream->PushFront("abc", 3);
    char next = 0;
    stream->Peek(&next, 1);
    EXPECT_EQ(next, '5');
    stream->PopFront(20);
    EXPECT_EQ(stream->Tell(), 0u);
    EXPECT_EQ(stream->Length(), 0u);
    EXPECT_EQ(stream->Truncate(1), 0u);

    stream->Write("0123456789");
    EXPECT_EQ(stream->PopBack(4), 4u);
    EXPECT_EQ(stream->PushBack("x", 1), 1u);
    EXPECT_EQ(String(stream->RawStream(), stream->RawStream() + stream->Length()), "012345x");
}

TEST(StreamMemory, BorrowedBytesNeverGrow)
{
    LogKeeper host;
    char bytes[] = "abc";
    // The stream works on the caller's array, which has to outlive it. Four bytes don't fit into
    // three, and then none are written rather than a part.
    const Memory stream = Adopt(new StreamMemory(bytes, 3));
    EXPECT_EQ(stream->Write("1234"), 0u);
    String text;
    EXPECT_EQ(stream->Read(text, 9), 3u);
    EXPECT_EQ(text, "abc");
    EXPECT_EQ(host.Take(), std::vector<std::string>{"FOLIO_ASSERT(owns_buffer)"});
}

} // namespace
