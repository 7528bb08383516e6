# "cmake --install" and "cpack" put the suite where Debian expects private files, laid out as in the build; its programs are linked
# from the folder of commands.
set(folder lib/mirvane)
get_property(libraries GLOBAL PROPERTY suite_libraries)
get_property(plugins GLOBAL PROPERTY suite_plugins)
get_property(programs GLOBAL PROPERTY suite_programs)
list(REMOVE_ITEM libraries ${plugins})
install(TARGETS ${libraries} LIBRARY DESTINATION ${folder}/lib)
install(TARGETS ${plugins} LIBRARY DESTINATION ${folder}/plugins)
install(TARGETS ${programs} RUNTIME DESTINATION ${folder}/bin)
set(realtymenu_name "Imobiliária")
set(ledgermenu_name "Escritório Contábil")
foreach(program ${programs})
    set(links ${CMAKE_BINARY_DIR}/links)
    file(MAKE_DIRECTORY ${links})
    file(CREATE_LINK ../${folder}/bin/${program} ${links}/${program} SYMBOLIC)
    file(CONFIGURE OUTPUT ${links}/${program}.desktop CONTENT
        "[Desktop Entry]\nType=Application\nName=${${program}_name}\nExec=${program}\nCategories=Office;Finance;\n")
    install(FILES ${links}/${program} DESTINATION bin)
    install(FILES ${links}/${program}.desktop DESTINATION share/applications)
endforeach()

set(CPACK_GENERATOR DEB)
set(CPACK_PACKAGE_NAME mirvane)
set(CPACK_PACKAGE_CONTACT "Mirvane")
set(CPACK_PACKAGE_DESCRIPTION_SUMMARY "Suite for real estate and accounting offices")
set(CPACK_PACKAGING_INSTALL_PREFIX /usr)
set(CPACK_STRIP_FILES ON)
set(CPACK_DEBIAN_FILE_NAME DEB-DEFAULT)
set(CPACK_DEBIAN_PACKAGE_SECTION misc)
set(CPACK_DEBIAN_PACKAGE_SHLIBDEPS ON)
set(CPACK_DEBIAN_PACKAGE_SHLIBDEPS_PRIVATE_DIRS ${CMAKE_BINARY_DIR}/lib ${CMAKE_BINARY_DIR}/plugins)
# What is opened while they run: the database engine, Qt's way to the screen, its texts and the fonts.
set(CPACK_DEBIAN_PACKAGE_DEPENDS
    "firebird3.0-server-core, firebird3.0-utils, libib-util, qt6-qpa-plugins, qt6-translations-l10n, fonts-dejavu-core, ca-certificates")
set(CPACK_DEBIAN_PACKAGE_RECOMMENDS libqt6sql6-odbc) # imports from other database engines
include(CPack)
