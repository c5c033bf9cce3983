# Each folder of art/books becomes Novellas/<folder>.epub beside the programs.
add_executable(PackBook tools/PackBook.cpp)
target_link_libraries(PackBook PRIVATE bake_pictures pugixml zip)

set(library ${CMAKE_SOURCE_DIR}/art/pictures/lib)
file(GLOB books CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/art/books/*)
foreach(book IN LISTS books)
    get_filename_component(name ${book} NAME)
    set(epub ${CMAKE_BINARY_DIR}/Novellas/${name}.epub)
    file(GLOB_RECURSE files CONFIGURE_DEPENDS ${book}/* ${library}/*)
    add_custom_command(OUTPUT ${epub} COMMAND PackBook ${book} ${library} ${epub} DEPENDS PackBook ${files} VERBATIM)
    add_custom_target(Book${name} DEPENDS ${epub})
    add_dependencies(art Book${name})
endforeach()
