// Each goal is written beside its benchmark:
//
//     GOAL_RATIO("raise an event with 8 handlers", "EventRaise", "SignalRaise/tracked:1", 4);  at least 4 times as fast
//     GOAL_TIME("10,000 idle components, a frame", "IdleFrame", 200us);                        at most this long
#pragma once
#include <benchmark/benchmark.h>
#include <chrono>
#include <ctime>
#include <string>

namespace qd {

using namespace std::chrono_literals;

struct Goal {
    Goal(std::string what, std::string ours, std::string reference, double timesAsFast);
    Goal(std::string what, std::string ours, std::chrono::duration<double> atMost);

    std::string What, Ours, Reference;  // `Ours` and `Reference` are names of benchmarks, as they are printed
    double TimesAsFast = 0;
    double Seconds = 0;
    const Goal* Next;
    inline static const Goal* sFirst = nullptr;
};

// Processor time that the thread (CLOCK_THREAD_CPUTIME_ID) or the program (CLOCK_PROCESS_CPUTIME_ID) has used so far.
// Other programs on the machine don't count.
inline double ProcessorSeconds(clockid_t clock) {
    timespec time{};
    clock_gettime(clock, &time);
    return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) * 1e-9;
}

}  // namespace qd

#define GOAL_NAME2(line) sGoal##line
#define GOAL_NAME(line) GOAL_NAME2(line)
#define GOAL_RATIO(what, ours, reference, timesAsFast) \
    static const qd::Goal GOAL_NAME(__LINE__)(what, ours, reference, timesAsFast)
#define GOAL_TIME(what, ours, atMost) static const qd::Goal GOAL_NAME(__LINE__)(what, ours, atMost)
