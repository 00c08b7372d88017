# Everything comes from the system. `libraries` is what every folder compiles and links against.
find_package(SDL2 REQUIRED)
find_package(SDL2_image REQUIRED)
find_package(SDL2_ttf REQUIRED)
find_package(SDL2_mixer REQUIRED)
find_package(Fontconfig REQUIRED)
find_package(SQLite3 REQUIRED)
find_package(CURL REQUIRED)
find_package(glm REQUIRED)
find_package(fmt REQUIRED)
find_package(pugixml REQUIRED)
find_package(nlohmann_json REQUIRED)

# These have no CMake file, or a broken one.
find_path(RECAST_HEADERS recastnavigation/Recast.h REQUIRED)
find_path(STB_HEADERS stb/stb_rect_pack.h REQUIRED)
foreach(name Recast Detour DetourCrowd zstd fluidsynth vorbisenc vorbis ogg)
  find_library(${name}_LIBRARY ${name} REQUIRED)
endforeach()

add_library(libraries INTERFACE)
target_include_directories(libraries INTERFACE "${CMAKE_SOURCE_DIR}")
target_link_libraries(libraries INTERFACE
  SDL2::SDL2 SDL2_image::SDL2_image SDL2_ttf::SDL2_ttf SDL2_mixer::SDL2_mixer Fontconfig::Fontconfig SQLite::SQLite3
  CURL::libcurl glm::glm fmt::fmt pugixml::pugixml ${Recast_LIBRARY} ${Detour_LIBRARY} ${DetourCrowd_LIBRARY}
  ${zstd_LIBRARY})
target_link_options(libraries INTERFACE LINKER:--as-needed)

add_library(sound_libraries INTERFACE)
target_link_libraries(sound_libraries INTERFACE
  ${fluidsynth_LIBRARY} ${vorbisenc_LIBRARY} ${vorbis_LIBRARY} ${ogg_LIBRARY})
