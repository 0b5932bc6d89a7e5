/*
 * Writes small block files and reads them back in full, block by block, cut short and from places
 * that cannot be read or written. writeSample() builds the common file: it adds blocks to a Dao,
 * saves and closes it, after which a second Dao opens the same path. Blocks are handed over as
 * unique_ptr, so a file or group owns what was added to it. The digest is checked on its own
 * against known SHA-256 values.
 */
#include "animation/blocks/BlockGroupIterator.h"
#include "animation/blocks/BlockHeaderGroupIterator.h"
#include "animation/blocks/Dao.h"
#include "animation/blocks/DataProvider.h"
#include "animation/blocks/SHA256.h"

#include <algorithm>
#include <fstream>
#include <gtest/gtest.h>
#include <iterator>

namespace KBF {

namespace {

/// One file for each test, since they run side by side.
std::string path()
{
    return BOOK_TEST_OUTPUT "/" + std::string(testing::UnitTest::GetInstance()->current_test_info()->name()) + ".kbf";
}

std::string contentOf(const std::string& file)
{
    std::ifstream stream(file, std::ios::binary);
    return {std::istreambuf_iterator<char>(stream), {}};
}

std::unique_ptr<BlockData> data(uint8_t id, const std::string& bytes)
{
    auto block = std::make_unique<BlockData>();
    block->getHead().id = id;
    // addData() makes room for the given size and returns where the bytes go, so it has to be
    // called with the full length before copying.
    std::copy(bytes.begin(), bytes.end(), block->addData(uint32_t(bytes.size())));
    return block;
}

/// A root with two data blocks around a checked group, which holds a named one.
void writeSample(Dao& file)
{
    file.addChunk(data(1, "first"));
    std::unique_ptr<Block> checked = file.createBlockByType(5);
    checked->getHead().id = 2;
    auto named = std::make_unique<BlockNamedGroup>();
    named->setName("leaf");
    named->addBlock(data(3, "inside"));
    static_cast<BlockGroup&>(*checked).addBlock(std::move(named));
    static_cast<BlockGroup&>(*checked).addBlock(data(4, ""));
    file.addChunk(std::move(checked));
    file.addChunk(data(5, "last"));
    ASSERT_TRUE(file.save());
    // Closing comes before any second Dao opens the path, so that the readers find the complete
    // file.
    file.close();
}

TEST(BlockFiles, ReadBackAsTheyWereWritten)
{
    Dao written(path());
    writeSample(written);
    Dao read(path());
    ASSERT_TRUE(read.load());
    // The map holds where each root block starts. A header takes 6 bytes and "first" 5, so the
    // second block starts at 11, and the third follows after the second's size and header.
    EXPECT_EQ(read.getMap(), (std::vector<uint32_t>{0, 11, 11 + written.getBlocks()[1]->getSize() + 6}));

    auto& checked = dynamic_cast<BlockMappedGroup&>(*read.getBlockById(5, 2));
    // One hash is worked out from the content, the other was read from the file.
    EXPECT_EQ(checked.getHash(), checked.getReadedHash());
    auto& named = dynamic_cast<BlockNamedGroup&>(*checked.getBlocks().at(0));
    EXPECT_EQ(named.getName(), "leaf");
    auto& inside = dynamic_cast<BlockData&>(*named.getBlocks().at(0));
    EXPECT_EQ(std::string(inside.getData(), inside.getData() + inside.getSize()), "inside");

    // A copy is the same file again.
    const std::string copyPath = path() + ".copy";
    Dao copy(copyPath);
    for (auto& block : read.getBlocks())
        copy.addChunk(block->copy());
    ASSERT_TRUE(copy.save());
    copy.close();
    EXPECT_EQ(contentOf(copyPath), contentOf(path()));
}

TEST(BlockFiles, AreWalkedWithoutReadingEverything)
{
    Dao written(path());
    writeSample(written);
    Dao file(path());
    ASSERT_TRUE(file.loadHeader());
    FileReader& reader = file.getIStream();
    std::string ids;
    // The inner iterators move the same reader, yet the outer walk must still find the next block:
    // "125" proves that it returns to its own place.
    for (BlockGroupIterator block(reader, file); !block.eob(); ++block) {
        ids += char('0' + block.getHead().id);
        if (block.getHead().id != 2)
            continue;
        BlockHeaderGroupIterator inner(reader, block.getHead());
        EXPECT_EQ(inner.getMap().size(), 2u);
        EXPECT_EQ(BlockHeaderGroupIterator(reader, *inner).getName(), "leaf");
    }
    EXPECT_EQ(ids, "125");
    EXPECT_TRUE(file.getBlocks().empty()) << "nobody asked for a block";

    // Positions count from 0, so 2 is the last of three blocks and 3 is already past the end.
    ASSERT_TRUE(file.seekTo(reader, 2));
    EXPECT_EQ(file.getBlocksLeft(), 1u);
    Header last;
    last.read(reader);
    EXPECT_EQ(last.id, 5);
    EXPECT_FALSE(file.seekTo(reader, 3));

    // The first argument is the type, the second the id. No block in the sample has id 9; asking
    // again must give the same answer, another type a different one, and type 6 none.
    Block* found = file.getBlockById(4, 9);
    EXPECT_EQ(file.getBlockById(4, 9), found);
    EXPECT_NE(file.getBlockById(1, 9), found);
    EXPECT_EQ(file.getBlockById(6, 9), nullptr);
}

TEST(BlockFiles, ThatEndEarlyAreRefused)
{
    Dao written(path());
    writeSample(written);
    const std::string whole = contentOf(path());
    // Tries each length from the empty file to one byte short of the whole.
    for (size_t length = 0; length < whole.size(); ++length) {
        // The temporary stream closes at the end of this statement, so the shortened file is
        // complete on the disk before it is loaded.
        std::ofstream(path(), std::ios::binary) << whole.substr(0, length);
        EXPECT_THROW(Dao(path()).load(), Exception) << length;
    }
}

TEST(BlockFiles, ReportAFullDisk)
{
    // This Linux device opens normally but fails each write for lack of space, so save() has to
    // notice errors that come after opening, including those of buffered bytes.
    Dao file("/dev/full");
    file.addChunk(data(1, "lost"));
    EXPECT_FALSE(file.save());
    EXPECT_FALSE(Dao(BOOK_TEST_OUTPUT).load()) << "a folder is no file";
    EXPECT_FALSE(Dao(BOOK_TEST_OUTPUT "/none/file").save());
}

TEST(BlockFiles, HaveTheStandardDigest)
{
    SHA256 digest;
    digest.add("a", 1);
    // Asking for the hash midway must not end or reset the sum: the final value is that of "abc".
    digest.getHash();
    digest.add("bc", 2);
    EXPECT_EQ(digest.getHash(), "ba7816bf8f01cfea414140de5dae2223b00361a396177a9cb410ff61f20015ad");
    // The call operator starts afresh, since this is the digest of no bytes at all and not of
    // "abc".
    EXPECT_EQ(digest(""), "e3b0c44298fc1c149afbf4c8996fb92427ae41e4649b934ca495991b7852b855");
}

} // namespace

} // namespace KBF
