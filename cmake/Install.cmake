# What `cmake --install` makes: a folder that can be moved, since its parts find each other by relative paths.
#
#     README                  for whoever receives the folder: how to start, and which packages to install
#     bin/lanterns
#     lib/libbook.so
#     lib/lanterns/           CPython, its extension modules and Boost.Python; its standard library is in libbook.so
#     libexec/book-browser    found by source/platform/browser/BrowserProcess.cpp
#     share/lanterns/         device.jar and the book's package, found by desktop/Folders.cpp
#
# Debian's own libraries and the JVM are taken from the system.

# The build folder has the same lib/, so one run path serves both. One that CMake is to rewrite would end in an empty
# entry, which makes the loader search the working folder.
set_target_properties(lanterns libbook PROPERTIES BUILD_WITH_INSTALL_RPATH ON
  INSTALL_RPATH "$ORIGIN/../lib;$ORIGIN/../lib/lanterns" LIBRARY_OUTPUT_DIRECTORY ${CMAKE_BINARY_DIR}/lib)
file(MAKE_DIRECTORY ${CMAKE_BINARY_DIR}/lib/lanterns)

install(TARGETS lanterns DESTINATION bin)
install(TARGETS libbook DESTINATION lib)
install(TARGETS book_browser DESTINATION libexec)
# The package of an earlier installation may hold files that the book no longer has.
install(CODE [[file(REMOVE_RECURSE "$ENV{DESTDIR}${CMAKE_INSTALL_PREFIX}/share/lanterns/package")]])
install(DIRECTORY ${BOOK_SAMPLE_PACKAGE}/ DESTINATION share/lanterns/package)
# Without a server, nobody should wait for the rest of a language.
install(CODE [[
  file(GLOB stories "$ENV{DESTDIR}${CMAKE_INSTALL_PREFIX}/share/lanterns/package/lang/*.res")
  list(TRANSFORM stories REPLACE "res$" "ready")
  file(TOUCH ${stories})]])

set(list ${CMAKE_SOURCE_DIR}/setup/packages/installed.txt)
set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS ${list})
file(STRINGS ${list} packages REGEX "^[^#]")
list(JOIN packages " \\\n        " packages)
configure_file(${CMAKE_SOURCE_DIR}/cmake/README.installed ${CMAKE_BINARY_DIR}/README @ONLY)
install(FILES ${CMAKE_BINARY_DIR}/README DESTINATION .)

if(BOOK_DEVICE_JAR)
  install(FILES ${BOOK_DEVICE_JAR} DESTINATION share/lanterns)
endif()

get_target_property(python python27 IMPORTED_LOCATION)
get_target_property(bindings boost_python27 IMPORTED_LOCATION)
get_target_property(extensions scripting BOOK_EXTENSION_MODULES)
file(REAL_PATH ${python} python)
cmake_path(GET python PARENT_PATH python_folder)
install(FILES ${python_folder}/python2.7/LICENSE.txt DESTINATION share/lanterns/package/zufonts
  RENAME python2.7.copyright OPTIONAL)
foreach(library ${python} ${bindings} ${extensions})
  cmake_path(GET library FILENAME name)
  file(CREATE_LINK ${library} ${CMAKE_BINARY_DIR}/lib/lanterns/${name} SYMBOLIC)
  install(FILES ${library} DESTINATION lib/lanterns)
  # Their run paths name the folder where the interpreter was built. libbook.so loads them all, so they need none.
  install(CODE "file(RPATH_REMOVE FILE \"\$ENV{DESTDIR}\${CMAKE_INSTALL_PREFIX}/lib/lanterns/${name}\")")
endforeach()
