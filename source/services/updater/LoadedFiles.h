#pragma once

namespace zu {

/// Lets the book read new files at once: forgets where it found files, and the texts, sounds, pictures, style sheets
/// and templates that it has loaded, and reads the book's own lists again. What is on the screen stays. GL thread, and
/// not while a page is being loaded.
void forgetLoadedFiles();

} // namespace zu
