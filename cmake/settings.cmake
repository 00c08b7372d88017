# What the build tells the program. Each value reaches one file only, so that a change recompiles only that file.
set_source_files_properties(engine/base/build.cpp PROPERTIES COMPILE_DEFINITIONS
  "EMBERVEIL_VERSION=\"${PROJECT_VERSION}\";EMBERVEIL_CONTENT=\"${CMAKE_SOURCE_DIR}/content\";EMBERVEIL_MADE=\"${EMBERVEIL_MADE}\"")

option(EMBERVEIL_STEAM "The desktop store's build: tables of its own, no daily missions" OFF)
set(EMBERVEIL_GROUP "" CACHE STRING "Number of the players' chat group; empty hides its button")
set(EMBERVEIL_SECOND_GROUP "" CACHE STRING "Number of the second chat group")
set(EMBERVEIL_STORE_ADDRESS "" CACHE STRING "Where the rating prompt leads; empty hides its button")
set(EMBERVEIL_UPDATE_ADDRESS "" CACHE STRING "The https address from which update files are downloaded")
set(definitions "EMBERVEIL_STEAM=$<BOOL:${EMBERVEIL_STEAM}>")
foreach(name GROUP SECOND_GROUP STORE_ADDRESS UPDATE_ADDRESS)
  list(APPEND definitions "EMBERVEIL_${name}=\"${EMBERVEIL_${name}}\"")
endforeach()
set_source_files_properties(game/core/build_settings.cpp PROPERTIES COMPILE_DEFINITIONS "${definitions}")
