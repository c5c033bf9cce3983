set(CMAKE_CXX_STANDARD 20)
set(CMAKE_CXX_STANDARD_REQUIRED ON)
set(CMAKE_CXX_EXTENSIONS OFF)

if(NOT CMAKE_BUILD_TYPE)
    set(CMAKE_BUILD_TYPE Play)
endif()
set(CMAKE_CXX_FLAGS_PLAY "-O2")
set(CMAKE_CXX_FLAGS_TEST "-O1 -g1")

# Every peer must come to the same floating-point results, whatever the compiler and the processor.
# A warning stops every build but a player's.
add_compile_options(-Wall -Wextra $<$<NOT:$<CONFIG:Play>>:-Werror> -ffp-contract=off)
# A program names its sources from the tree's root, also if another clone's compilation came out of a shared cache.
add_compile_options(-ffile-prefix-map=${CMAKE_SOURCE_DIR}/=)
if(CMAKE_CXX_COMPILER_ID MATCHES Clang)
    # "class" in a declaration and "struct" in the definition mean the same here.
    add_compile_options(-Wno-mismatched-tags)
else()
    # In a batch of sources g++ takes them for headers, and a coroutine that awaits a lambda for a mistake.
    add_compile_options(-Wno-subobject-linkage)
    # Optimising, g++ 12 sees overlapping and overlong copies in strings where there are none.
    add_compile_options(-Wno-restrict -Wno-stringop-overflow)
endif()

set(QUORVEL_STANDARD_HEADERS <algorithm> <array> <chrono> <cmath> <coroutine> <cstdint> <deque> <filesystem>
    <functional> <map> <memory> <optional> <ranges> <set> <span> <string> <string_view> <unordered_map> <utility>
    <variant> <vector>)

find_program(CCACHE ccache)
# In its lists of headers, ccache can't take out the tree's name where that holds a blank. Others that share the cache
# would then wait for headers that they don't have, and compile at each start.
if(CCACHE AND NOT CMAKE_SOURCE_DIR MATCHES " ")
    # With paths relative to the tree, all clones and worktrees share what has been compiled.
    set(CMAKE_CXX_COMPILER_LAUNCHER env CCACHE_BASEDIR=${CMAKE_SOURCE_DIR} CCACHE_NOHASHDIR=1 CCACHE_DEPEND=1
        CCACHE_SLOPPINESS=pch_defines,time_macros ${CCACHE})
endif()
find_program(MOLD mold)
if(MOLD)
    add_link_options(-fuse-ld=mold)
endif()

# A library names its objects instead of holding a copy of them.
set(CMAKE_CXX_ARCHIVE_CREATE "<CMAKE_AR> qcsT <TARGET> <LINK_FLAGS> <OBJECTS>")
set(CMAKE_CXX_ARCHIVE_FINISH "")

if(QUORVEL_SANITIZERS)
    add_compile_options(-fsanitize=${QUORVEL_SANITIZERS} -fno-omit-frame-pointer -fno-sanitize-recover=all)
    # A program that may lie anywhere would hold a quarter of a gigabyte of the sanitizers' addresses more.
    add_link_options(-fsanitize=${QUORVEL_SANITIZERS} -no-pie)
    # g++ finds uninitialized values in the code that the sanitizers add.
    add_compile_options($<$<CXX_COMPILER_ID:GNU>:-Wno-maybe-uninitialized>)
endif()
