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

# Only the mobile editions need the list of all bundles, and it takes reading every one: it is made on demand.
add_executable(MakeInstallerManifest EXCLUDE_FROM_ALL tools/MakeInstallerManifest.cpp)
target_link_libraries(MakeInstallerManifest PRIVATE data)
add_custom_target(InstallerManifest COMMAND MakeInstallerManifest ${CMAKE_BINARY_DIR}/ResourceBundles VERBATIM)
add_dependencies(InstallerManifest art BundleGameDatabase)
