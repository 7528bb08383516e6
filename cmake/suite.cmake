# One folder, one target: suite_library(name …) builds the sources of the folder, and its tests/ become one program.
# Sources are found by pattern, so a new file needs no entry.

set(CMAKE_CXX_STANDARD 20)
set(CMAKE_CXX_STANDARD_REQUIRED ON)
set(CMAKE_CXX_EXTENSIONS OFF)
set(CMAKE_POSITION_INDEPENDENT_CODE ON)
set(CMAKE_LIBRARY_OUTPUT_DIRECTORY ${CMAKE_BINARY_DIR}/lib)
set(CMAKE_RUNTIME_OUTPUT_DIRECTORY ${CMAKE_BINARY_DIR}/bin)

# GCC 12 takes the unused members of a std::variant for uninitialized ones.
add_compile_options(-Wall -Wextra -Werror=return-type -Werror=switch -Wno-missing-field-initializers -Wno-maybe-uninitialized)
add_compile_definitions(QT_NO_KEYWORDS QT_NO_FOREACH)

# The test build looks for wrong memory accesses and undefined behaviour while it runs.
set(CMAKE_CXX_FLAGS_TEST "-O1 -g1 -fno-omit-frame-pointer -fsanitize=address,undefined -fno-sanitize-recover=undefined")
set(CMAKE_SHARED_LINKER_FLAGS_TEST "-fsanitize=address,undefined")
set(CMAKE_EXE_LINKER_FLAGS_TEST "-fsanitize=address,undefined")
set(CMAKE_MODULE_LINKER_FLAGS_TEST "-fsanitize=address,undefined")

# The cache knows a source again in another folder of the same tree. Precompiled headers would hide that from it, and save
# less than it does.
find_program(CCACHE ccache)
if(CCACHE)
    set(CMAKE_CXX_COMPILER_LAUNCHER ${CMAKE_COMMAND} -E env CCACHE_BASEDIR=${PROJECT_SOURCE_DIR} CCACHE_NOHASHDIR=1 ${CCACHE})
endif()
function(suite_common_header target header)
    if(CCACHE)
        target_compile_options(${target} PRIVATE -include ${PROJECT_SOURCE_DIR}/cmake/${header})
    else()
        target_precompile_headers(${target} PRIVATE ${PROJECT_SOURCE_DIR}/cmake/${header})
    endif()
endfunction()
find_program(MOLD mold)
if(MOLD)
    add_link_options(-fuse-ld=mold)
endif()

find_package(Qt6 6.4 REQUIRED COMPONENTS Core)
if(SUITE_TESTS)
    enable_testing()
    find_package(GTest REQUIRED)
endif()

# suite_library(name [LIBRARIES …] [TEST_LIBRARIES …])
function(suite_library name)
    cmake_parse_arguments(arg "" "" "LIBRARIES;TEST_LIBRARIES" ${ARGN})
    file(GLOB sources CONFIGURE_DEPENDS *.cpp *.h)
    add_library(${name} SHARED ${sources})
    target_include_directories(${name} PUBLIC ${CMAKE_CURRENT_SOURCE_DIR})
    target_link_libraries(${name} PUBLIC Qt6::Core ${arg_LIBRARIES})
    suite_common_header(${name} precompiled.h)
    file(GLOB tests CONFIGURE_DEPENDS tests/*.cpp)
    if(SUITE_TESTS AND tests)
        suite_test(${name}_tests SOURCES ${tests} LIBRARIES ${name} ${arg_TEST_LIBRARIES})
    endif()
endfunction()

# suite_plugin(name [LIBRARIES …] [TEST_LIBRARIES …]): a library that programs open by its name. Its declarations travel
# inside it, under ":/name/".
function(suite_plugin name)
    cmake_parse_arguments(arg "" "" "LIBRARIES;TEST_LIBRARIES" ${ARGN})
    suite_library(${name} LIBRARIES platform_modules ${arg_LIBRARIES} TEST_LIBRARIES schema_testing ${arg_TEST_LIBRARIES})
    set_target_properties(${name} PROPERTIES PREFIX "" LIBRARY_OUTPUT_DIRECTORY ${CMAKE_BINARY_DIR}/plugins)
    # A static of a template would otherwise keep the plug-in loaded for good.
    target_compile_options(${name} PRIVATE -fno-gnu-unique)
    file(GLOB declarations CONFIGURE_DEPENDS *.toml)
    if(declarations)
        qt_add_resources(${name} ${name} PREFIX /${name} BASE ${CMAKE_CURRENT_SOURCE_DIR} FILES ${declarations})
    endif()
    if(TARGET ${name}_tests)
        add_dependencies(${name}_tests realtydict) # declarations name its entries
    endif()
endfunction()

# suite_program(name [LIBRARIES …] [TEST_LIBRARIES …]): main.cpp and what it needs of its own, which the tests use too.
function(suite_program name)
    cmake_parse_arguments(arg "" "" "LIBRARIES;TEST_LIBRARIES" ${ARGN})
    file(GLOB sources CONFIGURE_DEPENDS *.cpp *.h)
    list(REMOVE_ITEM sources ${CMAKE_CURRENT_SOURCE_DIR}/main.cpp)
    add_library(${name}_own OBJECT ${sources})
    target_include_directories(${name}_own PUBLIC ${CMAKE_CURRENT_SOURCE_DIR})
    target_link_libraries(${name}_own PUBLIC ${arg_LIBRARIES})
    add_executable(${name} main.cpp)
    target_link_libraries(${name} PRIVATE ${name}_own)
    target_compile_definitions(${name} PRIVATE SUITE_VERSAO="${PROJECT_VERSION}")
    file(GLOB tests CONFIGURE_DEPENDS tests/*.cpp)
    if(SUITE_TESTS AND tests)
        suite_test(${name}_tests SOURCES ${tests} LIBRARIES ${name}_own ${arg_TEST_LIBRARIES})
        add_dependencies(${name}_tests ${name})
    endif()
endfunction()

# suite_test(name SOURCES … LIBRARIES …): one GoogleTest program. It runs in slices, so that a long one uses all cores.
function(suite_test name)
    cmake_parse_arguments(arg "" "SLICES" "SOURCES;LIBRARIES" ${ARGN})
    add_executable(${name} ${arg_SOURCES} ${PROJECT_SOURCE_DIR}/cmake/sanitizer.cpp)
    target_link_libraries(${name} PRIVATE ${arg_LIBRARIES} GTest::gtest GTest::gmock GTest::gtest_main)
    suite_common_header(${name} precompiled_tests.h)
    if(NOT arg_SLICES)
        set(arg_SLICES 1)
    endif()
    math(EXPR last "${arg_SLICES} - 1")
    foreach(slice RANGE ${last})
        set(test ${name})
        if(slice GREATER 0)
            math(EXPR number "${slice} + 1")
            set(test ${name}_${number})
        endif()
        add_test(NAME ${test} COMMAND ${name} --gtest_brief=1)
        set_tests_properties(${test} PROPERTIES TIMEOUT 600 ENVIRONMENT
            "QT_QPA_PLATFORM=offscreen;GTEST_TOTAL_SHARDS=${arg_SLICES};GTEST_SHARD_INDEX=${slice}")
    endforeach()
endfunction()
