/*
 * Implements the text operations behind the public calls of the string class, for bytes and for
 * 16-bit units. Changes follow one path: clamp the count, reserve room, move the characters, then
 * set length and terminator and forget the remembered hash. Reserving can move the characters from
 * the inline buffer to the heap or from one block to another, so pointers into a text don't
 * survive growth. When memory runs out, the text keeps its former content.
 */
#include "document/values/String.h"

#include "document/values/StringUtilities.h"

#include <algorithm>
#include <type_traits>

namespace Folio::Core {

template <typename T>
StringBase<T>::StringBase(size_type count, T character)
{
    // Reserve reads the capacity and the data pointer, so they must be set first.
    Initialise();
    if (count == 0 || !Reserve(count))
        return;
    std::fill_n(data, count, character);
    length = count;
    data[length] = 0;
}

template <>
__attribute__((format(printf, 3, 4))) String::StringBase(size_type max_size, const char* format, ...)
{
    Initialise();
    std::va_list arguments;
    va_start(arguments, format);
    FolioStringFormatString(*this, max_size, format, arguments);
    va_end(arguments);
}

template <>
__attribute__((format(printf, 3, 4))) int String::FormatString(size_type max_size, const char* format, ...)
{
    std::va_list arguments;
    va_start(arguments, format);
    const int count = FolioStringFormatString(*this, max_size, format, arguments);
    va_end(arguments);
    return count;
}

template <typename T>
typename StringBase<T>::size_type StringBase<T>::GetLength(const T* text)
{
    if constexpr (sizeof(T) == 1)
        return static_cast<size_type>(std::strlen(text));
    const T* end = text;
    while (*end != 0)
        ++end;
    return static_cast<size_type>(end - text);
}

template <typename T>
int StringBase<T>::CompareAll(const T* a, const T* b)
{
    if constexpr (sizeof(T) == 1)
        return std::strcmp(a, b);
    while (*a != 0 && *a == *b)
        ++a, ++b;
    return *a - *b;
}

template <typename T>
bool StringBase<T>::HasSameText(const StringBase& other) const
{
    if constexpr (sizeof(T) == 1)
        return Compare(data, other.data) == 0;
    // Reads as many units from the other text as this one has, relying on the length check in
    // operator==.
    return std::equal(data, data + length, other.data);
}

template <typename T>
void StringBase<T>::Resize(size_type new_length)
{
    if (new_length == 0)
        return Clear();
    if (!Reserve(new_length))
        return;
    if (new_length > length)
        std::fill(data + length, data + new_length, T(0));
    length = new_length;
    data[length] = 0;
    // Zero means "not computed", so every change of the characters has to reset it or GetHash
    // would answer for the old text.
    hash = 0;
}

template <typename T>
void StringBase<T>::Erase(size_type index, size_type count)
{
    if (index >= length)
        return;
    // Also turns npos into "the rest": erasing from 3 in a text of 10 removes 7.
    count = std::min(count, length - index);
    Copy(data + index, data + index + count, length - index - count, true);
    length -= count;
    hash = 0;
    if (length == 0)
        Clear();
}

template <typename T>
void StringBase<T>::Copy(T* target, const T* source, size_type count, bool terminate)
{
    // Callers shift text within one buffer, so the ranges may overlap and memcpy would not do.
    std::memmove(target, source, count * sizeof(T));
    if (terminate)
        target[count] = 0;
}

template <typename T>
StringBase<T> StringBase<T>::Substring(size_type start, size_type count) const
{
    if (start >= length)
        return {};
    return StringBase(data + start, data + start + std::min(count, length - start));
}

template <typename T>
StringBase<T> StringBase<T>::ToLower() const
{
    const auto is_capital = [](T character) { return character >= 'A' && character <= 'Z'; };
    StringBase result(*this);
    T* const end = result.data + result.length;
    // A text without capitals returns here as a plain copy and keeps its remembered hash.
    T* character = std::find_if(result.data, end, is_capital);
    if (character == end)
        return result;
    for (; character != end; ++character)
        *character += is_capital(*character) ? 'a' - 'A' : 0;
    result.hash = 0;
    return result;
}

template <typename T>
unsigned int StringBase<T>::HashAdd(unsigned int hash, const void* data, size_type length)
{
    const auto* bytes = static_cast<const unsigned char*>(data);
    // Feeding two pieces one after the other gives the same hash as feeding them joined.
    for (size_type i = 0; i < length; ++i)
        hash = HashAdd(hash, bytes[i]);
    return hash;
}

template <typename T>
unsigned int StringBase<T>::ComputeHash() const
{
    unsigned int result = 0;
    // Stops at the first zero character. "a" gives 97 * 16777619 = 1627429043, and an empty text
    // gives 0.
    for (const T* character = data; *character != 0; ++character)
        result = (result ^ static_cast<std::make_unsigned_t<T>>(*character)) * 16777619u;
    return result;
}

template <typename T>
StringBase<T>& StringBase<T>::_Assign(const T* text, size_type text_length, size_type count)
{
    text_length = std::min(text_length, count);
    if (text_length == 0) {
        Clear();
        return *this;
    }
    // A text inside our own storage always fits, so it survives until it is copied.
    if (!Reserve(text_length))
        return *this;
    Copy(data, text, text_length, true);
    length = text_length;
    hash = 0;
    return *this;
}

template <typename T>
StringBase<T>& StringBase<T>::_Append(const T* text, size_type text_length, size_type count)
{
    text_length = std::min(text_length, count);
    const bool is_own = Holds(text);
    // Reserve may free the block that the text points into, so its place is kept as an offset and
    // looked up again afterwards.
    const std::size_t own_offset = is_own ? text - data : 0;
    // The sum is made in std::size_t, because two 32-bit lengths could wrap and seem to fit.
    if (text_length == 0 || !Reserve(std::size_t(length) + text_length))
        return *this;
    Copy(data + length, is_own ? data + own_offset : text, text_length);
    length += text_length;
    data[length] = 0;
    hash = 0;
    return *this;
}

template <typename T>
StringBase<T>& StringBase<T>::_Insert(size_type index, const T* text, size_type text_length, size_type count)
{
    if (index >= length)
        return _Append(text, text_length, count);
    text_length = std::min(text_length, count);
    if (Holds(text)) {
        // Opening the gap would shift the very characters to be inserted, so they are copied out
        // first. The copy lies outside this text, and the second call goes straight on.
        const StringBase own(text, text + text_length);
        return _Insert(index, own.data, own.length, npos);
    }
    if (text_length == 0 || !Reserve(std::size_t(length) + text_length))
        return *this;
    // The extra character is the terminator. Inserting "cd" at 2 in "abef" moves "ef" and its
    // terminator from 2 to 4.
    Copy(data + index + text_length, data + index, length - index + 1);
    Copy(data + index, text, text_length);
    length += text_length;
    hash = 0;
    return *this;
}

template <typename T>
typename StringBase<T>::size_type StringBase<T>::_Find(const T* needle, size_type needle_length, size_type offset) const
{
    // Turning away longer needles here keeps the unsigned subtraction in the loop from wrapping.
    if (needle_length == 0 || needle_length > length)
        return npos;
    for (size_type start = offset; start <= length - needle_length && data[start] != 0; ++start) {
        if (data[start] == *needle && std::equal(needle, needle + needle_length, data + start))
            return start;
    }
    return npos;
}

template <typename T>
typename StringBase<T>::size_type StringBase<T>::_RFind(const T* needle, size_type needle_length,
                                                        size_type offset) const
{
    FOLIO_ASSERTMSG(needle_length > 0, "FOLIO_ASSERT(find_length > 0)");
    const size_type end = std::min(offset, length);
    if (needle_length == 0 || end < needle_length)
        return npos;
    // Comparing before decrementing lets the unsigned index reach 0. For "abc" in "abcabc" with
    // offset 5, it tries 2, 1 and 0 and answers 0; without an offset it answers 3.
    for (size_type start = end - needle_length + 1; start-- > 0;) {
        if (std::equal(needle, needle + needle_length, data + start))
            return start;
    }
    return npos;
}

template <typename T>
StringBase<T> StringBase<T>::_Replace(const T* needle, size_type needle_length, const T* replacement,
                                      size_type replacement_length) const
{
    StringBase result;
    size_type position = 0;
    // The search goes on behind the needle in the source, so replacing "a" by "aa" ends. An empty
    // needle is not found, which leaves a plain copy.
    for (size_type found; (found = _Find(needle, needle_length, position)) != npos; position = found + needle_length) {
        result._Append(data + position, found - position, npos);
        result._Append(replacement, replacement_length, npos);
    }
    return result._Append(data + position, length - position, npos);
}

template <typename T>
bool StringBase<T>::Grow(std::size_t characters)
{
    // Counted in bytes with the terminator: 12 byte characters need 13 and get 16, while 16 need
    // 17 and get 32.
    const std::size_t new_capacity = ((characters + 1) * sizeof(T) + 15) / 16 * 16;
    const bool is_inline = data == inline_buffer;
    // The inline buffer is not a heap block, so realloc gets null and allocates a new one. The
    // limit keeps the capacity within 32 bits.
    void* block = new_capacity < npos ? std::realloc(is_inline ? nullptr : data, new_capacity) : nullptr;
    FOLIO_ASSERTMSG(block, "Could not reserve memory for String, realloc failed.");
    if (!block)
        return false;
    // Copies the whole inline buffer, terminator included; a new block has at least 16 bytes.
    if (is_inline)
        std::memcpy(block, inline_buffer, inline_bytes);
    data = static_cast<T*>(block);
    capacity = static_cast<size_type>(new_capacity);
    return true;
}

template <typename T>
T& StringBase<T>::Outside()
{
    // One shared character per type, set to zero at each call so that an earlier stray write is
    // not read back.
    static T outside;
    return outside = 0;
}

// The header declares these two as extern templates, so their member code comes from here; another
// character type needs its own line.
template class StringBase<char>;
template class StringBase<unsigned short>;

} // namespace Folio::Core
