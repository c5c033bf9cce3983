# The pilot plays the game by a script. Each script in tests/walks is a test.
file(GLOB_RECURSE pilot_sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/tools/piloting/*.cpp)
quorvel_batches(pilot_batches ${pilot_sources})
add_executable(pilot ${pilot_batches})
quorvel_alone(pilot client ${pilot_sources})
target_include_directories(pilot_alone PRIVATE ${CMAKE_SOURCE_DIR}/tools)
quorvel_precompile(pilot)
target_include_directories(pilot PRIVATE ${CMAKE_SOURCE_DIR}/tools)
target_link_libraries(pilot PRIVATE client)
add_dependencies(pilot BundleGameDatabase art quorvel-server)

# Of all tests, those of the highest cost begin first.
function(quorvel_walks folder)
    cmake_parse_arguments(PARSE_ARGV 1 arg "" COST "")
    file(GLOB walks CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/${folder}/*.walk)
    foreach(walk IN LISTS walks)
        get_filename_component(name ${walk} NAME_WE)
        add_test(NAME walk-${name} COMMAND pilot ${walk})
        set_tests_properties(walk-${name} PROPERTIES
            COST ${arg_COST} ENVIRONMENT_MODIFICATION QUORVEL_DATA=unset:)
    endforeach()
endfunction()
