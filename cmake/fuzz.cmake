# The fuzzer of the stored families, in the sanitized build. It compiles the reader anew, so that the fuzzer sees which
# of its branches an input takes. Its test replays the corpus; with EMBERVEIL_LONG it searches on for ten minutes.
add_executable(fuzz_stored_families tests/fuzz/stored_families_fuzz.cpp
  engine/store/json_strict.cpp engine/store/json_writer.cpp engine/store/shape.cpp)
target_link_libraries(fuzz_stored_families PRIVATE libraries engine_base)
target_compile_options(fuzz_stored_families PRIVATE -fsanitize=fuzzer -O1)
target_link_options(fuzz_stored_families PRIVATE -fsanitize=fuzzer)

file(MAKE_DIRECTORY "${CMAKE_BINARY_DIR}/fuzz_finds")
add_test(NAME Fuzz.StoredFamilies COMMAND sh -c
  [[test "${EMBERVEIL_LONG+set}" && amount=-max_total_time=600 || amount=-runs=0
    exec "$0" $amount "$@"]]
  $<TARGET_FILE:fuzz_stored_families> -timeout=10 -max_len=2048 fuzz_finds "${CMAKE_SOURCE_DIR}/tests/fuzz/corpus")
set_tests_properties(Fuzz.StoredFamilies PROPERTIES TIMEOUT ${hour})
