# The modules of the house, and the four kinds of target that live in them.
#
# A module is a folder below source/ with one static library. It names the modules that it stands on, and
# sees no other module's headers' symbols: a call in the wrong direction does not link.

set(BOOK_MODULES
  platform/package platform/java platform/engine platform/audio
  network/json core device sound document animation scripting pages app)

# -Wpedantic stays off: the device's own headers and CPython's do not pass it.
set(BOOK_WARNINGS -Wall -Wextra -Werror -Wno-unused-parameter)

# book_module(NAME [DEPENDS module...] [LIBRARIES target...]): every .cpp below the current folder.
function(book_module name)
  cmake_parse_arguments(MODULE "" "" "DEPENDS;LIBRARIES" ${ARGN})
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS *.cpp)
  add_library(${name} STATIC ${sources})
  target_include_directories(${name} PUBLIC ${CMAKE_SOURCE_DIR}/source)
  target_compile_options(${name} PRIVATE ${BOOK_WARNINGS})
  target_link_libraries(${name} PUBLIC ${MODULE_DEPENDS} ${MODULE_LIBRARIES})
  set_property(GLOBAL APPEND PROPERTY BOOK_BUILT_MODULES ${name})
endfunction()

# book_tests(MODULE [DEPENDS target...]): every .cpp of the folder in one program, MODULE_tests.
function(book_tests module)
  cmake_parse_arguments(TESTS "" "" "DEPENDS" ${ARGN})
  file(GLOB sources CONFIGURE_DEPENDS *.cpp)
  add_executable(${module}_tests ${sources})
  target_compile_options(${module}_tests PRIVATE ${BOOK_WARNINGS})
  target_include_directories(${module}_tests PRIVATE ${CMAKE_SOURCE_DIR}/source ${CMAKE_SOURCE_DIR}/tests)
  target_link_libraries(${module}_tests PRIVATE ${TESTS_DEPENDS} GTest::gtest GTest::gmock GTest::gtest_main)
  set(output ${CMAKE_BINARY_DIR}/test-output/${module})
  file(MAKE_DIRECTORY ${output})
  target_compile_definitions(${module}_tests PRIVATE
    BOOK_TEST_DATA="${CMAKE_CURRENT_SOURCE_DIR}/data" BOOK_TEST_OUTPUT="${output}")
  gtest_discover_tests(${module}_tests TEST_PREFIX ${module}. DISCOVERY_MODE PRE_TEST
    PROPERTIES TIMEOUT 120 WORKING_DIRECTORY ${output})
endfunction()

# book_benchmark(MODULE [DEPENDS target...]): MODULE_benchmark, run by hand and never by ctest.
function(book_benchmark module)
  cmake_parse_arguments(BENCHMARK "" "" "DEPENDS" ${ARGN})
  file(GLOB sources CONFIGURE_DEPENDS *.cpp)
  add_executable(${module}_benchmark EXCLUDE_FROM_ALL ${sources})
  target_compile_options(${module}_benchmark PRIVATE ${BOOK_WARNINGS})
  target_include_directories(${module}_benchmark PRIVATE ${CMAKE_SOURCE_DIR}/source ${CMAKE_SOURCE_DIR}/tests)
  target_link_libraries(${module}_benchmark PRIVATE ${BENCHMARK_DEPENDS} benchmark::benchmark)
  target_compile_definitions(${module}_benchmark PRIVATE BOOK_BENCHMARK_DATA="${CMAKE_CURRENT_SOURCE_DIR}/data")
endfunction()

# Modules come before what stands on them; tests, benchmarks and the host follow.
macro(book_add_modules)
  foreach(module ${BOOK_MODULES})
    add_subdirectory(source/${module})
  endforeach()
  add_subdirectory(desktop)
  file(GLOB BOOK_TEST_FOLDERS CONFIGURE_DEPENDS tests/*/CMakeLists.txt benchmarks/*/CMakeLists.txt)
  foreach(list ${BOOK_TEST_FOLDERS})
    get_filename_component(folder ${list} DIRECTORY)
    add_subdirectory(${folder})
  endforeach()
endmacro()
