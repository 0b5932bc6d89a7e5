/*
 * Parses shader program files from bytes that a derived class supplies. Opening resolves the path,
 * empties the tables, reads the parts strictly in file order and closes the bytes whether or not
 * the parse succeeded. Each helper returns false at the first failed read, which ends the whole
 * parse; what was read until then stays in the fields.
 */
#include "animation/shaders/GLPFile.h"

#include "platform/package/Files.h"
#include "platform/package/Log.h"

#include <algorithm>

namespace {

/// How much higher the bytes of a source are stored that is not plain.
constexpr unsigned char shift = 37;

} // namespace

bool GLPFile::open(const std::string& name)
{
    if (!openBytes(pelio2d::Files::readerPath(name)))
        return false;
    _name = name;
    _attributes.clear();
    _uniforms.clear();
    bool sound = readFile();
    closeBytes();
    if (!sound)
        pelio2d::logError("GLP error: failed to open file %s", name.c_str());
    return sound;
}

bool GLPFile::readFile()
{
    unsigned char version, tag;
    if (!read(version) || version != 0 || !read(_reserved) || !read(_state) || !read(_plain) || !read(tag))
        return false;
    // After the tables the next tag is read into the same variable, so the check for 10 below
    // serves files with and without tables.
    if (tag == 30 && !(readTable(_attributes, 31, 0) && readTable(_uniforms, 32, 1) && read(tag)))
        return false;
    if (tag != 10 || !readSource(_vertex) || !readSource(_fragment) || !readSource(_definitions))
        return false;

    if (read(tag) && tag == 20)
        return readSource(_directX);
    // No failure here: only OpenGL sources are used.
    pelio2d::logLine("GLP warning: File doesnt have directX source");
    return true;
}

bool GLPFile::readTable(Table& table, unsigned char wanted, unsigned char wantedKind)
{
    unsigned char tag, kind;
    uint32_t count;
    if (!read(tag) || tag != wanted || !read(count))
        return false;
    for (; count; --count) {
        ProgramDataSource record;
        if (!readText(record.name) || !read(kind) || !read(record.unsignedValue) || !read(record.signedValue) ||
            !read(record.location))
            return false;
        // A record of another kind is dropped only after all its fields are read, which keeps the
        // position right for the next. Of records with the same name the first stays.
        if (kind == wantedKind)
            table.emplace(record.name, record);
    }
    return true;
}

bool GLPFile::readText(std::string& text)
{
    uint32_t length;
    if (!read(length))
        return false;
    // Piece by piece: a damaged length may exceed the file and the memory.
    text.clear();
    while (text.size() < length) {
        size_t before = text.size();
        // A length of 100000 is read as 65536 bytes and then 34464, so memory grows only as far as
        // bytes really arrive.
        text.resize(std::min<size_t>(length, before + 65536));
        if (!readBytes(&text[before], uint32_t(text.size() - before)))
            return false;
    }
    return true;
}

bool GLPFile::readSource(std::string& source)
{
    if (!readText(source))
        return false;
    if (!_plain)
        for (char& byte : source)
            byte = char(static_cast<unsigned char>(byte) - shift);
    return true;
}

void GLPFile::setState()
{
    // DirectX source alone is not enough: without both OpenGL sources the state is 3, which
    // GLPProgram refuses to compile.
    _state = _vertex.empty() || _fragment.empty() ? 3 : _directX.empty() ? 1 : 2;
}

ProgramDataSource* GLPFile::find(Table& table, const std::string& name)
{
    auto found = table.find(name);
    return found == table.end() ? nullptr : &found->second;
}
