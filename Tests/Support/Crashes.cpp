// Says where a test has crashed, since some do so once in a hundred runs: `addr2line -Cfpie PROGRAM ADDRESS` names the
// lines.
#if !defined(__SANITIZE_ADDRESS__) && !defined(__SANITIZE_THREAD__)  // which tell by themselves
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
        backtrace(&frame, 1);  // loads what it needs now
        for (const int signal : {SIGSEGV, SIGBUS, SIGABRT, SIGFPE}) std::signal(signal, &TellWhere);
    }
} handlers;

}  // namespace
#endif
