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
    set_property(GLOBAL APPEND PROPERTY QUORVEL_BUNDLES ${bundle})
endfunction()

# Lists all bundles that have been added so far, for the installer of the mobile editions.
function(quorvel_installer_manifest)
    add_executable(MakeInstallerManifest ${CMAKE_SOURCE_DIR}/tools/MakeInstallerManifest.cpp)
    target_link_libraries(MakeInstallerManifest PRIVATE data)
    get_property(bundles GLOBAL PROPERTY QUORVEL_BUNDLES)
    set(folder ${CMAKE_BINARY_DIR}/ResourceBundles)
    add_custom_command(OUTPUT ${folder}/installer-manifest.json COMMAND MakeInstallerManifest ${folder}
        DEPENDS ${bundles} VERBATIM)
    add_custom_target(InstallerManifest ALL DEPENDS ${folder}/installer-manifest.json)
    add_dependencies(InstallerManifest art BundleGameDatabase)
endfunction()
