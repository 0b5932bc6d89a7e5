#pragma once

#include "animation/shaders/ProgramDataSource.h"

#include <map>
#include <string>

/// The content of a shader program file. Derived classes say where the bytes come from.
///
///     u8  0
///     u32 reserved
///     u8  state           1 sources, 2 DirectX source too, 3 nothing usable
///     u8  plain           0: the sources' bytes are stored 37 higher
///     u8  30              only when tables follow:
///         u8 31, u32 count, records; u8 32, u32 count, records
///     u8  10
///     text vertex, text fragment, text definitions
///     u8  20, text DirectX source         optional
///
/// A text is u32 length and its bytes. A record is a text with the name, u8 kind (0 attribute, 1 uniform; others than
/// the table's own are dropped), u32, i32, u32 location. Definitions stand in front of both sources.
class GLPFile {
public:
    /// False for a missing file, a damaged one and one that ends early.
    bool open(const std::string& name);

    /// As given to `open`.
    const std::string& getName() const { return _name; }
    const std::string& getVertexSource() const { return _vertex; }
    const std::string& getFragmentSource() const { return _fragment; }
    const std::string& getDefinitionsSource() const { return _definitions; }

    /// As the file says, until `setState` computes it from the sources.
    unsigned char getState() const { return _state; }
    void setState();

    /// Null for a name that the file's table lacks.
    ProgramDataSource* getUniform(const std::string& name) { return find(_uniforms, name); }
    ProgramDataSource* getAttribute(const std::string& name) { return find(_attributes, name); }

    /// The next bytes of the file as they are. False when it has ended.
    template <class Number>
    bool read(Number& number)
    {
        return readBytes(&number, sizeof(number));
    }

protected:
    GLPFile() { setState(); }
    virtual ~GLPFile() = default;

    virtual bool openBytes(const std::string& path) = 0;
    virtual bool readBytes(void* buffer, uint32_t count) = 0;
    virtual void closeBytes() = 0;

    std::string _directX;

private:
    using Table = std::map<std::string, ProgramDataSource>;

    static ProgramDataSource* find(Table& table, const std::string& name);
    bool readFile();
    bool readTable(Table& table, unsigned char tag, unsigned char kind);
    bool readText(std::string& text);
    bool readSource(std::string& source);

    std::string _name, _vertex, _fragment, _definitions;
    Table _uniforms, _attributes;
    uint32_t _reserved = 0;
    unsigned char _plain = 0, _state = 0;
};
