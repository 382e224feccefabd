#if defined(__SANITIZE_ADDRESS__) || defined(__SANITIZE_THREAD__)
// Drivers stay loaded to the end, so that reports can name them, and what they keep for themselves isn't taken for a
// leak.
extern "C" int dlclose(void*) { return 0; }

// The software driver's own threads aren't ours to judge, and how the system's libraries lock can't be seen.
extern "C" const char* __tsan_default_suppressions() {
    return "race:swrast_dri.so\nrace:tzset_internal\nrace:libglib-2.0.so\nrace:librsvg-2.so\n";
}
#endif
