# enum_header(NAME...): makes schema/enums/NAME.h from schema/enums/NAME.tsv when the build is configured.
function(enum_header)
  foreach(name IN LISTS ARGN)
    set(list "${CMAKE_SOURCE_DIR}/schema/enums/${name}.tsv")
    set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS "${list}")
    file(STRINGS "${list}" lines REGEX "^[^#]" ENCODING UTF-8)
    list(TRANSFORM lines REPLACE "^([^\t]+)\t([^\t]+).*$" "  \\1 = \\2,")
    list(JOIN lines "\n" members)
    file(CONFIGURE OUTPUT "${CMAKE_BINARY_DIR}/generated/schema/enums/${name}.h" @ONLY CONTENT
         "#pragma once\n#include <cstdint>\n\nnamespace brelm {\n\nenum class ${name} : int32_t {\n${members}\n};\n\n}\n")
  endforeach()
endfunction()
