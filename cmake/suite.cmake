# One folder, one target: suite_library(name …) builds the sources of the folder and its subfolders, and each tests/ folder
# among them becomes one program. Files are found by pattern, so a new one needs no entry.

set(CMAKE_CXX_STANDARD 20)
set(CMAKE_CXX_STANDARD_REQUIRED ON)
set(CMAKE_CXX_EXTENSIONS OFF)
set(CMAKE_LIBRARY_OUTPUT_DIRECTORY ${CMAKE_BINARY_DIR}/lib)
set(CMAKE_RUNTIME_OUTPUT_DIRECTORY ${CMAKE_BINARY_DIR}/bin)
set(CMAKE_LINK_DEPENDS_NO_SHARED ON)
# Libraries are found from where a file lies, so that the folder can be moved and installed as it is.
set(CMAKE_BUILD_WITH_INSTALL_RPATH ON)
set(CMAKE_INSTALL_RPATH "$ORIGIN;$ORIGIN/../lib;$ORIGIN/../plugins")

# Texts are plain literals, so what a literal silently turns into, an address or a truth value, is an error.
add_compile_options(-fPIC -Wall -Wextra -Wno-missing-field-initializers -Werror=return-type -Werror=switch -Werror=string-plus-int
    -Werror=string-plus-char -Werror=string-compare -Werror=string-conversion -Wno-deprecated-declarations)
add_compile_definitions(QT_NO_KEYWORDS QT_NO_FOREACH)
add_link_options(-fuse-ld=mold)

# The test build looks for wrong memory accesses and undefined behaviour while it runs.
set(CMAKE_CXX_FLAGS_TEST "-O0 -g1 -fno-omit-frame-pointer -fsanitize=address,undefined -fno-sanitize-recover=undefined")

# The cache knows a source again in another checkout.
find_program(CCACHE ccache)
if(CCACHE)
    set(CMAKE_CXX_COMPILER_LAUNCHER env CCACHE_BASEDIR=${PROJECT_SOURCE_DIR} CCACHE_NOHASHDIR=1 CCACHE_PCH_EXTSUM=1
        CCACHE_SLOPPINESS=pch_defines,time_macros,include_file_mtime,include_file_ctime ${CCACHE})
endif()

find_package(Qt6 6.4 REQUIRED COMPONENTS Core Gui Widgets Network PrintSupport Test)
# Without the folders of the checkout, which no test asks for and which would keep the cache from knowing a test again.
set_target_properties(Qt6::Test PROPERTIES INTERFACE_COMPILE_DEFINITIONS QT_TESTLIB_LIB)

# A precompiled header of other people's headers only. CMake's own kind is never found in the cache from a second checkout;
# this one is, by its preprocessed text, which lies beside it.
function(suite_precompile name)
    set(header ${PROJECT_SOURCE_DIR}/cmake/${name}.h)
    set(pch ${CMAKE_BINARY_DIR}/${name}.pch)
    string(TOUPPER "${CMAKE_BUILD_TYPE}" type)
    separate_arguments(flags UNIX_COMMAND "${CMAKE_CXX_FLAGS} ${CMAKE_CXX_FLAGS_${type}}")
    list(APPEND flags ${ARGN} -std=c++20 -fPIC -DQT_NO_KEYWORDS -DQT_NO_FOREACH
        "-D$<JOIN:$<TARGET_PROPERTY:Qt6::Core,INTERFACE_COMPILE_DEFINITIONS>,$<SEMICOLON>-D>"
        "-isystem$<JOIN:$<TARGET_PROPERTY:Qt6::Core,INTERFACE_INCLUDE_DIRECTORIES>,$<SEMICOLON>-isystem>" -x c++-header)
    add_custom_command(OUTPUT ${pch} BYPRODUCTS ${pch}.sum
        COMMAND ${CMAKE_CXX_COMPILER} "${flags}" -fpch-instantiate-templates -MD -MF ${pch}.d ${header} -o ${pch}
        COMMAND ${CMAKE_CXX_COMPILER} "${flags}" -E -P -dD ${header} -o ${pch}.sum
        DEPENDS ${header} DEPFILE ${pch}.d COMMAND_EXPAND_LISTS VERBATIM)
    add_custom_target(${name} DEPENDS ${pch})
endfunction()
function(suite_use_precompiled target name)
    target_compile_options(${target} PRIVATE "SHELL:-include-pch \"${CMAKE_BINARY_DIR}/${name}.pch\"")
    add_dependencies(${target} ${name})
    get_target_property(sources ${target} SOURCES)
    set_source_files_properties(${sources} PROPERTIES OBJECT_DEPENDS ${CMAKE_BINARY_DIR}/${name}.pch)
endfunction()
suite_precompile(precompiled)

if(SUITE_TESTS)
    enable_testing()
    find_package(GTest REQUIRED)
    suite_precompile(precompiled_tests -DGTEST_HAS_PTHREAD=1)
endif()

# Headers are included and classes are opened by their bare names, so no two may share one.
function(suite_unique_names)
    foreach(file ${ARGN})
        get_filename_component(name ${file} NAME)
        string(TOLOWER ${name} name)
        get_property(other GLOBAL PROPERTY suite_file_${name})
        if(other)
            message(FATAL_ERROR "Two files of one name: ${other} and ${file}")
        endif()
        set_property(GLOBAL PROPERTY suite_file_${name} ${file})
    endforeach()
endfunction()

# Sets sources, headers, data (declarations and whatever lies in resources/) and tests to the files of this folder and of its
# subfolders, but for those that have a CMakeLists.txt of their own.
function(suite_find_files)
    file(GLOB_RECURSE files CONFIGURE_DEPENDS RELATIVE ${CMAKE_CURRENT_SOURCE_DIR} *)
    set(own ${files})
    list(FILTER own INCLUDE REGEX "/CMakeLists.txt$")
    list(TRANSFORM own REPLACE "/CMakeLists.txt$" "")
    foreach(folder ${own} testing)
        list(FILTER files EXCLUDE REGEX "^${folder}/")
    endforeach()
    set(tests ${files})
    list(FILTER tests INCLUDE REGEX "(^|/)tests/.*\\.cpp$")
    list(FILTER files EXCLUDE REGEX "(^|/)tests/")
    set(tests ${tests} PARENT_SCOPE)
    foreach(kind "sources;\\.cpp$" "headers;\\.h$" "data;\\.toml$|(^|/)resources/")
        list(POP_FRONT kind variable)
        set(found ${files})
        list(FILTER found INCLUDE REGEX "${kind}")
        set(${variable} ${found} PARENT_SCOPE)
    endforeach()
endfunction()

# The headers of subfolders are reached through one folder of forwarding headers: a new subfolder changes nobody's compiler
# options, and so rebuilds nothing.
function(suite_publish_headers target)
    set(folder ${CMAKE_BINARY_DIR}/include/${target})
    file(MAKE_DIRECTORY ${folder})
    file(GLOB stale ${folder}/*)
    list(FILTER ARGN INCLUDE REGEX "/")
    foreach(header ${ARGN})
        get_filename_component(name ${header} NAME)
        file(RELATIVE_PATH path ${folder} ${CMAKE_CURRENT_SOURCE_DIR}/${header})
        file(CONFIGURE OUTPUT ${folder}/${name} CONTENT "#include \"${path}\"\n")
        list(REMOVE_ITEM stale ${folder}/${name})
    endforeach()
    if(stale)
        file(REMOVE ${stale})
    endif()
    target_include_directories(${target} PUBLIC ${CMAKE_CURRENT_SOURCE_DIR} ${folder})
endfunction()

# Declarations travel inside their library as ":/name/file.toml", other files as ":/name/" + their path below resources/.
function(suite_embed target)
    set(list "<RCC><qresource prefix=\"/${target}\">\n")
    set(paths)
    foreach(file ${ARGN})
        string(REGEX REPLACE "^(.*/)?resources/" "" alias ${file})
        if(alias STREQUAL file)
            get_filename_component(alias ${file} NAME)
        endif()
        string(APPEND list "<file alias=\"${alias}\">${CMAKE_CURRENT_SOURCE_DIR}/${file}</file>\n")
        list(APPEND paths ${CMAKE_CURRENT_SOURCE_DIR}/${file})
    endforeach()
    set(base ${CMAKE_CURRENT_BINARY_DIR}/${target}_data)
    file(CONFIGURE OUTPUT ${base}.qrc CONTENT "${list}</qresource></RCC>\n")
    add_custom_command(OUTPUT ${base}.cpp COMMAND Qt6::rcc --name ${target} --output ${base}.cpp ${base}.qrc DEPENDS ${base}.qrc ${paths})
    target_sources(${target} PRIVATE ${base}.cpp)
endfunction()

# One program for each tests/ folder: a/b/tests/ of "name" is name_a_b_tests.
function(suite_tests_of name)
    cmake_parse_arguments(arg "" "" "FILES;LIBRARIES;PLUGINS" ${ARGN})
    if(NOT SUITE_TESTS)
        return()
    endif()
    list(TRANSFORM arg_FILES REPLACE "tests/.*" "tests" OUTPUT_VARIABLE folders)
    list(REMOVE_DUPLICATES folders)
    foreach(folder ${folders})
        set(files ${arg_FILES})
        list(FILTER files INCLUDE REGEX "^${folder}/")
        string(REPLACE "/" "_" program ${name}_${folder})
        suite_test(${program} SOURCES ${files} LIBRARIES ${arg_LIBRARIES})
        target_include_directories(${program} PRIVATE ${CMAKE_CURRENT_SOURCE_DIR}/tests) # fixtures that the subfolders share
        # A tests/ folder names the further plug-ins that it opens in plugins.txt.
        set(plugins)
        if(EXISTS ${CMAKE_CURRENT_SOURCE_DIR}/${folder}/plugins.txt)
            set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS ${folder}/plugins.txt)
            file(STRINGS ${folder}/plugins.txt plugins)
        endif()
        if(arg_PLUGINS OR plugins)
            add_dependencies(${program} ${arg_PLUGINS} ${plugins})
        endif()
    endforeach()
endfunction()

# suite_library(name [LIBRARIES …] [TEST_LIBRARIES …] [TEST_PLUGINS …])
function(suite_library name)
    cmake_parse_arguments(arg "" "" "LIBRARIES;TEST_LIBRARIES;TEST_PLUGINS" ${ARGN})
    suite_find_files()
    set(named ${headers} ${data})
    list(FILTER named INCLUDE REGEX "\\.h$|(^|/)T[^/]*\\.toml$")
    list(TRANSFORM named PREPEND ${CMAKE_CURRENT_SOURCE_DIR}/)
    suite_unique_names(${named})
    add_library(${name} SHARED ${sources})
    if(sources)
        suite_use_precompiled(${name} precompiled)
    else()
        file(CONFIGURE OUTPUT ${name}_empty.cpp CONTENT "")
        target_sources(${name} PRIVATE ${CMAKE_CURRENT_BINARY_DIR}/${name}_empty.cpp)
    endif()
    suite_publish_headers(${name} ${headers})
    target_link_libraries(${name} PUBLIC Qt6::Core ${arg_LIBRARIES})
    target_compile_definitions(${name} PRIVATE SUITE_BIBLIOTECA="${name}")
    if(data)
        suite_embed(${name} ${data})
    endif()
    suite_tests_of(${name} FILES ${tests} LIBRARIES ${name} ${arg_TEST_LIBRARIES} PLUGINS ${arg_TEST_PLUGINS})
    set_property(GLOBAL APPEND PROPERTY suite_libraries ${name})
endfunction()

# suite_engine(name …): a library whose tests have the database, a loopback server and windows.
function(suite_engine name)
    cmake_parse_arguments(arg "" "" "LIBRARIES;TEST_LIBRARIES;TEST_PLUGINS" ${ARGN})
    suite_library(${name} LIBRARIES ${arg_LIBRARIES} TEST_PLUGINS ${arg_TEST_PLUGINS}
        TEST_LIBRARIES schema_testing services_testing platform_forms Qt6::Test ${arg_TEST_LIBRARIES})
    # What a library has registered with the platform stays valid when the plug-in goes that brought it along.
    if(NOT CMAKE_CURRENT_SOURCE_DIR MATCHES "^${PROJECT_SOURCE_DIR}/plugins/")
        target_link_options(${name} PRIVATE -Wl,-z,nodelete)
    endif()
endfunction()

# suite_plugin(name …): a library that programs open by its name.
function(suite_plugin name)
    cmake_parse_arguments(arg "" "" "LIBRARIES;TEST_LIBRARIES;TEST_PLUGINS" ${ARGN})
    suite_engine(${name} LIBRARIES platform_modules ${arg_LIBRARIES} TEST_LIBRARIES ${arg_TEST_LIBRARIES}
        TEST_PLUGINS realtydict ${arg_TEST_PLUGINS})
    set_target_properties(${name} PROPERTIES PREFIX "" LIBRARY_OUTPUT_DIRECTORY ${CMAKE_BINARY_DIR}/plugins)
    set_property(GLOBAL APPEND PROPERTY suite_plugins ${name})
endfunction()

# suite_program(name [LIBRARIES …] [TEST_LIBRARIES …] [PLUGINS …]): main.cpp and what it needs of its own, which the tests use too.
# The plug-ins are opened in their order: later ones use what earlier ones bring.
function(suite_program name)
    cmake_parse_arguments(arg "" "" "LIBRARIES;TEST_LIBRARIES;PLUGINS" ${ARGN})
    suite_find_files()
    list(REMOVE_ITEM sources main.cpp)
    add_library(${name}_own OBJECT ${sources})
    suite_publish_headers(${name}_own ${headers})
    target_link_libraries(${name}_own PUBLIC ${arg_LIBRARIES})
    suite_use_precompiled(${name}_own precompiled)
    list(JOIN arg_PLUGINS " " plugins)
    target_compile_definitions(${name}_own PRIVATE "SUITE_PACOTES=\"${plugins}\"")
    add_executable(${name} main.cpp ${PROJECT_SOURCE_DIR}/cmake/sanitizer.cpp)
    target_link_libraries(${name} PRIVATE ${name}_own)
    target_compile_definitions(${name} PRIVATE SUITE_VERSAO="${PROJECT_VERSION}")
    add_dependencies(${name} ${arg_PLUGINS})
    set_property(GLOBAL APPEND PROPERTY suite_programs ${name})
    suite_tests_of(${name} FILES ${tests} LIBRARIES ${name}_own ${arg_TEST_LIBRARIES} PLUGINS ${name})
endfunction()

# suite_test(name SOURCES … LIBRARIES …): one GoogleTest program. A large one runs in slices, so that it uses all cores.
function(suite_test name)
    cmake_parse_arguments(arg "" "" "SOURCES;LIBRARIES" ${ARGN})
    add_executable(${name} ${arg_SOURCES})
    suite_use_precompiled(${name} precompiled_tests)
    target_sources(${name} PRIVATE $<TARGET_OBJECTS:sanitizer_options>)
    target_link_libraries(${name} PRIVATE ${arg_LIBRARIES} GTest::gtest GTest::gmock GTest::gtest_main)
    set(bytes 0)
    foreach(source ${arg_SOURCES})
        file(SIZE ${CMAKE_CURRENT_SOURCE_DIR}/${source} size)
        math(EXPR bytes "${bytes} + ${size}")
    endforeach()
    math(EXPR slices "1 + ${bytes} / 20000")
    file(RELATIVE_PATH folder ${PROJECT_SOURCE_DIR} ${CMAKE_CURRENT_SOURCE_DIR})
    list(GET arg_SOURCES 0 first)
    get_filename_component(folder ${folder}/${first} DIRECTORY)
    foreach(slice RANGE 1 ${slices})
        math(EXPR index "${slice} - 1")
        add_test(NAME ${name}.${slice} COMMAND ${name} --gtest_brief=1)
        set_tests_properties(${name}.${slice} PROPERTIES TIMEOUT 900 LABELS ${folder}/ ENVIRONMENT
            "QT_QPA_PLATFORM=offscreen;GTEST_TOTAL_SHARDS=${slices};GTEST_SHARD_INDEX=${index}")
    endforeach()
endfunction()
if(SUITE_TESTS)
    add_library(sanitizer_options OBJECT ${PROJECT_SOURCE_DIR}/cmake/sanitizer.cpp)
endif()
