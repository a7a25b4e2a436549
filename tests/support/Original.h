#pragma once
#include <dlfcn.h>

/// A test can define a library's function itself, and all then call that one. This is the one that it replaces:
///		extern "C" int getaddrinfo(...) { return ORIGINAL(getaddrinfo)(...); }
#define ORIGINAL(inFunction) reinterpret_cast<decltype(&inFunction)>(dlsym(RTLD_NEXT, #inFunction))
