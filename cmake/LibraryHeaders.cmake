# Library headers that most sources include are read once, which halves the time a source takes.
# target_precompile_headers would write the source folder's path into the result, and then two checkouts could
# never share what a compiler cache keeps; /proc/self/cwd is the build folder in every one.

# add_library_headers(NAME HEADER...)
function(add_library_headers name)
    list(TRANSFORM ARGN REPLACE "(.+)" "#include <\\1>\n" OUTPUT_VARIABLE includes)
    list(JOIN includes "" text)
    file(CONFIGURE OUTPUT ${CMAKE_BINARY_DIR}/${name}.h CONTENT "${text}" @ONLY)
    string(TOUPPER "${CMAKE_BUILD_TYPE}" type)
    separate_arguments(flags UNIX_COMMAND "${CMAKE_CXX_FLAGS} ${CMAKE_CXX_FLAGS_${type}}")
    add_custom_command(OUTPUT ${name}.pch DEPENDS ${CMAKE_BINARY_DIR}/${name}.h DEPFILE ${name}.d
        COMMAND ${CMAKE_CXX_COMPILER} ${flags} -std=c++${CMAKE_CXX_STANDARD}
            "$<TARGET_PROPERTY:house,INTERFACE_COMPILE_OPTIONS>" -Xclang -fno-pch-timestamp
            -fpch-instantiate-templates -MD -MF ${name}.d -MT ${name}.pch
            -x c++-header /proc/self/cwd/${name}.h -o ${name}.pch
        COMMAND_EXPAND_LISTS VERBATIM)
    add_custom_target(${name} DEPENDS ${name}.pch)
endfunction()

function(use_library_headers target name)
    add_dependencies(${target} ${name})
    target_compile_options(${target} PRIVATE -include-pch ${name}.pch)
endfunction()
