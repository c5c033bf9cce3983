# Compiles a target's sources in batches, none of which reaches beyond a folder: names in anonymous namespaces need
# to be unique only within theirs.
function(quorvel_batches target)
    set(batch_size 8)
    foreach(source IN LISTS ARGN)
        file(RELATIVE_PATH folder ${CMAKE_SOURCE_DIR} ${source}/..)
        string(MAKE_C_IDENTIFIER ${folder} folder)
        math(EXPR batch "0${${folder}} / ${batch_size}")
        math(EXPR ${folder} "0${${folder}} + 1")
        set_source_files_properties(${source} PROPERTIES UNITY_GROUP ${folder}_${batch})
    endforeach()
    set_target_properties(${target} PROPERTIES UNITY_BUILD_MODE GROUP)
endfunction()

# Adds the static libraries of the layers given from the lowest to the highest, each linked to those below it.
function(quorvel_layers)
    set(below "")
    foreach(layer IN LISTS ARGN)
        file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/src/${layer}/*.cpp)
        if(sources)
            add_library(${layer} STATIC ${sources})
            quorvel_batches(${layer} ${sources})
            target_include_directories(${layer} PUBLIC ${CMAKE_SOURCE_DIR}/src)
            target_link_libraries(${layer} PUBLIC ${below})
            list(PREPEND below ${layer})
        endif()
    endforeach()
    set(QUORVEL_LAYERS ${below} PARENT_SCOPE)

    list(JOIN ARGN " " names)
    add_custom_target(layering ALL
        COMMAND ${CMAKE_COMMAND} -DSOURCE=${CMAKE_SOURCE_DIR}/src "-DLAYERS=${names}" -P ${CMAKE_SOURCE_DIR}/cmake/CheckLayering.cmake
        VERBATIM)
endfunction()

# Adds one program for each source directly inside the folder, named after its file. With EXCLUDE_FROM_ALL they
# are built only on demand.
function(quorvel_programs folder)
    file(GLOB sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/${folder}/*.cpp)
    foreach(source IN LISTS sources)
        get_filename_component(name ${source} NAME_WE)
        add_executable(${name} ${ARGN} ${source})
        target_link_libraries(${name} PRIVATE ${QUORVEL_LAYERS})
    endforeach()
endfunction()

# Adds one test program for each layer that has tests: tests/engine/** becomes engine_tests.
function(quorvel_tests folder)
    find_package(GTest REQUIRED)
    file(GLOB layers RELATIVE ${CMAKE_SOURCE_DIR}/${folder} CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/${folder}/*)
    list(REMOVE_ITEM layers benchmarks)
    foreach(layer IN LISTS layers)
        file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/${folder}/${layer}/*.cpp)
        if(sources)
            add_executable(${layer}_tests ${sources})
            # Each test source may abbreviate names as it likes.
            set_target_properties(${layer}_tests PROPERTIES UNITY_BUILD OFF)
            target_include_directories(${layer}_tests PRIVATE ${CMAKE_SOURCE_DIR})
            target_link_libraries(${layer}_tests PRIVATE ${layer} GTest::gtest_main)
            add_test(NAME ${layer} COMMAND ${layer}_tests WORKING_DIRECTORY ${CMAKE_SOURCE_DIR})
        endif()
    endforeach()
endfunction()
