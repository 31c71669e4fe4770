# The rooms of `core` are the ground floor: all of the game stands on them, so they include nothing above themselves.
# Its `start` and `states` know the whole house, and are no part of it.
#
#   cmake -P GroundFloor.cmake file...
#
# ends with an error that names every line which breaks this.
set(faults "")
math(EXPR last "${CMAKE_ARGC} - 1")
foreach(i RANGE 3 ${last})
  file(STRINGS "${CMAKE_ARGV${i}}" includes REGEX "^#include \"")
  foreach(line IN LISTS includes)
    string(REGEX REPLACE "^#include \"(.*)\".*" "\\1" header "${line}")
    if(NOT header MATCHES "^(Ground\\.h|(engine|math|records|schema|tables|core)/)" OR header MATCHES "^core/(start|states)/")
      string(APPEND faults "\n  ${CMAKE_ARGV${i}} includes ${header}")
    endif()
  endforeach()
endforeach()
if(faults)
  message(FATAL_ERROR "The ground floor stands on nothing above it:${faults}")
endif()
