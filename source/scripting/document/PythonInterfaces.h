#pragma once

namespace Folio::Core::Python {

/// The value classes: lists, vectors, colours, locations, the log, dictionaries.
void RegisterPythonInterfaces();
/// The names of the keys.
void RegisterKeyIdentifiers();

} // namespace Folio::Core::Python
