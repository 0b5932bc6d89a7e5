# The kept libraries that the modules stand on, each as one target name.

find_package(Threads REQUIRED)
find_package(PkgConfig REQUIRED)
find_package(OpenSSL REQUIRED)
find_package(Boost 1.74 REQUIRED)

option(BOOK_TESTS "Build the tests and benchmarks, which need GoogleTest and Google Benchmark" ON)
if(BOOK_TESTS)
  find_package(GTest REQUIRED)
  find_package(benchmark REQUIRED)
  include(GoogleTest)
endif()

foreach(library sdl2 SDL2_image egl glesv2 freetype2 fribidi raqm sndfile libmpg123 soundtouch libplist-2.0)
  string(REGEX REPLACE "[^A-Za-z0-9]" "_" variable ${library})
  pkg_check_modules(${variable} REQUIRED IMPORTED_TARGET GLOBAL ${library})
endforeach()

# CPython 2.7 and the Boost.Python built for it come from setup/, which names them in this file.
if(EXISTS ${CMAKE_SOURCE_DIR}/build/setup/python.cmake)
  include(${CMAKE_SOURCE_DIR}/build/setup/python.cmake)
else()
  message(FATAL_ERROR "The interpreter is not set up yet. Run setup/install first; ./run and ./test do it by themselves.")
endif()
