// Prints where a test has crashed, since some crashes happen only once in a hundred runs. `addr2line -Cfpie PROGRAM
// ADDRESS` finds the lines of code.
#if !defined(__SANITIZE_ADDRESS__) && !defined(__SANITIZE_THREAD__)  // sanitizers print this themselves
    #include <csignal>
    #include <cstdlib>
    #include <execinfo.h>
    #include <initializer_list>
    #include <unistd.h>

namespace {

void TellWhere(int signal) {
    static void* frames[64];
    const int count = backtrace(frames, 64);
    backtrace_symbols_fd(frames, count, STDERR_FILENO);
    std::signal(signal, SIG_DFL);
    std::raise(signal);
}

struct Handlers {
    Handlers() {
        void* frame;
        backtrace(&frame, 1);  // the first call loads a library, which isn't possible after a crash
        for (const int signal : {SIGSEGV, SIGBUS, SIGABRT, SIGFPE}) std::signal(signal, &TellWhere);
    }
} handlers;

}  // namespace
#endif
