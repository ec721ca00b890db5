// The sanitizers read these at start-up, so that a test behaves the same however it is run.

// Clang 14 guesses the size of a loaded library's thread-local block from its address, and the leak
// check crashes at exit whenever the graphics driver's block lands where the guess is wrong.
extern "C" const char* __asan_default_options()
{
    return "intercept_tls_get_addr=0";
}

extern "C" const char* __ubsan_default_options()
{
    return "print_stacktrace=1";
}

extern "C" const char* __lsan_default_options()
{
    return "print_suppressions=0";
}

// Caches that system libraries keep until the process ends.
extern "C" const char* __lsan_default_suppressions()
{
    return "leak:libfontconfig\n"
           "leak:_dri.so\n"
           "leak:libEGL\n"
           "leak:libdbus\n"
           "leak:libX11\n";
}

// A suppression cannot name a graphics driver that was unloaded with its window, so none ever is.
extern "C" int dlclose(void*) noexcept
{
    return 0;
}
