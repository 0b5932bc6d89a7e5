#pragma once

#include <boost/python/object.hpp>

#include <string>

/// Imports the book's Python modules from its assets: a finder and loader as the interpreter wants them on
/// `sys.meta_path`.
///
/// An importer searches one directory, for "name/__init__.py" and then for "name.py", and asks a script callable for
/// their texts; None means that there is no such file. Without a reader it opens plain files. Packages are searched by
/// importers of their own, with the same reader. Nothing is cached, so a changed reader counts at once.
class AssetImport {
public:
    explicit AssetImport(const std::string& directory);

    /// The importer that can load the module, or None. `path` is None, a directory or a list of directories.
    boost::python::object find_module(const std::string& fullname, const boost::python::object& path);
    boost::python::object load_module(const std::string& fullname);
    void set_reader(const boost::python::object& newReader) { reader = newReader; }

private:
    enum class Kind { Module, Package, Missing };

    static std::string getSubname(const std::string& name);
    std::string getFilename(const std::string& name) const;
    Kind getInfo(const std::string& fullname, std::string& path);
    bool tryFile(std::string& path, const std::string& candidate);
    boost::python::object getAsset(const std::string& path) const;
    /// Leaves the path of a package in `path`, and nothing for a module.
    boost::python::object getModuleCode(const std::string& fullname, std::string& path);
    bool isLoaded(const std::string& fullname) const;

    std::string directory;
    boost::python::object sys;
    boost::python::object reader;
    boost::python::object source;
};
