#pragma once

namespace zu {

/// Takes the book from its loading to its first scene. Raises `std::runtime_error` for a package that no book can start
/// from.
void launch();

} // namespace zu
