# The desktop store's build reads three tables under names of their own. Their rows are the same.
foreach(table Mission Migong BattleWuJinPaTa)
  set(source "${CMAKE_SOURCE_DIR}/content/tables/${table}.json")
  set(twin "${EMBERVEIL_MADE}/tables/${table}-steam.json")
  add_custom_command(OUTPUT "${twin}" COMMAND ${CMAKE_COMMAND} -E copy "${source}" "${twin}" DEPENDS "${source}"
    VERBATIM)
  list(APPEND twins "${twin}")
endforeach()
add_custom_target(tables DEPENDS ${twins})
add_dependencies(game_data_tables tables)
