# The rooms of the house, and the four kinds of target that live in them.
#
# A room is a folder below source/ with one static library. It names the rooms that it stands on, and
# sees no other room's headers' symbols: a call in the wrong direction does not link.

set(BOOK_ROOMS
  platform/package platform/java platform/engine platform/audio
  network/json core device sound document animation scripting pages app)

# -Wpedantic stays off: the device's own headers and CPython's do not pass it.
set(BOOK_WARNINGS -Wall -Wextra -Werror -Wno-unused-parameter)

# book_room(NAME [DEPENDS room...] [LIBRARIES target...]): every .cpp below the current folder.
function(book_room name)
  cmake_parse_arguments(ROOM "" "" "DEPENDS;LIBRARIES" ${ARGN})
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS *.cpp)
  add_library(${name} STATIC ${sources})
  target_include_directories(${name} PUBLIC ${CMAKE_SOURCE_DIR}/source)
  target_compile_options(${name} PRIVATE ${BOOK_WARNINGS})
  target_link_libraries(${name} PUBLIC ${ROOM_DEPENDS} ${ROOM_LIBRARIES})
  set_property(GLOBAL APPEND PROPERTY BOOK_BUILT_ROOMS ${name})
endfunction()

# book_tests(ROOM [DEPENDS target...]): every .cpp of the folder in one program, ROOM_tests.
function(book_tests room)
  cmake_parse_arguments(TESTS "" "" "DEPENDS" ${ARGN})
  file(GLOB sources CONFIGURE_DEPENDS *.cpp)
  add_executable(${room}_tests ${sources})
  target_compile_options(${room}_tests PRIVATE ${BOOK_WARNINGS})
  target_include_directories(${room}_tests PRIVATE ${CMAKE_SOURCE_DIR}/source ${CMAKE_SOURCE_DIR}/tests)
  target_link_libraries(${room}_tests PRIVATE ${TESTS_DEPENDS} GTest::gtest GTest::gmock GTest::gtest_main)
  set(output ${CMAKE_BINARY_DIR}/test-output/${room})
  file(MAKE_DIRECTORY ${output})
  target_compile_definitions(${room}_tests PRIVATE
    BOOK_TEST_DATA="${CMAKE_CURRENT_SOURCE_DIR}/data" BOOK_TEST_OUTPUT="${output}")
  gtest_discover_tests(${room}_tests TEST_PREFIX ${room}. DISCOVERY_MODE PRE_TEST
    PROPERTIES TIMEOUT 120 WORKING_DIRECTORY ${output})
endfunction()

# book_benchmark(ROOM [DEPENDS target...]): ROOM_benchmark, run by hand and never by ctest.
function(book_benchmark room)
  cmake_parse_arguments(BENCHMARK "" "" "DEPENDS" ${ARGN})
  file(GLOB sources CONFIGURE_DEPENDS *.cpp)
  add_executable(${room}_benchmark EXCLUDE_FROM_ALL ${sources})
  target_compile_options(${room}_benchmark PRIVATE ${BOOK_WARNINGS})
  target_include_directories(${room}_benchmark PRIVATE ${CMAKE_SOURCE_DIR}/source ${CMAKE_SOURCE_DIR}/tests)
  target_link_libraries(${room}_benchmark PRIVATE ${BENCHMARK_DEPENDS} benchmark::benchmark)
  target_compile_definitions(${room}_benchmark PRIVATE BOOK_BENCHMARK_DATA="${CMAKE_CURRENT_SOURCE_DIR}/data")
endfunction()

# Rooms come before what stands on them; tests, benchmarks and the host follow.
macro(book_add_rooms)
  foreach(room ${BOOK_ROOMS})
    add_subdirectory(source/${room})
  endforeach()
  add_subdirectory(desktop)
  file(GLOB BOOK_TEST_FOLDERS CONFIGURE_DEPENDS tests/*/CMakeLists.txt benchmarks/*/CMakeLists.txt)
  foreach(list ${BOOK_TEST_FOLDERS})
    get_filename_component(folder ${list} DIRECTORY)
    add_subdirectory(${folder})
  endforeach()
endmacro()
