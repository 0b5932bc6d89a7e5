#include "device/FileReader.h"
#include "DeviceFixture.h"

namespace zu {
namespace {

TEST_F(DeviceFixture, aFileReadsAlikeOnDiskAndInThePackage)
{
    std::ofstream(folder + "/package/ten") << "0123456789";
    std::ofstream(folder + "/writable/ten") << "abcdefghij";
    for (const auto& [path, first] : {std::pair(folder + "/writable/ten", 'a'), std::pair(std::string("ten"), '0')}) {
        FileReader reader("");
        EXPECT_FALSE(reader.opened());
        ASSERT_TRUE(reader.open(path));
        char bytes[4] = {};
        std::vector<int> counts;
        for (int i = 0; i < 4; i++)
            counts.push_back(reader.read(bytes, 4));
        EXPECT_THAT(counts, testing::ElementsAre(4, 4, 2, 0));
        EXPECT_TRUE(reader.eof());

        reader.seekg(3, 0);
        EXPECT_FALSE(reader.eof());
        reader.seekg(2, 1);
        EXPECT_EQ(reader.tellg(), 5);
        reader.seekg(uint32_t(-1), 1);
        reader.read(bytes, 1);
        EXPECT_EQ(bytes[0], first + 4);
        reader.seekToEnd();
        EXPECT_EQ(reader.tellg(), 10);
        reader.close();
        EXPECT_FALSE(reader.opened());
    }
    EXPECT_THAT(log.taggedLines(), testing::IsSupersetOf({"|Opened " + folder + "/writable/ten as file",
                                                          std::string("|Trying to open ten as asset")}));
    EXPECT_FALSE(FileReader("../writable/ten").opened());
}

} // namespace
} // namespace zu
