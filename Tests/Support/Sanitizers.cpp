#if defined(__SANITIZE_ADDRESS__) || defined(__SANITIZE_THREAD__)
// Drivers stay loaded to the end, so that reports can name them, and what they keep for themselves isn't taken for a leak.
extern "C" int dlclose(void*) { return 0; }
#endif
