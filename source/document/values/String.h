#pragma once

#include "document/values/Assert.h"

#include <cstdarg>
#include <cstdlib>
#include <cstring>
#include <type_traits>

namespace Folio::Core {

/// The text type of the document engine, over bytes (`String`, UTF-8) or 16-bit units (the storage of `WString`).
///
/// Most texts of a page are a few letters long (tags, keywords, class names), so up to 11 bytes live in the object
/// itself. Longer ones own one heap block that grows to the exact need, rounded up to 16 bytes: thousands of strings
/// are kept, few of them grow. Offsets are 32 bits wide; `npos` is "not found" and "to the end". An empty needle is
/// never found.
template <typename T>
class StringBase {
public:
    using size_type = unsigned int;
    static constexpr size_type npos = static_cast<size_type>(-1);

    StringBase() { Initialise(); }
    StringBase(const StringBase& other)
    {
        Initialise();
        CopyFrom(other);
    }
    StringBase(StringBase&& other) noexcept { MoveFrom(other); }
    StringBase(const T* text)
    {
        Initialise();
        Assign(text);
    }
    StringBase(const T* begin, const T* end)
    {
        Initialise();
        Assign(begin, end);
    }
    StringBase(size_type count, T character);
    /// Formats printf-style into at most `max_size` - 1 characters. Bytes only.
    StringBase(size_type max_size, const char* format, ...) __attribute__((format(printf, 3, 4)));
    ~StringBase() { Release(); }

    StringBase& operator=(const StringBase& other)
    {
        if (this != &other)
            CopyFrom(other);
        return *this;
    }
    StringBase& operator=(StringBase&& other) noexcept
    {
        if (this != &other) {
            Release();
            MoveFrom(other);
        }
        return *this;
    }
    StringBase& operator=(const T* text) { return Assign(text); }

    StringBase& Assign(const T* text, size_type count = npos) { return _Assign(text, GetLength(text), count); }
    StringBase& Assign(const StringBase& other, size_type count = npos)
    {
        return _Assign(other.data, other.length, count);
    }
    StringBase& Assign(const T* begin, const T* end)
    {
        return _Assign(begin, static_cast<size_type>(end - begin), npos);
    }

    const T* CString() const { return data; }
    size_type Length() const { return length; }
    bool Empty() const { return length == 0; }
    const T& operator[](size_type index) const
    {
        FOLIO_ASSERT(index < length);
        return data[index < length ? index : length];
    }
    T& operator[](size_type index)
    {
        FOLIO_ASSERT(index < length);
        hash = 0;
        return index < length ? data[index] : Outside();
    }
    static size_type GetLength(const T* text);

    bool operator==(const T* text) const { return Compare(data, text) == 0; }
    bool operator==(const StringBase& other) const { return length == other.length && HasSameText(other); }
    bool operator!=(const T* text) const { return !(*this == text); }
    bool operator!=(const StringBase& other) const { return !(*this == other); }
    /// Byte order, the order of every map that is keyed by a string.
    bool operator<(const T* text) const { return Compare(data, text) < 0; }
    bool operator<(const StringBase& other) const { return Compare(data, other.data) < 0; }

    StringBase& Append(const T* text, size_type count = npos) { return _Append(text, GetLength(text), count); }
    StringBase& Append(const StringBase& other, size_type count = npos)
    {
        return _Append(other.data, other.length, count);
    }
    /// Appending the zero character changes nothing.
    StringBase& Append(T character) { return _Append(&character, character != 0, npos); }
    StringBase& operator+=(const T* text) { return Append(text); }
    StringBase& operator+=(const StringBase& other) { return Append(other); }
    StringBase& operator+=(T character) { return Append(character); }
    StringBase operator+(const T* text) const { return StringBase(*this).Append(text); }
    StringBase operator+(const StringBase& other) const { return StringBase(*this).Append(other); }

    StringBase& Insert(size_type index, const T* text, size_type count = npos)
    {
        return _Insert(index, text, GetLength(text), count);
    }
    StringBase& Insert(size_type index, const StringBase& other, size_type count = npos)
    {
        return _Insert(index, other.data, other.length, count);
    }
    StringBase& Insert(size_type index, T character) { return _Insert(index, &character, 1, npos); }

    void Clear()
    {
        Release();
        Initialise();
    }
    /// Makes room for that many characters and the terminator; false when there is no memory.
    bool Reserve(std::size_t characters) { return (characters + 1) * sizeof(T) <= capacity || Grow(characters); }
    /// New characters are zero.
    void Resize(size_type new_length);
    void Erase(size_type index, size_type count = npos);
    static void Copy(T* target, const T* source, size_type count, bool terminate = false);

    size_type Find(const T* needle, size_type offset = 0) const { return _Find(needle, GetLength(needle), offset); }
    size_type Find(const StringBase& needle, size_type offset = 0) const
    {
        return _Find(needle.data, needle.length, offset);
    }
    /// The last occurrence that ends at or before `offset`.
    size_type RFind(const T* needle, size_type offset = npos) const
    {
        return _RFind(needle, GetLength(needle), offset);
    }
    StringBase Substring(size_type start, size_type count = npos) const;
    StringBase Replace(const T* needle, const T* replacement) const
    {
        return _Replace(needle, GetLength(needle), replacement, GetLength(replacement));
    }
    /// Lowers A to Z only, so UTF-8 passes unharmed.
    StringBase ToLower() const;

    /// Formats printf-style into at most `max_size` - 1 characters; answers the formatter's count. Bytes only.
    int FormatString(size_type max_size, const char* format, ...) __attribute__((format(printf, 3, 4)));

    /// The hash of `StringUtilities::FNVHash`, remembered until the text changes.
    unsigned int GetHash() const { return hash ? hash : (hash = ComputeHash()); }
    static unsigned int HashAdd(unsigned int hash, const void* data, size_type length);
    static unsigned int HashAdd(unsigned int hash, unsigned char byte) { return (hash ^ byte) * 16777619u; }
    unsigned int HashAdd(unsigned int hash) const { return HashAdd(hash, data, length * sizeof(T)); }

protected:
    StringBase& _Assign(const T* text, size_type text_length, size_type count);
    StringBase& _Append(const T* text, size_type text_length, size_type count);
    StringBase& _Insert(size_type index, const T* text, size_type text_length, size_type count);
    size_type _Find(const T* needle, size_type needle_length, size_type offset) const;
    size_type _RFind(const T* needle, size_type needle_length, size_type offset) const;
    StringBase _Replace(const T* needle, size_type needle_length, const T* replacement,
                        size_type replacement_length) const;

private:
    static constexpr size_type inline_bytes = 12;

    void Initialise()
    {
        data = inline_buffer;
        capacity = inline_bytes;
        length = 0;
        hash = 0;
        std::memset(inline_buffer, 0, inline_bytes);
    }
    void Release()
    {
        if (data != inline_buffer)
            std::free(data);
    }
    void CopyFrom(const StringBase& other)
    {
        if (data == inline_buffer && (other.length + 1) * sizeof(T) <= inline_bytes) {
            std::memcpy(inline_buffer, other.data, inline_bytes);
            length = other.length;
        } else {
            _Assign(other.data, other.length, npos);
        }
        hash = other.hash;
    }
    void MoveFrom(StringBase& other)
    {
        const bool is_inline = other.data == other.inline_buffer;
        data = is_inline ? inline_buffer : other.data;
        capacity = other.capacity;
        length = other.length;
        hash = other.hash;
        std::memcpy(inline_buffer, other.inline_buffer, inline_bytes);
        other.Initialise();
    }
    bool Grow(std::size_t characters);
    /// Most texts differ in their first character, which is seen without a call.
    static int Compare(const T* a, const T* b)
    {
        using Unit = std::make_unsigned_t<T>;
        return *a != *b ? static_cast<Unit>(*a) - static_cast<Unit>(*b) : CompareAll(a, b);
    }
    static int CompareAll(const T* a, const T* b);
    /// The other is as long as this one.
    bool HasSameText(const StringBase& other) const;
    bool Holds(const T* text) const { return text >= data && text <= data + length; }
    unsigned int ComputeHash() const;
    /// Takes what is written past the end.
    static T& Outside();

    T* data;
    size_type capacity;
    size_type length;
    mutable unsigned int hash;
    T inline_buffer[inline_bytes / sizeof(T)];
};

using String = StringBase<char>;

template <>
__attribute__((format(printf, 3, 4))) String::StringBase(size_type max_size, const char* format, ...);
template <>
__attribute__((format(printf, 3, 4))) int String::FormatString(size_type max_size, const char* format, ...);

extern template class StringBase<char>;
extern template class StringBase<unsigned short>;

inline String operator+(const char* text, const String& string)
{
    return String(text).Append(string);
}

} // namespace Folio::Core
