# Every library comes from a Debian package named in packages.txt.
find_package(PkgConfig REQUIRED)
find_package(Threads REQUIRED)
find_package(fmt REQUIRED)
find_package(glm REQUIRED)
find_package(GTest REQUIRED)
find_package(benchmark REQUIRED)

pkg_check_modules(PlatformLibs REQUIRED IMPORTED_TARGET sdl2 epoxy openal sndfile freetype2 fontconfig)
pkg_check_modules(WireLibs REQUIRED IMPORTED_TARGET libcrypto++ liblzf zlib)
pkg_check_modules(SimpleIni REQUIRED IMPORTED_TARGET simpleini)
pkg_check_modules(Sndfile REQUIRED IMPORTED_TARGET sndfile)
pkg_check_modules(Stb REQUIRED IMPORTED_TARGET stb)
pkg_check_modules(WebKit REQUIRED IMPORTED_TARGET webkit2gtk-4.1 x11)
