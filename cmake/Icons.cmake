# data/icons/coin.svg becomes icons/coin.png in the build folder whenever it has changed, at the size of the largest
# icon on screen; smaller ones are made of it by the graphics card. Those in folders named "large" fill half a screen,
# those in folders named "broad" three quarters of its width, those in folders named "wide" all of it.
find_program(RsvgConvert rsvg-convert REQUIRED)
file(GLOB_RECURSE drawings CONFIGURE_DEPENDS RELATIVE ${CMAKE_SOURCE_DIR}/data data/icons/*.svg)
set(pictures)
foreach(drawing ${drawings})
    string(REGEX REPLACE "svg$" "png" picture ${drawing})
    get_filename_component(folder ${picture} DIRECTORY)
    file(MAKE_DIRECTORY ${CMAKE_BINARY_DIR}/${folder})
    set(size 256)
    if(folder MATCHES "/large$")
        set(size 512)
    elseif(folder MATCHES "/broad$")
        set(size 768)
    elseif(folder MATCHES "/wide$")
        set(size 1024)
    endif()
    add_custom_command(OUTPUT ${picture} DEPENDS data/${drawing} VERBATIM COMMAND ${RsvgConvert}
        --width ${size} --height ${size} --keep-aspect-ratio --output ${picture} ${CMAKE_SOURCE_DIR}/data/${drawing})
    list(APPEND pictures ${picture})
endforeach()
add_custom_target(icons DEPENDS ${pictures})
