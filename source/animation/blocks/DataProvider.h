/*
 * Copies records between a block file and memory byte for byte, so a record's layout in memory
 * must be the stored one. Reading compares the wanted count with what `left` allows and throws
 * `Damaged` when it is too much. Writing leaves failures in the stream's state, for the caller to
 * look at.
 */
#pragma once

#include "animation/blocks/Exception.h"
#include "animation/blocks/FileReader.h"

#include <memory>
#include <ostream>
#include <string>
#include <type_traits>
#include <vector>

namespace KBF {

/// Numbers and rows of records, as they are stored: little-endian and without gaps. What the present block does not
/// hold throws, before any memory is taken for it.
class DataProvider {
public:
    template <class Record>
    static void read(FileReader& reader, Record& record)
    {
        read(reader, std::addressof(record), 1);
    }

    template <class Record>
    static void read(FileReader& reader, Record* records, uint32_t count)
    {
        static_assert(std::is_trivially_copyable_v<Record>);
        // Dividing avoids an overflow: 0x40000001 records of 4 bytes would shrink to a length of 4
        // in 32 bits. With 10 bytes left, 2 such records pass and 3 throw.
        if (count > reader.left() / sizeof(Record) || !reader.read(records, count * sizeof(Record)))
            throw Exception(Exception::Damaged);
    }

    template <class Record>
    static std::vector<Record> readList(FileReader& reader, uint32_t count)
    {
        // Checked here as well, since the vector takes its memory before `read` can refuse.
        if (count > reader.left() / sizeof(Record))
            throw Exception(Exception::Damaged);
        std::vector<Record> records(count);
        read(reader, records.data(), count);
        return records;
    }

    /// A text behind its length.
    static std::string readText(FileReader& reader)
    {
        uint16_t length;
        read(reader, length);
        if (length > reader.left())
            throw Exception(Exception::Damaged);
        std::string text(length, '\0');
        read(reader, text.data(), length);
        return text;
    }

    template <class Record>
    static void write(std::ostream& stream, const Record& record)
    {
        write(stream, std::addressof(record), 1);
    }

    template <class Record>
    static void write(std::ostream& stream, const Record* records, uint32_t count)
    {
        static_assert(std::is_trivially_copyable_v<Record>);
        stream.write(reinterpret_cast<const char*>(records), std::streamsize(count) * sizeof(Record));
    }

    // Not compared with the block's end, but `left` is 0 beyond it, so the next number read
    // throws.
    static void skipg(FileReader& reader, uint32_t count) { reader.seekg(reader.tellg() + count); }
    static void skipp(std::ostream& stream, uint32_t count) { stream.seekp(count, std::ios::cur); }
};

} // namespace KBF
