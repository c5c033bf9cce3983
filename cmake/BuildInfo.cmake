# Writes down which sources the programs are built from, in a file beside them, so that no source has to be
# compiled again for it. Builds meet online only when their versions are equal.
if(NOT CMAKE_SCRIPT_MODE_FILE)
    add_custom_target(BuildInfo ALL
        COMMAND ${CMAKE_COMMAND} -DRESULT=${CMAKE_BINARY_DIR}/BuildInfo.json -P ${CMAKE_CURRENT_LIST_FILE}
        WORKING_DIRECTORY ${CMAKE_SOURCE_DIR} COMMENT "" VERBATIM)
    return()
endif()

function(ask_git answer)
    # Whoever builds as root may do so in somebody else's folder.
    execute_process(COMMAND git -c safe.directory=* ${ARGN} OUTPUT_VARIABLE text
        OUTPUT_STRIP_TRAILING_WHITESPACE ERROR_QUIET)
    string(REPLACE "\"" "" text "${text}")
    set(${answer} "${text}" PARENT_SCOPE)
endfunction()

ask_git(commit rev-parse --short=10 HEAD)
ask_git(date log -1 --format=%cs)
# It rises from version to version, and a clone without the history has the same.
ask_git(number log -1 --format=%cd --date=format:%y%j%H)
ask_git(branch branch --show-current)
set(version "${number}+${commit}")

# Without git or its history, the sources themselves tell one version from another.
if(commit STREQUAL "")
    file(GLOB_RECURSE files RELATIVE ${CMAKE_SOURCE_DIR} src/* content/*)
    foreach(file IN LISTS files)
        file(SHA1 ${file} digest)
        string(APPEND digests "${file} ${digest}\n")
    endforeach()
    string(SHA1 digest "${digests}")
    string(SUBSTRING ${digest} 0 10 digest)
    set(version "0+${digest}")
endif()

file(CONFIGURE OUTPUT ${RESULT} CONTENT [[{
  "BuildId": "${number}", "BuildCommit": "${commit}", "BuildDate": "${date}", "BuildGitBranch": "${branch}",
  "BuildMajorVersion": "1", "BuildVersion": "1.${version}"
}
]])
