#pragma once

#include <functional>

namespace pelio2d {
class Scene;
}

/// The order in which the book starts and the order in which it shuts down, each as one table.
namespace zu {

/// Takes the book from its loading to its first scene. Raises `std::runtime_error` for a package that no book can start
/// from.
void launch();

/// Puts another scene in the place of the splash screen; everything else starts as usual. Call it before `launch`.
void setFirstScene(std::function<pelio2d::Scene*()> make);

/// The Python interpreter can be finalised only once in a process.
enum class Shutdown { Restartable, Final };

/// Stops everything that `launch` started, while there is still a GL context. A scene that still runs leaves first. A
/// step that fails is logged, and the others still run.
void shutDown(Shutdown kind = Shutdown::Restartable);

} // namespace zu
