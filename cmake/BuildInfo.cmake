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
# It rises from version to version.
ask_git(number log -1 --format=%cd --date=format:%y%j%H)
ask_git(branch branch --show-current)
# The game may lie in a folder whose history is that of something else.
ask_git(own ls-files src)
if(NOT own)
    set(commit "")
    set(date "")
    set(number "")
    set(branch "")
endif()
if(NOT number)
    # An archive keeps the times of its files.
    execute_process(COMMAND sh -c "find src content -type f -printf '%T@\\n' | sort -n | tail -n 1"
        OUTPUT_VARIABLE newest OUTPUT_STRIP_TRAILING_WHITESPACE)
    execute_process(COMMAND date -u -d "@${newest}" +%y%j%H OUTPUT_VARIABLE number OUTPUT_STRIP_TRAILING_WHITESPACE)
endif()

# The sources themselves tell one version from another: not everybody has git, or the game's history.
execute_process(COMMAND sh -c "find src content -type f ! -name '.*' -exec sha1sum {} + | LC_ALL=C sort | sha1sum"
    OUTPUT_VARIABLE digest)
string(SUBSTRING "${digest}" 0 10 version)

file(CONFIGURE OUTPUT ${RESULT} CONTENT [[{
  "BuildId": "${number}", "BuildCommit": "${commit}", "BuildDate": "${date}", "BuildGitBranch": "${branch}",
  "BuildMajorVersion": "1", "BuildVersion": "1.${version}"
}
]])
