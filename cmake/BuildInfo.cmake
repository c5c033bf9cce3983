# Writes down which sources the programs are built from, in a file beside them, so that no source has to be
# compiled again for it. Builds meet online only when their versions are equal.
if(NOT CMAKE_SCRIPT_MODE_FILE)
    add_custom_target(BuildInfo ALL
        COMMAND ${CMAKE_COMMAND} -DRESULT=${CMAKE_BINARY_DIR}/BuildInfo.json -P ${CMAKE_CURRENT_LIST_FILE}
        WORKING_DIRECTORY ${CMAKE_SOURCE_DIR} COMMENT "" VERBATIM)
    return()
endif()

function(ask_git answer)
    execute_process(COMMAND git ${ARGN} OUTPUT_VARIABLE text OUTPUT_STRIP_TRAILING_WHITESPACE ERROR_QUIET)
    string(REPLACE "\"" "" text "${text}")
    set(${answer} "${text}" PARENT_SCOPE)
endfunction()

ask_git(commit rev-parse --short=10 HEAD)
ask_git(date log -1 --format=%cs)
ask_git(number rev-list --count HEAD)
ask_git(branch branch --show-current)
file(CONFIGURE OUTPUT ${RESULT} CONTENT [[{
  "BuildId": "${number}", "BuildCommit": "${commit}", "BuildDate": "${date}", "BuildGitBranch": "${branch}",
  "BuildMajorVersion": "1", "BuildVersion": "1.${number}+${commit}"
}
]])
