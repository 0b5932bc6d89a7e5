# How everything of ours is compiled: one language level, warnings as errors, quick rebuilds.

set(CMAKE_CXX_STANDARD 17)
set(CMAKE_CXX_STANDARD_REQUIRED ON)
set(CMAKE_CXX_EXTENSIONS OFF)
set(CMAKE_POSITION_INDEPENDENT_CODE ON)
set(CMAKE_EXPORT_COMPILE_COMMANDS ON)

# A crash trace names build ids, and line numbers resolve its addresses. `cmake --install --strip` removes the numbers and
# keeps the id. The checkout's path is left out, so that it doesn't change the id.
add_link_options(LINKER:--build-id)
# Only what the code uses, as Debian's GCC does by itself: an installation lists the packages of these libraries.
add_link_options(LINKER:--as-needed)
add_compile_options("$<$<CONFIG:Release>:-g1;-fdebug-prefix-map=${CMAKE_SOURCE_DIR}=.>")

option(BOOK_SANITIZE "Build with the address and undefined-behaviour sanitizers" OFF)

option(BOOK_SANITIZE_THREADS "Build with the thread sanitizer" OFF)
option(BOOK_FUZZ "Build the libFuzzer targets; needs Clang" OFF)

if(BOOK_SANITIZE_THREADS)
  add_compile_options(-fsanitize=thread)
  add_link_options(-fsanitize=thread)
  # It has no model of the memory fences that Asio puts around handlers. Ours take a mutex anyway.
  add_compile_definitions(BOOST_ASIO_DISABLE_FENCED_BLOCK)
endif()
if(BOOK_FUZZ)
  add_compile_options(-fsanitize=fuzzer-no-link)
endif()
if(BOOK_SANITIZE)
  add_compile_options(-fsanitize=address,undefined,float-cast-overflow -fno-sanitize-recover=all
    -fno-omit-frame-pointer)
  add_link_options(-fsanitize=address,undefined)
endif()

# book_program(TARGET): what every executable of ours needs.
function(book_program target)
  target_compile_options(${target} PRIVATE ${BOOK_WARNINGS})
  if(BOOK_SANITIZE OR BOOK_SANITIZE_THREADS)
    target_sources(${target} PRIVATE ${CMAKE_SOURCE_DIR}/cmake/SanitizerDefaults.cpp)
  endif()
endfunction()

# The base folder makes a second checkout find what the first one compiled. It also makes __FILE__ relative, which
# keeps the checkout's path out of the binaries.
find_program(BOOK_CCACHE ccache)
if(BOOK_CCACHE)
  set(CMAKE_CXX_COMPILER_LAUNCHER ${CMAKE_COMMAND} -E env
      CCACHE_BASEDIR=${CMAKE_SOURCE_DIR} CCACHE_NOHASHDIR=true ${BOOK_CCACHE})
else()
  add_compile_options(-fmacro-prefix-map=${CMAKE_SOURCE_DIR}/=)
endif()

find_program(BOOK_MOLD mold)
if(BOOK_MOLD)
  # Else mold 1.10 may begin the read-only data in an unmapped page, when the code ends just before a page's end, and
  # the program cannot be loaded.
  add_link_options(-fuse-ld=mold LINKER:-z,separate-loadable-segments)
endif()
