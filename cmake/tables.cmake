# The desktop store's build reads three tables under names of their own. Their rows are the same.
foreach(table Mission Migong BattleWuJinPaTa)
  configure_file(content/tables/${table}.json "${EMBERVEIL_MADE}/tables/${table}-steam.json" COPYONLY)
endforeach()
