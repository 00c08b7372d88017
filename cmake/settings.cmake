# What the build tells the program. Each value reaches one file only, so that a change recompiles only that file.
set_source_files_properties(engine/base/build.cpp PROPERTIES COMPILE_DEFINITIONS
  "EMBERVEIL_VERSION=\"${PROJECT_VERSION}\";EMBERVEIL_CONTENT=\"${CMAKE_SOURCE_DIR}/content\";EMBERVEIL_MADE=\"${EMBERVEIL_MADE}\"")
