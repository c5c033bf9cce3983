# Each folder of art/books becomes Novellas/<folder>.epub beside the programs. <Book>.<Language> is a translation: it
# holds only the files that differ from the book's.
add_executable(PackBook tools/PackBook.cpp)
target_link_libraries(PackBook PRIVATE bake_pictures pugixml zip)

set(library ${CMAKE_SOURCE_DIR}/art/pictures/lib)
file(GLOB books CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/art/books/*)
foreach(book IN LISTS books)
    get_filename_component(name ${book} NAME)
    get_filename_component(original ${book} NAME_WE)
    set(folders ${CMAKE_SOURCE_DIR}/art/books/${original} ${book})
    list(REMOVE_DUPLICATES folders)
    list(TRANSFORM folders APPEND /* OUTPUT_VARIABLE patterns)
    set(epub ${CMAKE_BINARY_DIR}/Novellas/${name}.epub)
    file(GLOB_RECURSE files CONFIGURE_DEPENDS ${patterns} ${library}/*)
    add_custom_command(OUTPUT ${epub} COMMAND PackBook ${epub} ${library} ${folders} DEPENDS PackBook ${files} VERBATIM)
    add_custom_target(Book${name} DEPENDS ${epub})
    add_dependencies(art Book${name})
endforeach()
