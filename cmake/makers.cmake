# The two programs that turn texts under content/ into what the game loads. Each skips what has not changed.

# A maker takes from the engine only the objects that it calls.
add_library(engine_archive STATIC EXCLUDE_FROM_ALL)
target_link_libraries(engine_archive PRIVATE ${engine_folders})

# tools/NAME/ becomes the program make_NAME, and the target NAME runs it when one of the inputs has changed.
function(add_maker name)
  if(NOT EXISTS "${CMAKE_SOURCE_DIR}/tools/${name}/main.cpp")
    return()
  endif()
  add_folders(tools/${name} folders)
  set(${name}_folders ${folders} PARENT_SCOPE)
  add_program(make_${name} SOURCES tools/${name}/main.cpp FOLDERS ${folders} engine_archive sound_libraries)

  list(TRANSFORM ARGN REPLACE "(.+)" "content/\\1/*")
  file(GLOB_RECURSE inputs CONFIGURE_DEPENDS ${ARGN})
  file(CONFIGURE OUTPUT ${name}.inputs CONTENT "${inputs}")  # so that a removed file counts as a change
  add_custom_command(OUTPUT ${name}.stamp
    COMMAND make_${name} "${CMAKE_SOURCE_DIR}/content" "${EMBERVEIL_MADE}"
    COMMAND ${CMAKE_COMMAND} -E touch ${name}.stamp
    DEPENDS make_${name} ${inputs} "${CMAKE_BINARY_DIR}/${name}.inputs"
    COMMENT "Making ${name}")
  if(EMBERVEIL_MAKE_CONTENT)
    add_custom_target(${name} ALL DEPENDS ${name}.stamp)
  else()
    add_custom_target(${name} DEPENDS ${name}.stamp)
  endif()
endfunction()

add_maker(pages sprites figures)
target_compile_options(tools_pages PRIVATE -O2)  # pixel loops: unoptimised, the pages would take many minutes
set_target_properties(tools_pages PROPERTIES DISABLE_PRECOMPILE_HEADERS ON)
add_maker(sounds sounds)
target_compile_options(tools_sounds PRIVATE -O2)  # and so would the music
set_target_properties(tools_sounds PROPERTIES DISABLE_PRECOMPILE_HEADERS ON)
