# schema_sources(TARGET): makes the records and enumerations of schema/ part of the library.
#
# All files are made in one go, but a file whose text stays the same is left alone: a change of one schema file builds
# anew only what includes its header.

function(schema_sources target)
  find_program(PROTOC protoc REQUIRED)
  set(schema "${CMAKE_SOURCE_DIR}/schema")
  set(output "${CMAKE_BINARY_DIR}/generated")
  set(descriptors "${output}/schema/records.pb")
  file(GLOB_RECURSE records CONFIGURE_DEPENDS RELATIVE "${schema}" "${schema}/*.proto")
  list(REMOVE_ITEM records options.proto)
  file(GLOB enumerations CONFIGURE_DEPENDS "${schema}/enums/*.tsv")

  set(files ${records})
  list(TRANSFORM files PREPEND "${schema}/")

  set(sources "${output}/schema/index.cpp" "${output}/schema/enums.cpp")
  set(headers "")
  foreach(file IN LISTS records)
    string(REGEX REPLACE "\\.proto$" "" name "${file}")
    list(APPEND sources "${output}/schema/${name}.cpp")
    list(APPEND headers "${output}/schema/${name}.h")
  endforeach()
  foreach(file IN LISTS enumerations)
    get_filename_component(name "${file}" NAME_WE)
    list(APPEND headers "${output}/schema/enums/${name}.h")
  endforeach()

  add_custom_command(
    OUTPUT ${sources} ${headers}
    BYPRODUCTS "${descriptors}"
    COMMAND "${CMAKE_COMMAND}" -E make_directory "${output}/schema"
    COMMAND "${PROTOC}" -I "${schema}" --include_imports --include_source_info "--descriptor_set_out=${descriptors}"
            ${records}
    COMMAND schema_tool "${descriptors}" "${schema}/enums" "${output}"
    DEPENDS schema_tool ${files} ${enumerations} "${schema}/options.proto"
    WORKING_DIRECTORY "${schema}"
    COMMENT "Making the records of schema/"
    VERBATIM)
  # Thousands of tables, constructors and destructors: the sanitizers would find nothing there but triple the time.
  set_property(SOURCE ${sources} PROPERTY COMPILE_OPTIONS -Wno-invalid-offsetof -fno-sanitize=all)
  set_property(SOURCE ${sources} PROPERTY SKIP_PRECOMPILE_HEADERS ON)
  add_custom_target(schema_files DEPENDS ${headers})
  add_dependencies(${target} schema_files)
  target_sources(${target} PRIVATE ${sources})
  target_include_directories(${target} PUBLIC "${output}")
endfunction()
