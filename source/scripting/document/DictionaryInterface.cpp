/*
 * Lets scripts use a Dictionary as a mapping, through small functions over the engine's class. It
 * also gathers the script objects that the values point to, so that a dictionary held by a script
 * keeps them alive.
 */
#include "scripting/document/DictionaryInterface.h"

#include "scripting/document/Utilities.h"

#include <boost/python/class.hpp>

namespace Folio::Core::Python {
namespace {

// Boost.Python builds this type for a Dictionary that a script makes or receives by value, and
// passes the owning script object first. Only the copying constructor has values whose objects it
// must keep.
class KeepingDictionary : public Dictionary {
public:
    explicit KeepingDictionary(PyObject*) {}
    KeepingDictionary(PyObject*, const Dictionary& other) : Dictionary(other), kept_objects(KeepObjects(other)) {}

private:
    std::vector<boost::python::object> kept_objects;
};

void SetItem(Dictionary& dictionary, const String& key, const Variant& value)
{
    dictionary.Set(key, value);
}

void DelItem(Dictionary& dictionary, const String& key)
{
    dictionary.Remove(key);
}

Variant GetItem(const Dictionary& dictionary, const String& key)
{
    // A missing key comes back as null and must become a KeyError, as scripts expect of a mapping.
    if (const Variant* value = dictionary.Get(key))
        return *value;
    Throw(PyExc_KeyError, String(64, "Invalid key %s", key.CString()).CString());
}

bool Contains(const Dictionary& dictionary, const String& key)
{
    // Tests the pointer and not the value, so a key that holds zero is still contained.
    return dictionary.Get(key);
}

} // namespace

std::vector<boost::python::object> KeepObjects(const Dictionary& dictionary)
{
    std::vector<boost::python::object> objects;
    int position = 0;
    String key;
    Variant* value;
    while (dictionary.Iterate(position, key, value)) {
        if (value->GetType() == Variant::SCRIPTINTERFACE)
            objects.push_back(MakeObject(value->Get<ScriptInterface*>()));
    }
    return objects;
}

DictionaryInterface::DictionaryInterface()
{
    boost::python::class_<Dictionary, KeepingDictionary>("Dictionary")
        .def("__len__", &Dictionary::Size)
        .def("__setitem__", &SetItem)
        .def("__delitem__", &DelItem)
        .def("__getitem__", &GetItem)
        .def("__contains__", &Contains);
}

} // namespace Folio::Core::Python
