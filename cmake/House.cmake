# The rules that every folder of the house is built by.
#
#   house_library(NEEDS lib... PACKAGES target... TEST_NEEDS lib...)
#
# makes one static library of all the sources in the calling folder, named after the folder's path below src/
# (src/engine/base is engine_base, src/core is core). Tests in tests/<same path>/ become the program test_<name>,
# linked with the library and TEST_NEEDS. A Main.cpp in the folder becomes a program that bears the folder's name,
# build/<preset>/bin/<name>; everything else stays in the library, where the tests reach it.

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
  # The checks that the sanitizers insert confuse this warning; the optimised build keeps it.
  add_compile_options(-Wno-maybe-uninitialized)
else()
  # g++ 12 sees copies outside of their bounds in its own std::string once it has inlined enough of it.
  add_compile_options(-Wno-array-bounds -Wno-restrict -Wno-stringop-overflow -Wno-stringop-overread)
endif()

find_program(HOUSE_CCACHE ccache)
if(HOUSE_CCACHE)
  # Paths relative to the tree: all work trees share what one of them has compiled.
  set(CMAKE_CXX_COMPILER_LAUNCHER env CCACHE_BASEDIR=${CMAKE_SOURCE_DIR} CCACHE_NOHASHDIR=1
      CCACHE_SLOPPINESS=pch_defines,time_macros ${HOUSE_CCACHE})
endif()
find_program(HOUSE_LLD ld.lld)
if(HOUSE_LLD)
  add_link_options(-fuse-ld=lld)
endif()

# Sources of the engine layer see only this folder, which holds nothing but the layer: an include of game code
# from inside the layer does not compile.
set(HOUSE_ENGINE_ROOT "${CMAKE_BINARY_DIR}/engine-only")
file(MAKE_DIRECTORY "${HOUSE_ENGINE_ROOT}")
file(CREATE_LINK "${CMAKE_SOURCE_DIR}/src/engine" "${HOUSE_ENGINE_ROOT}/engine" SYMBOLIC)

# For tests and benchmarks that read files of the project. A header, and no definition on the command line, so that
# the compiler cache serves every checkout of the project.
file(CONFIGURE OUTPUT "${CMAKE_BINARY_DIR}/generated/HouseRoot.h" CONTENT
     "#define HOUSE_ROOT \"${CMAKE_SOURCE_DIR}\"\n#define HOUSE_BUILD \"${CMAKE_BINARY_DIR}\"\n")

# What nearly every file includes is read once and kept: it would take half of the time of all compiling. Files still
# name what they include; this only makes it cheap. A compiler that cannot use it, being a newer one for instance, reads
# the headers themselves.
set(CMAKE_PCH_PROLOGUE "")
set(CMAKE_PCH_WARN_INVALID OFF)
file(CONFIGURE OUTPUT "${CMAKE_BINARY_DIR}/generated/HouseGround.cpp" CONTENT "")
add_library(house_ground OBJECT "${CMAKE_BINARY_DIR}/generated/HouseGround.cpp")
target_include_directories(house_ground PRIVATE "${HOUSE_ENGINE_ROOT}")
target_precompile_headers(house_ground PRIVATE <engine/base/Log.h> <engine/base/MaybeText.h>
                          <engine/base/ProcessState.h> <engine/base/TypeRegistry.h>)

define_property(GLOBAL PROPERTY HOUSE_LIBRARIES)

function(house_library)
  cmake_parse_arguments(ARG "" "" "NEEDS;PACKAGES;TEST_NEEDS" ${ARGN})
  file(RELATIVE_PATH folder "${CMAKE_SOURCE_DIR}/src" "${CMAKE_CURRENT_SOURCE_DIR}")
  string(REPLACE "/" "_" name "${folder}")
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS "*.cpp" "*.h")
  list(FILTER sources EXCLUDE REGEX "/Main\\.cpp$")
  add_library(${name} STATIC ${sources})
  set_target_properties(${name} PROPERTIES LINKER_LANGUAGE CXX)
  target_precompile_headers(${name} REUSE_FROM house_ground)
  if(folder MATCHES "^engine/")
    target_include_directories(${name} PRIVATE "${HOUSE_ENGINE_ROOT}")
  else()
    target_include_directories(${name} PRIVATE "${CMAKE_SOURCE_DIR}/src")
  endif()
  target_link_libraries(${name} PUBLIC ${ARG_NEEDS} PRIVATE ${ARG_PACKAGES})
  if(EXISTS "${CMAKE_CURRENT_SOURCE_DIR}/Main.cpp")
    add_executable(${name}_program Main.cpp)
    target_include_directories(${name}_program PRIVATE "${CMAKE_SOURCE_DIR}/src")
    target_link_libraries(${name}_program PRIVATE ${name})
    set_target_properties(${name}_program PROPERTIES OUTPUT_NAME "${name}"
                          RUNTIME_OUTPUT_DIRECTORY "${CMAKE_BINARY_DIR}/bin")
  endif()
  set_property(GLOBAL APPEND PROPERTY HOUSE_LIBRARIES ${name})
  set_property(GLOBAL PROPERTY HOUSE_FOLDER_${name} "${folder}")
  set_property(GLOBAL PROPERTY HOUSE_TEST_NEEDS_${name} "${ARG_TEST_NEEDS}")
endfunction()
