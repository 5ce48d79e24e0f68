# As the tools for real phones: with their kind of C++ library, in the oldest version that will do, taken in whole.
include("${CMAKE_CURRENT_LIST_DIR}/toolchain.cmake")
add_compile_options($<$<COMPILE_LANGUAGE:CXX>:-stdlib=libc++>)
add_link_options(-stdlib=libc++ -static-libstdc++)
set(CMAKE_CXX_STANDARD_INCLUDE_DIRECTORIES "${JAVA_INCLUDE_PATH}" "${JAVA_INCLUDE_PATH2}")
