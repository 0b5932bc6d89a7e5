# The modules, and the kinds of target that belong to them.
#
# A module is a folder below source/ with one static library, named after the folder's last part. It may depend only on
# modules that come before it in this table: book_module refuses others, and .ci/check-includes compares every #include
# with what was declared.
set(BOOK_MODULES
  platform/package platform/java platform/engine platform/audio platform/skeleton platform/browser
  network/json network/http
  core device sound document controls animation scripting pages
  ui/effects ui/widgets ui/dialogs
  services/playtime services/updater services/accounts services/web services/sharing
  screens/buttonbar screens/settings screens/framework screens/book
  app)

# -Wpedantic stays off: the device's own headers and CPython's do not pass it.
set(BOOK_WARNINGS -Wall -Wextra -Werror -Wno-unused-parameter)

# book_module(NAME [DEPENDS module...] [LIBRARIES target...]): every .cpp below the current folder, but for those in
# program/, where a module keeps an executable of its own.
function(book_module name)
  cmake_parse_arguments(MODULE "" "" "DEPENDS;LIBRARIES" ${ARGN})
  list(TRANSFORM BOOK_MODULES REPLACE ".*/" "" OUTPUT_VARIABLE order)
  list(FIND order ${name} position)
  if(position EQUAL -1)
    message(FATAL_ERROR "The module ${name} is missing from the table in cmake/Modules.cmake")
  endif()
  list(SUBLIST order 0 ${position} earlier)
  foreach(dependency ${MODULE_DEPENDS})
    if(NOT dependency IN_LIST earlier)
      message(FATAL_ERROR "${name} may not depend on ${dependency}: it is no earlier module in cmake/Modules.cmake")
    endif()
  endforeach()
  foreach(library ${MODULE_LIBRARIES})
    if(library IN_LIST order)
      message(FATAL_ERROR "${name} may not link ${library} as a library: a module belongs under DEPENDS")
    endif()
  endforeach()

  file(GLOB_RECURSE sources CONFIGURE_DEPENDS RELATIVE ${CMAKE_CURRENT_SOURCE_DIR} *.cpp)
  list(FILTER sources EXCLUDE REGEX "^program/")
  add_library(${name} STATIC ${sources})
  target_include_directories(${name} PUBLIC ${CMAKE_SOURCE_DIR}/source)
  target_compile_options(${name} PRIVATE ${BOOK_WARNINGS})
  target_link_libraries(${name} PUBLIC ${MODULE_DEPENDS} ${MODULE_LIBRARIES})
  set_property(GLOBAL APPEND PROPERTY BOOK_BUILT_MODULES ${name})
endfunction()

# book_uses_java(TARGET): with a JDK, the target gets the path of the Java classes as BOOK_DEVICE_JAR.
function(book_uses_java target)
  if(BOOK_DEVICE_JAR)
    add_dependencies(${target} device_jar)
    target_compile_definitions(${target} PRIVATE BOOK_DEVICE_JAR="${BOOK_DEVICE_JAR}")
  endif()
endfunction()

# book_uses_sample(TARGET): the sample book's package is made before the target, which finds it at BOOK_SAMPLE_PACKAGE.
function(book_uses_sample target)
  add_dependencies(${target} sample_package)
  target_compile_definitions(${target} PRIVATE BOOK_SAMPLE_PACKAGE="${BOOK_SAMPLE_PACKAGE}")
endfunction()

# book_uses_program(TARGET): the desktop program is built before the target, which finds it at BOOK_PROGRAM.
function(book_uses_program target)
  add_dependencies(${target} lanterns)
  target_compile_definitions(${target} PRIVATE BOOK_PROGRAM="$<TARGET_FILE:lanterns>")
endfunction()

# book_tests(NAME [JAVA] [SAMPLE] [PROGRAM] [DEPENDS target...]): every .cpp of the folder in one program, NAME_tests.
function(book_tests name)
  cmake_parse_arguments(TESTS "JAVA;SAMPLE;PROGRAM" "" "DEPENDS" ${ARGN})
  file(GLOB sources CONFIGURE_DEPENDS *.cpp)
  add_executable(${name}_tests ${sources})
  book_program(${name}_tests)
  target_link_libraries(${name}_tests PRIVATE ${TESTS_DEPENDS} test_support)
  set(output ${CMAKE_BINARY_DIR}/test-output/${name})
  file(MAKE_DIRECTORY ${output})
  target_compile_definitions(${name}_tests PRIVATE
    BOOK_TEST_DATA="${CMAKE_CURRENT_SOURCE_DIR}/data" BOOK_TEST_OUTPUT="${output}")
  if(TESTS_JAVA)
    book_uses_java(${name}_tests)
  endif()
  if(TESTS_SAMPLE)
    book_uses_sample(${name}_tests)
  endif()
  if(TESTS_PROGRAM)
    book_uses_program(${name}_tests)
  endif()
  gtest_discover_tests(${name}_tests TEST_PREFIX ${name}. DISCOVERY_MODE PRE_TEST DISCOVERY_TIMEOUT 120
    PROPERTIES TIMEOUT 600 WORKING_DIRECTORY ${output})
endfunction()

# book_fuzzer(NAME SOURCE file [SEEDS folder...] [DEPENDS target...]): the libFuzzer target NAME_fuzz. It exists only in
# the preset "fuzz"; .ci/deep runs each with its seeds.
function(book_fuzzer name)
  cmake_parse_arguments(FUZZER "" "SOURCE" "SEEDS;DEPENDS" ${ARGN})
  if(NOT BOOK_FUZZ)
    return()
  endif()
  add_executable(${name}_fuzz ${FUZZER_SOURCE})
  book_program(${name}_fuzz)
  target_include_directories(${name}_fuzz PRIVATE ${CMAKE_SOURCE_DIR}/source ${CMAKE_SOURCE_DIR}/tests)
  target_link_libraries(${name}_fuzz PRIVATE ${FUZZER_DEPENDS} -fsanitize=fuzzer)
  book_uses_rapidjson(${name}_fuzz)
  set(corpus ${CMAKE_BINARY_DIR}/corpus/${name})
  file(MAKE_DIRECTORY ${corpus})
  target_compile_definitions(${name}_fuzz PRIVATE BOOK_TEST_OUTPUT="${CMAKE_BINARY_DIR}/corpus")
  list(TRANSFORM FUZZER_SEEDS PREPEND ${CMAKE_CURRENT_SOURCE_DIR}/ REGEX "^[^/]")
  add_test(NAME fuzz.${name} COMMAND ${name}_fuzz -max_total_time=60 -timeout=25 ${corpus} ${FUZZER_SEEDS}
    WORKING_DIRECTORY ${CMAKE_BINARY_DIR}/corpus)
  add_dependencies(fuzzers ${name}_fuzz)
endfunction()

# book_benchmark(NAME [DEPENDS target...]): NAME_benchmark, run by hand and never by ctest.
function(book_benchmark name)
  cmake_parse_arguments(BENCHMARK "" "" "DEPENDS" ${ARGN})
  file(GLOB sources CONFIGURE_DEPENDS *.cpp)
  add_executable(${name}_benchmark EXCLUDE_FROM_ALL ${sources})
  book_program(${name}_benchmark)
  target_include_directories(${name}_benchmark PRIVATE ${CMAKE_SOURCE_DIR}/source ${CMAKE_SOURCE_DIR}/tests)
  target_link_libraries(${name}_benchmark PRIVATE ${BENCHMARK_DEPENDS} benchmark::benchmark)
  target_compile_definitions(${name}_benchmark PRIVATE BOOK_BENCHMARK_DATA="${CMAKE_CURRENT_SOURCE_DIR}/data"
    BOOK_BENCHMARK_OUTPUT="${CMAKE_CURRENT_BINARY_DIR}")
  add_dependencies(benchmarks ${name}_benchmark)
endfunction()

# The modules in their order, then the desktop program, tests and benchmarks.
macro(book_add_modules)
  # content/make returns at once when nothing has changed.
  set(BOOK_SAMPLE_PACKAGE ${CMAKE_BINARY_DIR}/package)
  add_custom_target(sample_package ALL COMMAND ${CMAKE_SOURCE_DIR}/content/make ${BOOK_SAMPLE_PACKAGE} VERBATIM)
  add_custom_target(fuzzers)
  add_custom_target(benchmarks)

  file(GLOB module_lists CONFIGURE_DEPENDS source/*/CMakeLists.txt source/*/*/CMakeLists.txt)
  foreach(module ${BOOK_MODULES})
    if(${CMAKE_SOURCE_DIR}/source/${module}/CMakeLists.txt IN_LIST module_lists)
      add_subdirectory(source/${module})
    endif()
  endforeach()
  add_subdirectory(desktop)

  if(BOOK_TESTS)
    file(GLOB test_lists CONFIGURE_DEPENDS tests/*/CMakeLists.txt benchmarks/*/CMakeLists.txt)
    foreach(list ${test_lists})
      get_filename_component(folder ${list} DIRECTORY)
      add_subdirectory(${folder})
    endforeach()
  endif()
endmacro()

# book_uses_rapidjson(TARGET): RapidJSON adds an offset to a null pointer, at which Clang's sanitizer would stop a fuzzer.
function(book_uses_rapidjson target)
  if(BOOK_FUZZ)
    target_compile_options(${target} PRIVATE -fno-sanitize=pointer-overflow)
  endif()
endfunction()
