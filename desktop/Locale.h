#pragma once

#include <string>

/// What the environment says about language and text.
namespace desktop::Locale {

/// "pt_BR"; English when the environment names no language.
std::string language();

/// Makes UTF-8 the encoding of file names for the JVM, which takes it from the environment and otherwise finds no file
/// whose path has an umlaut. Replaces LC_ALL, so read the language first, and call it before any thread starts.
void ensureUtf8();

} // namespace desktop::Locale
