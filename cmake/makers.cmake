# The two programs that turn texts under content/ into what the game loads. Each skips what has not changed.

# A maker takes from the engine only the objects that it calls.
add_library(engine_archive STATIC EXCLUDE_FROM_ALL)
target_link_libraries(engine_archive PRIVATE ${engine_folders})

# tools/NAME/ becomes the program make_NAME, and the target NAME runs it when one of the inputs has changed.
function(add_maker name)
  add_folders(tools/${name} folders)
  set(${name}_folders ${folders} PARENT_SCOPE)
  # Loops over pixels and samples: unoptimised, they would take many minutes.
  target_compile_options(tools_${name} PRIVATE -O2)
  set_target_properties(tools_${name} PROPERTIES DISABLE_PRECOMPILE_HEADERS ON)
  add_program(make_${name} SOURCES tools/${name}/main.cpp FOLDERS ${folders} engine_archive sound_libraries)

  list(TRANSFORM ARGN REPLACE "(.+)" "content/\\1/*")
  file(GLOB_RECURSE inputs CONFIGURE_DEPENDS ${ARGN})
  file(CONFIGURE OUTPUT ${name}.inputs CONTENT "${inputs}")  # so that a removed file counts as a change
  # The stamp lies among the results, so that it goes when they are deleted.
  get_filename_component(build "${CMAKE_BINARY_DIR}" NAME)
  set(stamp "${EMBERVEIL_MADE}/${name}-for-${build}.stamp")
  if(name STREQUAL pages)
    set(speaks USES_TERMINAL)  # at once, not at its end: the first time it paints for minutes
  endif()
  add_custom_command(OUTPUT "${stamp}"
    COMMAND make_${name} "${CMAKE_SOURCE_DIR}/content" "${EMBERVEIL_MADE}"
    COMMAND ${CMAKE_COMMAND} -E touch "${stamp}"
    DEPENDS make_${name} ${inputs} "${CMAKE_BINARY_DIR}/${name}.inputs"
    COMMENT "Making ${name}" VERBATIM ${speaks})
  if(EMBERVEIL_MAKE_CONTENT)
    add_custom_target(${name} ALL DEPENDS "${stamp}")
  else()
    add_custom_target(${name} DEPENDS "${stamp}")
  endif()
endfunction()

add_maker(pages sprites figures)
add_maker(sounds sounds)
