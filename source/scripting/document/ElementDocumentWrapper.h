#pragma once

#include "document/elements/ElementDocument.h"
#include "scripting/document/ElementWrapper.h"

#include <boost/python/handle.hpp>

#include <map>
#include <set>
#include <string>

namespace Folio::Core::Python {

/// A page with scripts: its root element, and the namespace in which its code runs.
///
/// The namespace begins with everything that the main module holds. Script files of the head run as modules of their
/// own and add what is missing; inline scripts and event attributes run in the namespace itself, where "document" is
/// this page. That name would keep page and namespace alive for ever, so it is None as soon as the engine lets go of
/// the page.
///
/// Code without a file gets a made-up source name, "code://", a number and the page, under which error reports can look
/// it up.
class ElementDocumentWrapper : public ElementWrapper<ElementDocument> {
public:
    ElementDocumentWrapper(PyObject* script_object, const String& tag);
    ~ElementDocumentWrapper() noexcept override;

    void LoadScript(Stream* stream, const String& source_name) override;

    /// A dict; borrowed.
    PyObject* GetModuleNamespace() const { return module_namespace.get(); }
    /// For the collector.
    int Traverse(visitproc visit, void* arg) const;

    String NewSource();
    /// The text goes with the document.
    void AddSource(const String& name, const String& code);
    /// Empty when there is none of that name.
    static String GetSource(const String& name);
    /// A file's text without its carriage returns.
    static void PreprocessCode(String& code, Stream* stream);

    void OnReferenceActivate() override;
    void OnReferenceDeactivate() override;

private:
    // False when a Python error is pending.
    bool LoadScriptFile(Stream* stream, const String& source_name);
    bool LoadInlineScript(Stream* stream);
    void RenewMainNames();

    /// A plain dict: a module would set all its names to None when it dies, under callbacks that still need them.
    boost::python::handle<> module_namespace;
    boost::python::handle<> main_names; // as they were when the page began; empty after its end
    std::set<std::string> own_sources;

    static std::map<std::string, std::string> sources;
    static int sourceId;
};

} // namespace Folio::Core::Python
