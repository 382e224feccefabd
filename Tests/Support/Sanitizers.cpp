#if defined(__SANITIZE_ADDRESS__) || defined(__SANITIZE_THREAD__)
// Keeps libraries such as drivers loaded until the end. Otherwise, reports couldn't name their functions, and memory
// that they keep would count as a leak.
extern "C" int dlclose(void*) { return 0; }

// Ignores races inside of the software driver and of system libraries. They aren't part of this project, or use locks
// that the sanitizer doesn't see.
extern "C" const char* __tsan_default_suppressions() {
    return "race:swrast_dri.so\nrace:tzset_internal\nrace:libglib-2.0.so\nrace:librsvg-2.so\n";
}
#endif
