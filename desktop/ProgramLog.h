#pragma once

#include <string>

/// Where the log of the desktop program goes.
///
/// The terminal shows warnings and errors, marked as such. Every line goes to book.log in the writable folder, which
/// only its owner can read. At 1 MiB the file becomes book.log.1 and a new one begins, as it does at every start.
///
/// The book's library logs while it is being loaded, so lines are collected from before that until `open`.
/// Thread-safe, and usable to the end of the process.
namespace desktop::ProgramLog {

enum class Terminal { Failures, Everything };

void open(const std::string& folder, Terminal terminal);

/// From now on lines are remembered for `takeLine`.
void remember();
/// Whether a remembered line contains the text. That line and all before it are forgotten.
bool takeLine(const std::string& text);
/// Forgets all of them.
void forget();

} // namespace desktop::ProgramLog
