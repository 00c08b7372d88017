# tests/A/B/*_test.cpp become the program tests_A_B (those of all screens one, tests_game_screens),
# tests/bench/NAME_bench.cpp the program bench_NAME, and tests/play/NAME_main.cpp the program play_NAME. Other sources
# in a folder are shared by that folder's programs.
find_package(GTest REQUIRED)
find_package(benchmark REQUIRED)
include(GoogleTest)
enable_testing()
set(hour 3600)  # ends only what hangs: on a crowded machine a test may take ten times as long as alone

# What tests share is optimised, for it plays whole levels. The tests themselves compile far longer than they run.
foreach(name precompiled_support precompiled_tests)
  add_precompiled(${name} HEADERS cmake/precompiled_game.h <gmock/gmock.h> LIBRARIES libraries GTest::gmock)
endforeach()
target_compile_options(precompiled_tests PRIVATE -O0)

function(add_test_objects name)
  add_library(${name} OBJECT ${ARGN})
  target_link_libraries(${name} PUBLIC libraries GTest::gmock)
  use_precompiled(${name} precompiled_support)
endfunction()

file(GLOB support CONFIGURE_DEPENDS tests/support/*.cpp)
list(FILTER support EXCLUDE REGEX "/main\\.cpp$")
add_test_objects(test_support ${support})
add_test_objects(test_main tests/support/main.cpp)

# What a test of the game may use besides: archives, so that a program takes only what it calls. A
# benchmark takes its `main` from there.
file(GLOB_RECURSE shared CONFIGURE_DEPENDS tests/game/*.cpp tests/play/*.cpp tests/bench/*.cpp)
list(FILTER shared EXCLUDE REGEX "_(test|main|bench|fuzz)\\.cpp$")
add_library(test_shared STATIC "${CMAKE_BINARY_DIR}/precompiled_tests.cpp" ${shared})
target_link_libraries(test_shared PUBLIC libraries GTest::gmock benchmark::benchmark)
use_precompiled(test_shared precompiled_support)
set(whole_game ${engine_folders} ${game_folders} test_support test_shared)

find_folders(tests folders *_test.cpp)
list(TRANSFORM folders REPLACE "^tests/game/screens/.*" "tests/game/screens")
list(REMOVE_DUPLICATES folders)
list(SORT folders ORDER DESCENDING)  # tests/tools has the longest tests, tests/engine the shortest
foreach(folder ${folders})
  string(REPLACE "/" "_" name ${folder})
  if(folder MATCHES "^tests/tools/([a-z]+)")
    file(GLOB sources CONFIGURE_DEPENDS ${folder}/*.cpp)
    set(linked ${${CMAKE_MATCH_1}_folders} ${engine_folders} test_support sound_libraries)
  elseif(folder MATCHES "^tests/engine/")
    file(GLOB sources CONFIGURE_DEPENDS ${folder}/*.cpp)
    set(linked ${engine_folders} test_support)
  elseif(folder STREQUAL "tests/game/screens")
    file(GLOB_RECURSE sources ${folder}/*_test.cpp)
    set(linked ${whole_game})
  else()
    file(GLOB sources ${folder}/*_test.cpp)
    set(linked ${whole_game})
  endif()
  add_program(${name} SOURCES ${sources} FOLDERS ${linked} test_main)
  target_compile_options(${name} PRIVATE -O0)
  use_precompiled(${name} precompiled_tests)
  gtest_discover_tests(${name} DISCOVERY_TIMEOUT 60 PROPERTIES TIMEOUT ${hour})
endforeach()

function(add_single_file_programs folder ending)
  file(GLOB sources CONFIGURE_DEPENDS tests/${folder}/*_${ending}.cpp)
  foreach(source ${sources})
    string(REGEX REPLACE ".*/(.*)_${ending}.cpp" "${folder}_\\1" name "${source}")
    add_program(${name} SOURCES ${source} FOLDERS ${whole_game})
  endforeach()
endfunction()
if(NOT EMBERVEIL_SANITIZE)
  add_single_file_programs(bench bench)
endif()
add_single_file_programs(play main)

# What has a COST starts first, so that no long test is left over at the end.
file(GLOB scenarios CONFIGURE_DEPENDS tests/play/scenarios/*.play)
foreach(scenario ${scenarios})
  get_filename_component(name ${scenario} NAME_WE)
  add_test(NAME Scenario.${name} COMMAND play_scenario ${scenario})
  set_tests_properties(Scenario.${name} PROPERTIES TIMEOUT ${hour} COST 20)
endforeach()

# The first two days, neither of which may cost more than five minutes of the processor, however long a busy machine
# takes for them. With EMBERVEIL_LONG all twelve chapters, but not under the sanitizers, where they would take an hour.
function(add_journey name short long)
  add_test(NAME ${name} COMMAND sh -c
    [[test "${EMBERVEIL_LONG+set}" && exec "$0" $2
      ulimit -t 300 && exec "$0" $1]]
    $<TARGET_FILE:play_journey> ${short} ${long})
  set_tests_properties(${name} PROPERTIES TIMEOUT ${hour} COST 100)
endfunction()
if(EMBERVEIL_SANITIZE)
  add_journey(Journey "--until 21" "--until 21")
  add_journey(KilledJourney "--until 21 --kills 12 --life 20000" "--until 21 --kills 30 --life 20000")
else()
  add_journey(Journey "--until 21" "--until 126")
  add_journey(KilledJourney "--until 21 --kills 12 --life 20000" "--kills 1000")
endif()

if(EMBERVEIL_SANITIZE)
  include(cmake/fuzz.cmake)
endif()
