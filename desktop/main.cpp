#include "desktop/Demonstration.h"
#include "desktop/Player.h"

int main(int count, char** arguments)
{
    auto options = desktop::Options::read(count, arguments);
    if (!options)
        return 2;
    // Otherwise the book's library has set its own.
    if (options->demonstration)
        pelio2d::Application::setMaker([](JNIEnv*) { return new desktop::Demonstration; });
    return desktop::Player(*options).run();
}
