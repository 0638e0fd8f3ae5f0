# What ./test builds: the units with sanitizers, and the programs that whole matches and pictures are tested with.
add_custom_target(unit_tests)
add_custom_target(programs)

# Each folder of src/ is one library: all its sources, and a test program of all its *_test.cpp.
#   vorlan_library(sim_frame USES sim_kernel)
# Headers that nearly every source of a part includes are compiled once: one library lists them as PRECOMPILED, others
# take them over with PRECOMPILED_BY. For tests they are compiled once more, together with GoogleTest's.
# All tests of a library run in one process, so that what they share is prepared once. Where they take long, they are dealt
# out to as many as TEST_PROCESSES says; the more there are, the earlier they begin.
# COMPONENTS stands in a library with classes that scene files name: every program that uses it gets all of it, although
# no code may mention them.
function(vorlan_library name)
  cmake_parse_arguments(ARG "COMPONENTS" "PRECOMPILED_BY;TEST_PROCESSES" "USES;PRECOMPILED" ${ARGN})
  file(GLOB sources CONFIGURE_DEPENDS *.cpp)
  set(tests ${sources})
  list(FILTER sources EXCLUDE REGEX "_test\\.cpp$")
  list(FILTER tests INCLUDE REGEX "_test\\.cpp$")

  if(sources)
    add_library(${name} STATIC ${sources})
    set(scope PUBLIC)
  else()
    add_library(${name} INTERFACE)
    set(scope INTERFACE)
  endif()
  target_include_directories(${name} ${scope} ${PROJECT_SOURCE_DIR}/src)
  target_link_libraries(${name} ${scope} ${ARG_USES})
  if(ARG_PRECOMPILED)
    target_precompile_headers(${name} PRIVATE ${ARG_PRECOMPILED})
  elseif(ARG_PRECOMPILED_BY)
    target_precompile_headers(${name} REUSE_FROM ${ARG_PRECOMPILED_BY})
  endif()
  if(ARG_COMPONENTS)
    target_link_options(${name} INTERFACE
      "SHELL:-Wl,--whole-archive \"$<TARGET_FILE:${name}>\" -Wl,--no-whole-archive")
  endif()

  if(tests AND NOT CMAKE_CROSSCOMPILING)
    add_executable(${name}_test ${tests})
    # Players have no GoogleTest, and build no tests either.
    target_link_libraries(${name}_test PRIVATE
      ${name} $<TARGET_NAME_IF_EXISTS:GTest::gmock> $<TARGET_NAME_IF_EXISTS:GTest::gtest_main>)
    if(ARG_PRECOMPILED)  # as a target of their own, so that no other tests wait for these
      file(GENERATE OUTPUT ${CMAKE_CURRENT_BINARY_DIR}/test_headers.cpp CONTENT "")
      add_library(${name}_test_headers OBJECT EXCLUDE_FROM_ALL ${CMAKE_CURRENT_BINARY_DIR}/test_headers.cpp)
      target_link_libraries(${name}_test_headers PRIVATE ${name} $<TARGET_NAME_IF_EXISTS:GTest::gmock>)
      target_precompile_headers(${name}_test_headers PRIVATE ${ARG_PRECOMPILED} <gmock/gmock.h>)
      set(ARG_PRECOMPILED_BY ${name})
    endif()
    if(ARG_PRECOMPILED_BY)
      target_precompile_headers(${name}_test REUSE_FROM ${ARG_PRECOMPILED_BY}_test_headers)
    endif()
    add_dependencies(unit_tests ${name}_test)
    if(NOT ARG_TEST_PROCESSES)
      set(ARG_TEST_PROCESSES 1)
    endif()
    foreach(process RANGE 1 ${ARG_TEST_PROCESSES})
      math(EXPR index "${process} - 1")
      add_test(NAME ${name}_${process} COMMAND ${name}_test)
      # Tests that draw at random draw the same here every time. Run a program by itself for other seeds.
      # Freed memory isn't used again before so many megabytes more are freed: always fresh memory would take a fifth longer.
      set_tests_properties(${name}_${process} PROPERTIES LABELS unit TIMEOUT 600 COST ${ARG_TEST_PROCESSES}
        FAIL_REGULAR_EXPRESSION "\nfault:" ENVIRONMENT
        "GTEST_RANDOM_SEED=1;GTEST_TOTAL_SHARDS=${ARG_TEST_PROCESSES};GTEST_SHARD_INDEX=${index};ASAN_OPTIONS=quarantine_size_mb=64")
    endforeach()
  endif()
endfunction()
