// Reads the flags, opens the window and runs the game until it ends.
#include "Client/Client.h"
#include "Client/Options.h"
#include "Commit.h"
#include "Lib/Core/Utils/CommandLineArgs.h"
#include "Platform/Base/Console.h"
#include <cstdio>

int main(int argc, char** argv) {
    using namespace qd;
    Options options;
    if (const std::string problem = options.Read({argv + 1, argv + argc}); !problem.empty()) {
        std::fprintf(stderr, "%s\n", problem.c_str());
        return 2;
    }
    if (options.WantsHelp) return std::fputs(Options::Help().c_str(), stdout), 0;
    if (options.WantsVersion) return std::puts("client " QD_COMMIT), 0;
    CommandLineArgs::Inst().Init({argv + 1, argv + argc});
    try {
        return New<Client>(options)->Run();
    } catch (const std::exception& error) {
        std::fprintf(stderr, "The client had to stop: %s\n", error.what());
        return 1;
    }
}
