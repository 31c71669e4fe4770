# The rules that every folder of the house is built by. A folder's CMakeLists.txt is one of these two lines.
#
#   house_library(NEEDS lib... PACKAGES target... TEST_NEEDS lib...)
#
# makes one static library of all the sources in and below the calling folder, named after the folder's path below src/
# (src/engine/base is engine_base). It is for what stands in layers: the engine, numbers, records.
#
#   house_game_folder(PACKAGES target...)
#
# adds them to the library `game`, whose folders call each other in circles.
#
# Tests in tests/<same path>/ become the program test_<name>. A Main.cpp in the folder becomes a program that bears the
# folder's name, build/<preset>/bin/<name>; everything else stays in the library, where the tests reach it.

set(CMAKE_CXX_STANDARD 20)
set(CMAKE_CXX_STANDARD_REQUIRED ON)
set(CMAKE_CXX_EXTENSIONS OFF)
set(CMAKE_EXPORT_COMPILE_COMMANDS ON)
# Logs name the calls that led to an error.
set(CMAKE_ENABLE_EXPORTS ON)

option(HOUSE_SANITIZE "Build with the address and undefined-behaviour sanitizers" OFF)
option(HOUSE_BENCH "Build the benchmarks" OFF)

# Battles are computed on every player's machine: the arithmetic below must not depend on the optimiser's mood.
add_compile_options(-fwrapv -ffp-contract=off -Wall -Wextra -Werror -Wno-missing-field-initializers)
if(HOUSE_SANITIZE)
  # Left out is what the address sanitizer finds too: it would cost a third of the build time.
  add_compile_options(-fsanitize=address,undefined -fno-sanitize=vptr,null,alignment,object-size
                      -fno-sanitize-recover=all -fno-omit-frame-pointer)
  add_link_options(-fsanitize=address,undefined)
  add_compile_definitions(HOUSE_CHECKS)
endif()
if(CMAKE_CXX_COMPILER_ID STREQUAL "GNU")
  # g++ 12 sees copies outside of their bounds in its own std::string, and unset values in its own std::optional, once
  # it has inlined enough of them.
  add_compile_options(-Wno-array-bounds -Wno-restrict -Wno-stringop-overflow -Wno-stringop-overread
                      -Wno-maybe-uninitialized)
else()
  # A precompiled header from the compiler cache is as good as a new one.
  add_compile_options("SHELL:-Xclang -fno-pch-timestamp" -Wno-unused-private-field -Wno-mismatched-tags -Wno-potentially-evaluated-expression)
  # Its standard library calls what it has itself declared outdated.
  add_compile_options(-Wno-deprecated-declarations)
endif()

find_program(HOUSE_CCACHE ccache)
if(HOUSE_CCACHE)
  set(CMAKE_CXX_COMPILER_LAUNCHER env CCACHE_DEPEND=1
      CCACHE_SLOPPINESS=pch_defines,time_macros,include_file_mtime,include_file_ctime ${HOUSE_CCACHE})
endif()
# Archives only name their members: nothing is copied before it is linked.
set(CMAKE_CXX_ARCHIVE_CREATE "<CMAKE_AR> qcTS <TARGET> <OBJECTS>")
set(CMAKE_CXX_ARCHIVE_APPEND "<CMAKE_AR> qTS <TARGET> <OBJECTS>")
find_program(HOUSE_LLD ld.lld)
if(HOUSE_LLD)
  add_link_options(-fuse-ld=lld)
endif()

# Sources of the engine layer see only this folder, which holds nothing but the layer: an include of game code
# from inside the layer does not compile.
set(HOUSE_ENGINE_ROOT "${CMAKE_BINARY_DIR}/engine-only")
file(MAKE_DIRECTORY "${HOUSE_ENGINE_ROOT}")
file(CREATE_LINK "${CMAKE_SOURCE_DIR}/src/engine" "${HOUSE_ENGINE_ROOT}/engine" SYMBOLIC)

# For tests and benchmarks that read files of the project.
file(CONFIGURE OUTPUT "${CMAKE_BINARY_DIR}/generated/HouseRoot.h" CONTENT
     "#define HOUSE_ROOT \"${CMAKE_SOURCE_DIR}\"\n#define HOUSE_BUILD \"${CMAKE_BINARY_DIR}\"\n")

# What nearly every file includes is read once and kept: it would take half of the time of all compiling. Files still
# name what they include; this only makes it cheap.
set(CMAKE_PCH_PROLOGUE "")
set(CMAKE_PCH_WARN_INVALID OFF)
file(CONFIGURE OUTPUT "${CMAKE_BINARY_DIR}/generated/HouseGround.cpp" CONTENT "")
function(house_precompiled name root)
  add_library(${name} OBJECT "${CMAKE_BINARY_DIR}/generated/HouseGround.cpp")
  target_include_directories(${name} PRIVATE "${root}" "${CMAKE_BINARY_DIR}/generated")
  target_precompile_headers(${name} PRIVATE ${ARGN})
endfunction()
set(HOUSE_GROUND <engine/base/Log.h> <engine/base/MaybeText.h> <engine/base/ProcessState.h> <engine/base/TypeRegistry.h>)
house_precompiled(house_ground "${HOUSE_ENGINE_ROOT}" ${HOUSE_GROUND})
# The layers seldom change, and every test of the game spends most of its time in them: they are optimised there too.
house_precompiled(layer_ground "${HOUSE_ENGINE_ROOT}" ${HOUSE_GROUND})
set(HOUSE_LAYER_OPTIONS $<$<CONFIG:Debug>:-O1>)
target_compile_options(layer_ground PRIVATE ${HOUSE_LAYER_OPTIONS})
set(HOUSE_GAME_GROUND
    <array> <cmath> <deque> <optional> <span> <Ground.h> <core/events/EventSys.h> <core/systems/TSingleton.h>
    <engine/base/TypeRegistry.h> <engine/scene/Clock.h> <engine/scene/Component.h> <engine/scene/SceneObject.h>
    <engine/scene/Transform.h> <math/VInt3.h> <math/VIntQuaternion.h> <records/Record.h>
    <schema/enums/EnumConstants.h> <tables/TableLoader.h>)
house_precompiled(game_ground "${CMAKE_SOURCE_DIR}/src" ${HOUSE_GAME_GROUND})
house_precompiled(test_ground "${CMAKE_SOURCE_DIR}/src" ${HOUSE_GAME_GROUND} <gmock/gmock.h>)
target_compile_definitions(test_ground PRIVATE GTEST_HAS_PTHREAD=1)
add_dependencies(game_ground schema_files)
add_dependencies(test_ground schema_files)

# The sources of one directory, a room, are compiled as one unit: the headers and templates that they share are then
# worked through once, which takes a third of the time. So names that are local to a file are unique in its room.
function(house_rooms result folder)
  file(GLOB_RECURSE files CONFIGURE_DEPENDS RELATIVE "${CMAKE_SOURCE_DIR}/src" "${CMAKE_SOURCE_DIR}/src/${folder}/*.cpp")
  list(FILTER files EXCLUDE REGEX "/Main\\.cpp$")
  set(rooms "")
  foreach(file IN LISTS files)
    get_filename_component(room "${file}" DIRECTORY)
    string(REPLACE "/" "_" room "${room}")
    list(APPEND rooms "${room}")
    string(APPEND text_${room} "#include \"${file}\"\n")
  endforeach()
  list(REMOVE_DUPLICATES rooms)
  foreach(room IN LISTS rooms)
    file(CONFIGURE OUTPUT "${CMAKE_BINARY_DIR}/rooms/${room}.cpp" CONTENT "${text_${room}}")
  endforeach()
  list(TRANSFORM rooms REPLACE ".+" "${CMAKE_BINARY_DIR}/rooms/\\0.cpp")
  set(${result} ${rooms} PARENT_SCOPE)
endfunction()

define_property(GLOBAL PROPERTY HOUSE_FOLDERS)

# What both kinds of folders have: their program, and a note for the tests.
function(house_folder folder library test_needs)
  string(REPLACE "/" "_" name "${folder}")
  if(EXISTS "${CMAKE_CURRENT_SOURCE_DIR}/Main.cpp")
    add_executable(${name}_program Main.cpp)
    target_include_directories(${name}_program PRIVATE "${CMAKE_SOURCE_DIR}/src")
    target_link_libraries(${name}_program PRIVATE ${library})
    set_target_properties(${name}_program PROPERTIES OUTPUT_NAME "${name}"
                          RUNTIME_OUTPUT_DIRECTORY "${CMAKE_BINARY_DIR}/bin")
  endif()
  set_property(GLOBAL APPEND PROPERTY HOUSE_FOLDERS ${folder})
  set_property(GLOBAL PROPERTY HOUSE_TEST_NEEDS_${name} ${library} ${test_needs})
endfunction()

function(house_library)
  cmake_parse_arguments(ARG "" "" "NEEDS;PACKAGES;TEST_NEEDS" ${ARGN})
  file(RELATIVE_PATH folder "${CMAKE_SOURCE_DIR}/src" "${CMAKE_CURRENT_SOURCE_DIR}")
  string(REPLACE "/" "_" name "${folder}")
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS "*.cpp")
  list(FILTER sources EXCLUDE REGEX "/Main\\.cpp$")
  add_library(${name} STATIC ${sources})
  target_precompile_headers(${name} REUSE_FROM layer_ground)
  target_compile_options(${name} PRIVATE ${HOUSE_LAYER_OPTIONS})
  if(folder MATCHES "^engine/")
    target_include_directories(${name} PRIVATE "${HOUSE_ENGINE_ROOT}")
    set_property(GLOBAL APPEND PROPERTY HOUSE_ENGINE ${name})
  else()
    target_include_directories(${name} PRIVATE "${CMAKE_SOURCE_DIR}/src")
  endif()
  target_link_libraries(${name} PUBLIC ${ARG_NEEDS} PRIVATE ${ARG_PACKAGES})
  house_folder(${folder} ${name} "${ARG_TEST_NEEDS}")
endfunction()

function(house_game_folder)
  cmake_parse_arguments(ARG "" "" "PACKAGES" ${ARGN})
  file(RELATIVE_PATH folder "${CMAKE_SOURCE_DIR}/src" "${CMAKE_CURRENT_SOURCE_DIR}")
  house_rooms(rooms ${folder})
  target_sources(game PRIVATE ${rooms})
  target_link_libraries(game PRIVATE ${ARG_PACKAGES})
  house_folder(${folder} game engine_testing)
endfunction()
