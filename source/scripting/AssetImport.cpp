/*
 * Finds Python modules as source text and turns them into loaded modules. The interpreter first
 * calls find_module, which returns an importer bound to the right directory, and then load_module
 * on that importer. Both search through getInfo, which leaves the text it found in `source`, where
 * getModuleCode picks it up for compiling.
 */
#include "scripting/AssetImport.h"

#include "scripting/Modules.h"

#include <boost/python/class.hpp>
#include <boost/python/dict.hpp>
#include <boost/python/extract.hpp>
#include <boost/python/import.hpp>
#include <boost/python/module.hpp>
#include <boost/python/str.hpp>

#include <algorithm>
#include <fstream>
#include <iterator>
#include <stdexcept>
#include <vector>

namespace python = boost::python;

AssetImport::AssetImport(const std::string& directory) : directory(directory), sys(python::import("sys"))
{
    // The parameter hides the member, hence `this`. The slash lets getFilename simply append the
    // name.
    if (!directory.empty() && directory.back() != '/')
        this->directory += '/';
}

python::object AssetImport::find_module(const std::string& fullname, const python::object& path)
{
    if (isLoaded(fullname))
        return python::object(*this);

    std::vector<std::string> directories;
    // Anything but a list or None must convert to a string, or extract throws. An empty list
    // counts like None, and this importer's own directory is searched.
    if (PyList_Check(path.ptr())) {
        for (python::ssize_t i = 0; i < python::len(path); ++i)
            directories.push_back(python::extract<std::string>(path[i]));
    } else if (!path.is_none()) {
        directories.push_back(python::extract<std::string>(path));
    }

    std::string found;
    if (directories.empty())
        return getInfo(fullname, found) == Kind::Missing ? python::object() : python::object(*this);
    // The first directory with a match wins. The importer returned keeps that directory, so
    // load_module finds the same file again.
    for (const std::string& candidate : directories) {
        AssetImport importer(candidate);
        importer.reader = reader;
        if (importer.getInfo(fullname, found) != Kind::Missing)
            return python::object(importer);
    }
    return python::object();
}

python::object AssetImport::load_module(const std::string& fullname)
{
    if (isLoaded(fullname))
        return sys.attr("modules")[fullname];

    std::string packagePath;
    // Fetched before the module is registered, so a missing file or a syntax error leaves no empty
    // module in sys.modules.
    const python::object code = getModuleCode(fullname, packagePath);
    python::object module(python::handle<>(python::borrowed(PyImport_AddModule(fullname.c_str()))));
    // Both attributes must be set before the code runs, since a package may import its own modules
    // while it loads. For "data/pets/__init__.py" the path becomes "data/pets".
    module.attr("__loader__") = *this;
    // A plain text, as in the interpreter's frozen packages: find_module gets it back for the package's own modules.
    if (!packagePath.empty())
        module.attr("__path__") = packagePath.substr(0, packagePath.rfind('/'));
    return python::object(python::handle<>(PyImport_ExecCodeModuleEx(const_cast<char*>(fullname.c_str()), code.ptr(),
                                                                     const_cast<char*>(packagePath.c_str()))));
}

python::object AssetImport::getModuleCode(const std::string& fullname, std::string& path)
{
    const Kind kind = getInfo(fullname, path);
    if (kind == Kind::Missing)
        throw std::runtime_error("ImportError");
    const std::string text = python::extract<std::string>(source);
    // The compiler gets the path of plain modules too, so that tracebacks can name the file. That
    // is why it is cleared only afterwards. A syntax error gives null, which the handle turns into
    // a C++ exception.
    const python::object code(
        python::handle<>(Py_CompileStringFlags(text.c_str(), path.c_str(), Py_file_input, nullptr)));
    if (kind != Kind::Package)
        path.clear();
    return code;
}

bool AssetImport::isLoaded(const std::string& fullname) const
{
    return python::extract<python::dict>(sys.attr("modules"))().has_key(fullname);
}

std::string AssetImport::getSubname(const std::string& name)
{
    // "a.b.c" gives "c". Without a dot, rfind returns npos, and adding 1 wraps to 0, which keeps
    // the whole name.
    return name.substr(name.rfind('.') + 1);
}

std::string AssetImport::getFilename(const std::string& name) const
{
    std::string path = directory + name;
    // Starts behind the directory, whose own dots must stay.
    std::replace(path.begin() + directory.size(), path.end(), '.', '/');
    return path;
}

AssetImport::Kind AssetImport::getInfo(const std::string& fullname, std::string& path)
{
    // Only the last part of the name counts, because a package's importer already points into the
    // package's directory.
    const std::string stem = getFilename(getSubname(fullname));
    if (tryFile(path, stem + "/__init__.py"))
        return Kind::Package;
    if (tryFile(path, stem + ".py"))
        return Kind::Module;
    path.clear();
    return Kind::Missing;
}

bool AssetImport::tryFile(std::string& path, const std::string& candidate)
{
    path = candidate;
    source = getAsset(candidate);
    return !source.is_none();
}

python::object AssetImport::getAsset(const std::string& path) const
{
    if (!reader.is_none())
        return reader(path);
    std::ifstream file(path, std::ios::binary);
    // A folder opens too, but can't be read.
    file.peek();
    // An empty file only reaches its end and is not bad, so an empty "__init__.py" still marks a
    // package.
    if (!file.is_open() || file.bad())
        return python::object();
    return python::object(std::string{std::istreambuf_iterator<char>(file), {}});
}

BOOST_PYTHON_MODULE(assetimport)
{
    // Python holds the importers by value, which is why find_module can return copies of itself
    // and of local ones.
    python::class_<AssetImport>("AssetImport", python::init<std::string>())
        .def("find_module", &AssetImport::find_module)
        .def("load_module", &AssetImport::load_module)
        .def("set_reader", &AssetImport::set_reader);
}
