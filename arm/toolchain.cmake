# The phones' processor: 32-bit ARM without a unit for fractions. Its programs run here in an emulator.
set(CMAKE_SYSTEM_NAME Linux)
set(CMAKE_SYSTEM_PROCESSOR armv5te)
cmake_path(SET CMAKE_SYSROOT NORMALIZE "${CMAKE_CURRENT_LIST_DIR}/../build/armel")
set(CMAKE_LIBRARY_ARCHITECTURE arm-linux-gnueabi)
set(CMAKE_CROSSCOMPILING_EMULATOR "qemu-arm-static;-L;${CMAKE_SYSROOT};-E;LD_LIBRARY_PATH=${CMAKE_SYSROOT}/lib/arm-linux-gnueabi")
set(CMAKE_C_COMPILER clang)
set(CMAKE_CXX_COMPILER clang++)
foreach(LANGUAGE C CXX)
  set(CMAKE_${LANGUAGE}_COMPILER_TARGET armv5te-linux-gnueabi)
  set(CMAKE_${LANGUAGE}_STANDARD_LIBRARIES -latomic)
endforeach()
add_compile_options($<$<COMPILE_LANGUAGE:CXX>:-mthumb>)  # a third smaller than the long form of instructions
add_link_options(-fuse-ld=lld)

# Programs are this machine's, libraries that processor's.
set(CMAKE_FIND_ROOT_PATH_MODE_PROGRAM NEVER)
set(CMAKE_FIND_ROOT_PATH_MODE_LIBRARY ONLY)
set(CMAKE_FIND_ROOT_PATH_MODE_INCLUDE ONLY)
set(CMAKE_FIND_ROOT_PATH_MODE_PACKAGE ONLY)
set(ENV{PKG_CONFIG_SYSROOT_DIR} "${CMAKE_SYSROOT}")
set(ENV{PKG_CONFIG_LIBDIR}
    "${CMAKE_SYSROOT}/usr/lib/arm-linux-gnueabi/pkgconfig:${CMAKE_SYSROOT}/usr/share/pkgconfig")

# The headers of the calls to Java are the same on every machine.
find_program(JAVAC javac)
file(REAL_PATH "${JAVAC}" JAVAC_FILE)
cmake_path(SET JAVA_INCLUDE_PATH NORMALIZE "${JAVAC_FILE}/../../include")
set(JAVA_INCLUDE_PATH2 "${JAVA_INCLUDE_PATH}/linux")
file(GLOB JAVA_JVM_LIBRARY "${CMAKE_SYSROOT}/usr/lib/jvm/default-java/lib/server/libjvm.so")
cmake_path(GET JAVA_JVM_LIBRARY PARENT_PATH CMAKE_BUILD_RPATH)
