#include "document/values/Variant.h"

#include "document/values/TypeConverter.h"

#include <memory>

namespace Folio::Core {

void Variant::Set(const Variant& other)
{
    if (this == &other)
        return;
    if (other.type == STRING)
        return Set(other.data.string);
    if (other.type == TRANSFORM)
        return Set(other.data.transform);
    Clear();
    std::memcpy(static_cast<void*>(&data), static_cast<const void*>(&other.data), sizeof(data));
    type = other.type;
}

void Variant::Set(const String& value)
{
    if (type == STRING) {
        data.string = value;
        return;
    }
    Clear();
    new (&data.string) String(value);
    type = STRING;
}

void Variant::Set(const SharedConstReference<Transform>& value)
{
    if (type == TRANSFORM) {
        data.transform = value;
        return;
    }
    Clear();
    new (&data.transform) SharedConstReference<Transform>(value);
    type = TRANSFORM;
}

void Variant::MoveFrom(Variant& other)
{
    if (other.type == STRING)
        new (&data.string) String(std::move(other.data.string));
    else
        std::memcpy(static_cast<void*>(&data), static_cast<const void*>(&other.data), sizeof(data));
    type = other.type;
    if (other.type == STRING)
        std::destroy_at(&other.data.string);
    // A transform's reference moved with the bytes.
    other.type = NONE;
}

void Variant::Release()
{
    if (type == STRING)
        std::destroy_at(&data.string);
    else
        std::destroy_at(&data.transform);
}

namespace {

template <typename Source, typename Target>
bool Convert(const Source& source, Target& target)
{
    return TypeConverter<Source, Target>::Convert(source, target);
}

} // namespace

template <typename T>
bool Variant::GetInto(T& value) const
{
    switch (type) {
    case NONE:
        return false;
    case BYTE:
        return Convert(data.byte, value);
    case CHAR:
        return Convert(data.character, value);
    case FLOAT:
        return Convert(data.real, value);
    case INT:
        return Convert(data.integer, value);
    case STRING:
        return Convert(data.string, value);
    case WORD:
        return Convert(data.word, value);
    case VOIDPTR:
        return Convert(data.pointer, value);
    case VECTOR2:
        return Convert(data.vector2, value);
    case VECTOR3:
        return Convert(data.vector3, value);
    case VECTOR4:
        return Convert(data.vector4, value);
    case COLOURF:
        return Convert(data.colourf, value);
    case COLOURB:
        return Convert(data.colourb, value);
    case SCRIPTINTERFACE:
        return Convert(data.script_interface, value);
    case TRANSFORM:
        return Convert(data.transform, value);
    }
    return false;
}

template bool Variant::GetInto(int&) const;
template bool Variant::GetInto(unsigned int&) const;
template bool Variant::GetInto(float&) const;
template bool Variant::GetInto(bool&) const;
template bool Variant::GetInto(unsigned short&) const;
template bool Variant::GetInto(String&) const;
template bool Variant::GetInto(Vector2f&) const;
template bool Variant::GetInto(Colourb&) const;
template bool Variant::GetInto(ScriptInterface*&) const;
template bool Variant::GetInto(SharedConstReference<Transform>&) const;

} // namespace Folio::Core
