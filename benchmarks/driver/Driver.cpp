/*
 * Adds up the processor time spent in GL calls and counts the draw calls. TIMED defines a wrapper
 * for each listed function; its Timer adds the length of the call to `spent`, which Driver::take
 * hands out and clears. Nothing locks `spent`, so the wrapped calls and take() belong on one
 * thread.
 */
#include "Driver.h"

#include <GLES2/gl2.h>
#include <algorithm>
#include <ctime>
#include <utility>

namespace {

Driver spent;

class Timer {
public:
    // Runs when the wrapper's scope ends, thus after the real call has returned.
    ~Timer() { spent.seconds += threadSeconds() - start; }

private:
    const double start = threadSeconds();
};

} // namespace

// Sorts its own copy. Of an even number it takes the upper middle: of 10 values the sixth
// smallest. The list must not be empty.
double median(std::vector<double> values)
{
    std::sort(values.begin(), values.end());
    return values[values.size() / 2];
}

double threadSeconds()
{
    timespec time;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) + double(time.tv_nsec) * 1e-9;
}

Driver Driver::take()
{
    return std::exchange(spent, {});
}

// The linker sends every call of the book here first.
#define TIMED(name, parameters, arguments, draws)                                                                      \
    extern "C" void __real_##name parameters;                                                                          \
    extern "C" void __wrap_##name parameters                                                                           \
    {                                                                                                                  \
        const Timer timer;                                                                                             \
        spent.drawCalls += draws;                                                                                      \
        __real_##name arguments;                                                                                       \
    }

// The last argument is what a call adds to drawCalls: 1 for the two functions that draw, 0 for the
// rest.
TIMED(glDrawElements, (GLenum a, GLsizei b, GLenum c, const void* d), (a, b, c, d), 1)
TIMED(glDrawArrays, (GLenum a, GLint b, GLsizei c), (a, b, c), 1)
TIMED(glClear, (GLbitfield a), (a), 0)
TIMED(glBufferData, (GLenum a, GLsizeiptr b, const void* c, GLenum d), (a, b, c, d), 0)
TIMED(glBufferSubData, (GLenum a, GLintptr b, GLsizeiptr c, const void* d), (a, b, c, d), 0)
TIMED(glTexImage2D, (GLenum a, GLint b, GLint c, GLsizei d, GLsizei e, GLint f, GLenum g, GLenum h, const void* i),
      (a, b, c, d, e, f, g, h, i), 0)
TIMED(glFinish, (), (), 0)
TIMED(glFlush, (), (), 0)
// A change of the target makes a software driver finish what it has queued.
TIMED(glBindFramebuffer, (GLenum a, GLuint b), (a, b), 0)
