include(GoogleTest)

# What ./test builds: the units with sanitizers, and the programs that whole matches and pictures are tested with.
add_custom_target(unit_tests)
add_custom_target(programs)

# Each folder of src/ is one library: all its sources, and a test program of all its *_test.cpp.
#   vorlan_library(sim_frame USES sim_kernel)
# Headers that nearly every source of a part includes are compiled once: one library lists them as PRECOMPILED, others
# take them over with PRECOMPILED_BY.
# SLOW_TESTS begin before all others, so that nobody waits for them alone.
# COMPONENTS stands in a library with classes that scene files name: every program that uses it gets all of it, although
# no code may mention them.
function(vorlan_library name)
  cmake_parse_arguments(ARG "COMPONENTS;SLOW_TESTS" "PRECOMPILED_BY" "USES;PRECOMPILED" ${ARGN})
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
    set(ARG_PRECOMPILED_BY ${name})
  elseif(ARG_PRECOMPILED_BY)
    target_precompile_headers(${name} REUSE_FROM ${ARG_PRECOMPILED_BY})
  endif()
  if(ARG_COMPONENTS)
    target_link_options(${name} INTERFACE
      "SHELL:-Wl,--whole-archive $<TARGET_FILE:${name}> -Wl,--no-whole-archive")
  endif()

  if(tests AND NOT CMAKE_CROSSCOMPILING)
    add_executable(${name}_test ${tests})
    # Players have no GoogleTest, and build no tests either.
    target_link_libraries(${name}_test PRIVATE
      ${name} $<TARGET_NAME_IF_EXISTS:GTest::gmock> $<TARGET_NAME_IF_EXISTS:GTest::gtest_main>)
    if(ARG_PRECOMPILED_BY)
      target_precompile_headers(${name}_test REUSE_FROM ${ARG_PRECOMPILED_BY})
    endif()
    add_dependencies(unit_tests ${name}_test)
    # Tests that draw at random draw the same here every time. Run a program by itself for other seeds.
    gtest_discover_tests(${name}_test DISCOVERY_MODE PRE_TEST NO_PRETTY_VALUES
      PROPERTIES LABELS unit TIMEOUT 600 COST $<BOOL:${ARG_SLOW_TESTS}> ENVIRONMENT GTEST_RANDOM_SEED=1)
  endif()
endfunction()
