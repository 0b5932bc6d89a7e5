#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <dlfcn.h>
#include <gtest/gtest.h>
#include <iterator>
#include <unistd.h>

// Here, where the running program has no interpreter of its own: a process holds only one.

// A phone's Java loads it so, and then looks for these.
TEST(Library, canBeLoadedByARunningProgram)
{
    const auto load = [] {
        void* library = dlopen(BOOK_LIBRARY, RTLD_NOW | RTLD_LOCAL);
        const char* const names[] = {"JNI_OnLoad",
                                     "Java_com_brightmoss_pelio2d_Pelio2dHelper_onGlThread",
                                     "Java_com_brightmoss_pelio2d_Pelio2dHandlerExt_dialogClick",
                                     "Java_com_brightmoss_util_VolumeChecker_volumeCallback",
                                     "Java_com_brightmoss_camera_CameraEventHandlerBridge_callSuccess",
                                     "Java_com_brightmoss_camera_CameraCaptureImpl_callback"};
        const bool isWhole = library && std::all_of(std::begin(names), std::end(names),
                                                    [&](const char* name) { return dlsym(library, name); });
        if (!isWhole)
            std::fprintf(stderr, "%s", dlerror());
        _exit(!isWhole);
    };
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    EXPECT_EXIT(load(), testing::ExitedWithCode(0), "");
}
