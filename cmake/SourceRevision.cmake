# Writes into File from which revision the game is made, each time it's built: logs and support mails tell it.
execute_process(COMMAND git rev-parse --short=7 HEAD
    OUTPUT_VARIABLE revision OUTPUT_STRIP_TRAILING_WHITESPACE ERROR_QUIET)
execute_process(COMMAND git status --porcelain -- data src OUTPUT_VARIABLE changes ERROR_QUIET)
set(has_changes false)
if(changes)
    set(has_changes true)
endif()
file(CONFIGURE OUTPUT ${File} CONTENT "{ \"m_Revision\": \"${revision}\", \"m_HasLocalChanges\": ${has_changes} }\n" @ONLY)
