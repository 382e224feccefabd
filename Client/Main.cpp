#include "Client/Client.h"
#include "Client/Options.h"
#include "Commit.h"
#include "Lib/Core/Logging/CrashReporter.h"
#include "Lib/Core/Utils/CommandLineArgs.h"
#include "Platform/Base/Clock.h"
#include "Platform/Base/Console.h"
#include "Platform/Base/MainThread.h"
#include "Platform/Http/Transfer.h"
#include <chrono>
#include <cstdio>
#include <sys/stat.h>
#include <thread>

// Sends the crash reports. Usually each frame of the game sends the waiting requests, but after a crash there are no
// more frames.
static void SendReports() {
    constexpr double MAX_WAIT = 5;  // seconds
    const double start = qd::Clock::Seconds();
    do {
        qd::MainThread::RunPosted();
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    } while (qd::HttpTransfer::CountRunning() > 0 && qd::Clock::Seconds() - start < MAX_WAIT);
}

int main(int argc, char** argv) {
    using namespace qd;
    Options options;
    if (const std::string problem = options.Read({argv + 1, argv + argc}); !problem.empty()) {
        std::fprintf(stderr, "%s\n", problem.c_str());
        return 2;
    }
    if (options.WantsHelp) return std::fputs(Options::Help().c_str(), stdout), 0;
    if (options.WantsVersion) return std::puts("client " QD_COMMIT), 0;
    umask(0077);  // only the player may read the files that the game writes, such as letters and logs
    CommandLineArgs::Inst().Init({argv + 1, argv + argc});
    // Created outside of `try`, since a crash report needs the client's window.
    const auto client = New<Client>(options);
    try {
        return client->Run();
    } catch (const std::exception& error) {
        std::fprintf(stderr, "The client had to stop: %s\n", error.what());
        CrashReporter::OnUnhandledException(error);
        SendReports();
        return 1;
    }
}
