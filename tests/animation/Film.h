#pragma once

#include "animation/Dao.h"

#include <algorithm>
#include <gtest/gtest.h>
#include <memory>
#include <string>

/// Small animation files, put together block by block, sound or not.
namespace DUD::film {

/// One file for each test, since they run side by side.
inline std::string path()
{
    return BOOK_TEST_OUTPUT "/" + std::string(testing::UnitTest::GetInstance()->current_test_info()->name()) + ".dud";
}

/// Bytes of a block, number by number.
class Bytes {
public:
    template <class... Numbers>
    explicit Bytes(Numbers... numbers)
    {
        (add(numbers), ...);
    }
    template <class Number>
    Bytes& add(Number number)
    {
        text.append(reinterpret_cast<const char*>(std::addressof(number)), sizeof(number));
        return *this;
    }
    std::string text;
};

inline std::unique_ptr<KBF::Block> data(int id, const Bytes& bytes)
{
    auto block = std::make_unique<KBF::BlockData>();
    block->getHead().id = uint8_t(id);
    std::copy(bytes.text.begin(), bytes.text.end(), block->addData(uint32_t(bytes.text.size())));
    return block;
}

template <class Group = KBF::BlockGroup, class... Blocks>
std::unique_ptr<KBF::Block> group(int id, Blocks... blocks)
{
    auto made = std::make_unique<Group>();
    made->getHead().id = uint8_t(id);
    (made->addBlock(std::move(blocks)), ...);
    return made;
}

using u8 = uint8_t;
using u16 = uint16_t;
using u32 = uint32_t;

/// A film of one frame, 10 x 10 pixels, with one matrix, one red colour and one polygon that covers the left half.
struct Film {
    Film()
    {
        add(data(0, Bytes(u16(0), u16(1), u16(10), u16(10), u16(25), u16(0))));
        add(data(9, Bytes(10.f, 10.f, 0.f, 0.f)));
        add(data(2, Bytes(0xFF0000FFu)));
        add(data(5, Bytes(mat4())));
        add(group<KBF::BlockMappedGroup>(
            3, data(0, Bytes(u32(4), u16(0), u16(0), u16(100), u16(0), u16(0), u16(200), u16(100), u16(200))),
            data(0, Bytes(u32(0)))));
    }
    void add(std::unique_ptr<KBF::Block> block) { file.addChunk(std::move(block)); }
    void frame(std::unique_ptr<KBF::Block> inside)
    {
        add(group<KBF::BlockMappedGroup>(4, group(0, std::move(inside))));
    }
    void save()
    {
        ASSERT_TRUE(file.save());
        file.close();
    }

    KBF::Dao file{path()};
};

/// Commands that fill the left half.
inline const Bytes redHalf(u16(5), u8(1), u16(0), u8(2), u16(0), u8(4), u16(0), u8(0));

} // namespace DUD::film
