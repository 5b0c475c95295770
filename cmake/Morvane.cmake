find_package(PkgConfig REQUIRED)

# morvane_objects(name [EXCLUDE folder ...]): objects of every source file in the folder of the calling
# CMakeLists.txt, new files included, with the engine's headers, libraries and precompiled header.
# Object libraries, because a static library drops the files that only register types.
function(morvane_objects name)
  cmake_parse_arguments(ARG "" "" "EXCLUDE" ${ARGN})
  file(GLOB_RECURSE files CONFIGURE_DEPENDS *.cpp)
  list(FILTER files EXCLUDE REGEX "^${CMAKE_CURRENT_SOURCE_DIR}/main\\.cpp$")
  foreach(folder ${ARG_EXCLUDE})
    list(FILTER files EXCLUDE REGEX "^${CMAKE_CURRENT_SOURCE_DIR}/${folder}/")
  endforeach()
  add_library(${name} OBJECT ${files})
  if(NOT name STREQUAL engine)
    target_link_libraries(${name} PUBLIC engine)
    target_precompile_headers(${name} REUSE_FROM engine)
    target_compile_definitions(${name} PRIVATE KV_MODULE="${name}")   # where its types say they come from
  endif()
endfunction()

# morvane_program(name SOURCES files OBJECTS object libraries)
function(morvane_program name)
  cmake_parse_arguments(ARG "" "" "SOURCES;OBJECTS" ${ARGN})
  add_executable(${name} ${ARG_SOURCES})
  target_link_libraries(${name} PRIVATE ${ARG_OBJECTS} engine)
  target_precompile_headers(${name} REUSE_FROM engine)
  set_target_properties(${name} PROPERTIES ENABLE_EXPORTS ON)   # logged call stacks name our functions
  add_dependencies(${name} content)   # what it reads when it runs
endfunction()

# morvane_libraries(target pkg-config names): found once each, however many targets use them.
function(morvane_libraries target)
  foreach(package ${ARGN})
    string(MAKE_C_IDENTIFIER ${package} id)
    if(NOT TARGET PkgConfig::${id})
      pkg_check_modules(${id} REQUIRED IMPORTED_TARGET GLOBAL ${package})
    endif()
    target_link_libraries(${target} PUBLIC PkgConfig::${id})
  endforeach()
endfunction()
