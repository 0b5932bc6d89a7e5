#pragma once

#include "document/values/Colour.h"
#include "document/values/ScriptInterface.h"
#include "document/values/SharedReference.h"
#include "document/values/String.h"
#include "document/values/Vector2.h"
#include "document/values/Vector4.h"

#include <new>
#include <type_traits>

namespace Folio::Core {

class Transform;

/// One value of one of fifteen kinds: what attributes, event parameters, style values and scripts exchange.
///
/// A text or a transform belongs to the variant; pointers are only carried. Reading converts where the closed table of
/// `TypeConverter` has a rule.
class Variant {
public:
    /// The codes are what scripts and the log show.
    enum Type {
        NONE = '-',
        BYTE = 'b',
        CHAR = 'c',
        FLOAT = 'f',
        INT = 'i',
        STRING = 's',
        WORD = 'w',
        VOIDPTR = '*',
        VECTOR2 = '2',
        VECTOR3 = '3',
        VECTOR4 = '4',
        COLOURF = 'g',
        COLOURB = 'h',
        SCRIPTINTERFACE = 'p',
        TRANSFORM = 't'
    };

    Variant() {}
    Variant(const Variant& other) { Set(other); }
    Variant(Variant&& other) noexcept { MoveFrom(other); }
    template <typename T>
    Variant(const T& value)
    {
        Set(value);
    }
    ~Variant() { Clear(); }

    Variant& operator=(const Variant& other)
    {
        Set(other);
        return *this;
    }
    Variant& operator=(Variant&& other) noexcept
    {
        if (this != &other) {
            Clear();
            MoveFrom(other);
        }
        return *this;
    }

    Type GetType() const { return type; }
    void Clear()
    {
        if (type == STRING || type == TRANSFORM)
            Release();
        type = NONE;
    }

    void Set(const Variant& other);
    void Set(unsigned char value) { Store(BYTE, data.byte, value); }
    void Set(char value) { Store(CHAR, data.character, value); }
    void Set(float value) { Store(FLOAT, data.real, value); }
    void Set(bool value) { Store(INT, data.integer, int(value)); }
    void Set(int value) { Store(INT, data.integer, value); }
    void Set(unsigned int value) { Store(INT, data.integer, int(value)); }
    void Set(unsigned short value) { Store(WORD, data.word, value); }
    void Set(void* value) { Store(VOIDPTR, data.pointer, value); }
    void Set(ScriptInterface* value) { Store(SCRIPTINTERFACE, data.script_interface, value); }
    void Set(const Vector2f& value) { Store(VECTOR2, data.vector2, value); }
    void Set(const Vector3f& value) { Store(VECTOR3, data.vector3, value); }
    void Set(const Vector4f& value) { Store(VECTOR4, data.vector4, value); }
    void Set(const Colourf& value) { Store(COLOURF, data.colourf, value); }
    void Set(const Colourb& value) { Store(COLOURB, data.colourb, value); }
    void Set(const String& value);
    void Set(const char* value) { Set(String(value)); }
    void Set(const SharedConstReference<Transform>& value);

    /// Writes the value as a T and returns true, or returns false. T is one of `int`, `unsigned int`, `float`, `bool`,
    /// `unsigned short`, `String`, `Vector2f`, `Colourb`, `ScriptInterface*`, `SharedConstReference<Transform>`.
    template <typename T>
    bool GetInto(T& value) const;
    /// The value as a T; zero, empty or null when it can't be one.
    template <typename T>
    T Get() const
    {
        // Layout reads lengths and keywords all the time, and those need no conversion.
        if constexpr (std::is_same_v<T, float>) {
            if (type == FLOAT)
                return data.real;
        } else if constexpr (std::is_same_v<T, int>) {
            if (type == INT)
                return data.integer;
        }
        T value{};
        return GetInto(value) ? value : T{};
    }
    /// Whether the value is this text, without a copy of it.
    bool IsText(const char* text) const { return type == STRING && data.string == text; }

private:
    template <typename T>
    void Store(Type kind, T& field, T value)
    {
        Clear();
        new (&field) T(value);
        type = kind;
    }
    void MoveFrom(Variant& other);
    /// Ends the text or transform.
    void Release();

    union Data {
        Data() {}
        ~Data() {}

        unsigned char byte;
        char character;
        float real;
        int integer;
        unsigned short word;
        void* pointer;
        ScriptInterface* script_interface;
        Vector2f vector2;
        Vector3f vector3;
        Vector4f vector4;
        Colourf colourf;
        Colourb colourb;
        String string;
        SharedConstReference<Transform> transform;
    };

    Type type = NONE;
    Data data;
};

} // namespace Folio::Core
