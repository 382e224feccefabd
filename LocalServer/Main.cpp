// The local server as a program. It tells on one line how clients find it, and ends when its input does: with whoever
// started it.
#include "LocalServer/LocalServer.h"
#include "Platform/Base/Clock.h"
#include "Platform/Base/Json.h"
#include <cstdio>
#include <unistd.h>

int main(int argc, char** argv) {
    using namespace qd;
    server::LocalServer::Settings settings;
    server::Rules given;
    for (int i = 1; i + 1 < argc; i += 2) {
        const std::string_view flag = argv[i];
        if (flag == "--world") settings.World = argv[i + 1];
        else if (flag == "--definitions") settings.Definitions = argv[i + 1];
        else if (flag == "--lessons") given.HasLessons = !std::string_view(argv[i + 1]).empty(), settings.Lessons = argv[i + 1];
        else if (flag == "--gallery") settings.Gallery = argv[i + 1];
        else if (flag == "--folder") settings.Folder = argv[i + 1];
        else if (flag == "--payment") given.Payment = argv[i + 1];
        else if (flag == "--login") given.LoginAnswer = argv[i + 1];
        else if (flag == "--playtime") (void)FromText(argv[i + 1], given.PlayMinutes);
        else if (double minutes = 0; flag == "--maintenance") {
            if (FromText(argv[i + 1], minutes)) given.MaintenanceAt = Clock::UnixMilliseconds() + std::llround(minutes * 60000);
        } else return std::fprintf(stderr, "There is no flag \"%s\".\n", argv[i]), 2;
    }
    std::string problem;
    const auto server = server::LocalServer::Open(settings, problem);
    if (!server) return std::fprintf(stderr, "The local server can't start: %s\n", problem.c_str()), 1;
    server->Change([&](server::Rules& rules, server::World&) { rules = given; });
    std::puts(WriteJson({{"certificate", server->Certificate()}, {"web", server->WebAddress()}, {"configuration", server->ClientConfiguration()}}).c_str());
    std::fflush(stdout);

    char byte;
    while (read(STDIN_FILENO, &byte, 1) > 0) {}
    server->Close();
}
