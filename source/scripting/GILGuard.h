#pragma once

#include <Python.h>

/// Holds the GIL for the calling thread, as every call into scripts must.
///
/// Guards nest. In a program that runs no interpreter there is nothing to lock, so modules below the scripts may take
/// it without knowing.
class GILGuard {
public:
    GILGuard() : running(Py_IsInitialized()), state(running ? PyGILState_Ensure() : PyGILState_UNLOCKED) {}
    ~GILGuard()
    {
        if (running)
            PyGILState_Release(state);
    }

    GILGuard(const GILGuard&) = delete;
    GILGuard& operator=(const GILGuard&) = delete;

private:
    const bool running;
    const PyGILState_STATE state;
};
