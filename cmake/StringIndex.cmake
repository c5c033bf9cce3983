# The names of the interface's texts, made from the patterns of their keys.
add_executable(MakeStringIndex tools/MakeStringIndex.cpp)
target_include_directories(MakeStringIndex PRIVATE src)
set(patterns ${CMAKE_SOURCE_DIR}/src/localisation/StringIndex.txt)
set(keys ${CMAKE_BINARY_DIR}/generated/localisation/StringIndexKeys.inc)
file(MAKE_DIRECTORY ${CMAKE_BINARY_DIR}/generated/localisation)
add_custom_command(OUTPUT ${keys} COMMAND MakeStringIndex ${patterns} ${keys} DEPENDS ${patterns} VERBATIM)
target_sources(localisation PRIVATE ${keys})
target_include_directories(localisation PUBLIC ${CMAKE_BINARY_DIR}/generated)
