# What all bakers share: the cache, the parallel loop and their main function.
file(GLOB bake_sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/tools/bake/*.cpp)
quorvel_batches(bake_batches ${bake_sources})
add_library(bake STATIC ${bake_batches})
target_compile_options(bake PRIVATE -O2)
target_include_directories(bake PUBLIC ${CMAKE_SOURCE_DIR}/tools)
target_link_libraries(bake PUBLIC data)
quorvel_alone(bake bake ${bake_sources})

# Every bundle that is baked. A program with a screen depends on it.
add_custom_target(art ALL)

# Adds the program Bake<name> from the sources in tools/bake/<folder>, and has it bake art/<folder> into the
# resource bundle <name>. All but its Main.cpp is the library bake_<folder>, for tests and other tools. It is
# optimised in every preset. Its packages are known by their pkg-config names, its libraries by their own.
# BUNDLES names the bundles where they are called otherwise; ALSO_READS names further folders of art/.
function(quorvel_baker name folder)
    cmake_parse_arguments(PARSE_ARGV 2 arg "" "" "BUNDLES;PACKAGES;LIBRARIES;ALSO_READS")
    set(code ${CMAKE_SOURCE_DIR}/tools/bake/${folder})
    set(art ${CMAKE_SOURCE_DIR}/art/${folder})
    file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${code}/*.cpp)
    list(REMOVE_ITEM sources ${code}/Main.cpp)
    quorvel_batches(batches ${sources})
    add_library(bake_${folder} STATIC ${batches})
    target_compile_options(bake_${folder} PRIVATE -O2)
    target_link_libraries(bake_${folder} PUBLIC bake ${arg_LIBRARIES})
    if(arg_PACKAGES)
        pkg_check_modules(bake_${folder}_packages REQUIRED QUIET ${arg_PACKAGES})
        target_include_directories(bake_${folder} SYSTEM PRIVATE ${bake_${folder}_packages_INCLUDE_DIRS})
        target_link_libraries(bake_${folder} PRIVATE ${bake_${folder}_packages_LINK_LIBRARIES})
    endif()
    quorvel_alone(bake_${folder} bake_${folder} ${sources})
    add_executable(Bake${name} ${code}/Main.cpp)
    target_link_libraries(Bake${name} PRIVATE bake_${folder})

    if(NOT arg_BUNDLES)
        set(arg_BUNDLES ${name})
    endif()
    list(TRANSFORM arg_ALSO_READS REPLACE ".+" ${CMAKE_SOURCE_DIR}/art/\\0/*)
    # The folders too, since they change when a file is removed.
    file(GLOB_RECURSE files LIST_DIRECTORIES true CONFIGURE_DEPENDS ${art}/* ${arg_ALSO_READS})
    foreach(bundle_name IN LISTS arg_BUNDLES)
        string(TOLOWER ${bundle_name} lower)
        set(bundle ${CMAKE_BINARY_DIR}/ResourceBundles/${lower}.vantle3d)
        add_custom_command(OUTPUT ${bundle} COMMAND Bake${name} ${bundle_name} ${art} ${code} ${bundle}
            DEPENDS Bake${name} ${art} ${files} COMMENT "Baking ${bundle_name}" VERBATIM)
        list(APPEND baked ${bundle})
    endforeach()
    add_custom_target(Bundle${name} DEPENDS ${baked})
    add_dependencies(art Bundle${name})
    set_property(GLOBAL APPEND PROPERTY QUORVEL_BUNDLES ${baked})
endfunction()
