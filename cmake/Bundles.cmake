add_executable(PackBundle tools/PackBundle.cpp)
target_link_libraries(PackBundle PRIVATE data)

# Packs a folder into the resource bundle of that name, beside the programs.
function(quorvel_bundle name folder)
    string(TOLOWER ${name} lower)
    set(bundle ${CMAKE_BINARY_DIR}/ResourceBundles/${lower}.vantle3d)
    file(GLOB_RECURSE files CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/${folder}/*)
    add_custom_command(OUTPUT ${bundle} COMMAND PackBundle ${name} ${CMAKE_SOURCE_DIR}/${folder} ${bundle}
        DEPENDS ${files} VERBATIM)
    add_custom_target(Bundle${name} ALL DEPENDS ${bundle})
endfunction()
