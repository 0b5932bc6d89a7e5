/*
 * Teaches Boost.Python to pass texts, variants and engine objects between C++ and scripts. For a
 * text or variant from a script it first asks Accepts, where null means no, and then lets
 * Construct build the value in storage that it provides. RegisterPythonConverters enters all this
 * into the global registry.
 */
#include "scripting/document/Converters.h"

#include "document/elements/Context.h"
#include "document/elements/ElementDocument.h"
#include "document/values/Variant.h"
#include "scripting/document/Utilities.h"

#include <boost/python/converter/registry.hpp>
#include <boost/python/converter/rvalue_from_python_data.hpp>

namespace Folio::Core::Python {
namespace {

using boost::python::converter::rvalue_from_python_stage1_data;

// Boost.Python passes only the first part of a larger structure; the bytes for the T lie behind
// it, which is why the cast works.
template <typename T>
void* GetStorage(rvalue_from_python_stage1_data* data)
{
    return reinterpret_cast<boost::python::converter::rvalue_from_python_storage<T>*>(data)->storage.bytes;
}

/// Texts are bytes in UTF-8; one from a script ends at its first zero.
struct StringConverter {
    static PyObject* convert(const String& string)
    {
        // Passing the length keeps zeros inside the text on this way out.
        return PyString_FromStringAndSize(string.CString(), string.Length());
    }
    static void* Accepts(PyObject* object) { return PyString_Check(object) ? object : nullptr; }
    static void Construct(PyObject* object, rvalue_from_python_stage1_data* data)
    {
        // Pointing `convertible` at the storage tells Boost.Python that a value was built there,
        // and that it has to destroy it after the call.
        data->convertible = new (GetStorage<String>(data)) String(PyString_AS_STRING(object));
    }
};

struct VariantConverter {
    static PyObject* convert(const Variant& variant)
    {
        switch (variant.GetType()) {
        case Variant::STRING:
            return StringConverter::convert(variant.Get<String>());
        case Variant::INT:
        case Variant::WORD:
            return PyInt_FromLong(variant.Get<int>());
        case Variant::FLOAT:
            return PyFloat_FromDouble(variant.Get<float>());
        case Variant::VECTOR2:
            // The temporary object drops its reference at the end of the statement, so the
            // caller's is added first.
            return boost::python::incref(boost::python::object(variant.Get<Vector2f>()).ptr());
        case Variant::SCRIPTINTERFACE:
            return ConverterScriptObject<ScriptInterface>::convert(variant.Get<ScriptInterface*>());
        default:
            return boost::python::incref(Py_None);
        }
    }
    static void* Accepts(PyObject* object)
    {
        // Tries the real conversion and throws the result away, so for an accepted value other
        // than a string it runs once here and again in Construct.
        Variant probe;
        return PyString_Check(object) || Utilities::ConvertToVariant(probe, object) ? object : nullptr;
    }
    static void Construct(PyObject* object, rvalue_from_python_stage1_data* data)
    {
        auto* variant = new (GetStorage<Variant>(data)) Variant;
        Utilities::ConvertToVariant(*variant, object);
        data->convertible = variant;
    }
};

struct VariantPointerConverter {
    static PyObject* convert(Variant* variant)
    {
        return variant ? VariantConverter::convert(*variant) : boost::python::incref(Py_None);
    }
};

template <typename T, typename Converter>
void RegisterBothWays()
{
    boost::python::to_python_converter<T, Converter>();
    // Added at the end, so converters registered earlier for the same type are asked first.
    boost::python::converter::registry::push_back(&Converter::Accepts, &Converter::Construct,
                                                  boost::python::type_id<T>());
}

} // namespace

void RegisterPythonConverters()
{
    RegisterBothWays<String, StringConverter>();
    RegisterBothWays<Variant, VariantConverter>();
    boost::python::to_python_converter<Variant*, VariantPointerConverter>();
    ConverterScriptObject<ScriptInterface>::Register();
    ConverterScriptObject<Context>::Register();
    ConverterScriptObject<Element>::Register();
    ConverterScriptObject<ElementDocument>::Register();
}

} // namespace Folio::Core::Python
