// The local server as a separate program. It prints one line that tells clients how to reach it, or why it can't start.
// It ends when its standard input is closed, which also happens when the program that started it ends.
#include "LocalServer/FleetComparison.h"
#include "LocalServer/LocalServer.h"
#include "Platform/Base/Clock.h"
#include "Platform/Base/Files.h"
#include "Platform/Base/Json.h"
#include <cstdio>
#include <unistd.h>

// For "FLT_05 FLT_08 100", lets these two fleets fight 100 times. Prints the path of a file with the results.
static int CompareFleets(std::string_view text) {
    using namespace qd;
    const std::vector<std::string_view> words = Split(text, ' ');
    server::FleetComparison fleetComparison{
        .Own = std::string(words[0]), .Enemy = std::string(words.size() > 1 ? words[1] : "")};
    std::string problem;
    const bool isRead = words.size() < 3 || FromText(words[2], fleetComparison.Count);
    const std::string document = isRead ? fleetComparison.Run(problem) : "",
                      path = fmt::format("build/battles/{}-{}.json", fleetComparison.Own, fleetComparison.Enemy);
    std::filesystem::create_directories("build/battles");
    if (!document.empty() && WriteFile(path, document, &problem)) {
        std::puts(path.c_str());
        return 0;
    }
    return std::fprintf(stderr, "The fleets were not compared: %s\n",
               problem.empty() ? "it needs two fleets and a number" : problem.c_str()),
           1;
}

// Reads a time. The caller decides whether the time is in minutes or in seconds. An empty text leaves `time` unchanged.
static bool ReadTime(std::string_view text, double& time) {
    constexpr double MAX_MINUTES = 365 * 24 * 60;
    return text.empty() || (qd::FromText(text, time) && time >= 0 && time <= MAX_MINUTES);
}

// "8 20.5" sets the game's calendar to the eighth day of its month, 20:30.
static bool SetDay(qd::server::Community& community, std::string_view text) {
    const std::vector<std::string_view> words = qd::Split(text, ' ');
    int day = 1;
    double hour = 12;
    if (!qd::FromText(words[0], day) || (words.size() > 1 && !qd::FromText(words[1], hour))) return false;
    if (day < 1 || hour < 0 || hour >= 24) return false;
    return community.SetDay(day, hour), true;
}

// "war 30" begins a war now and lets it last 30 minutes.
static bool BeginEvent(qd::server::LocalServer& server, std::string_view text) {
    const std::vector<std::string_view> words = qd::Split(text, ' ');
    double minutes = 60;
    if (words.size() > 1 && !ReadTime(words[1], minutes)) return false;
    return server.BeginEvent(words[0], minutes);
}

int main(int argc, char** argv) {
    using namespace qd;
    server::LocalServer::Settings settings;
    server::ServerOptions options;
    std::string_view day, event;
    bool isKnown = true;
    double maintenance = -1;
    for (int i = 1; i + 1 < argc; i += 2) {
        const std::string_view flag = argv[i];
        if (flag == "--trial") return CompareFleets(argv[i + 1]);
        if (flag == "--world") settings.World = argv[i + 1];
        else if (flag == "--definitions") settings.Definitions = argv[i + 1];
        else if (flag == "--lessons") {
            options.HasLessons = !std::string_view(argv[i + 1]).empty();
            settings.Lessons = argv[i + 1];
        } else if (flag == "--community") settings.Community = argv[i + 1];
        else if (flag == "--neighbours") options.HasNeighbours = std::string_view(argv[i + 1]) == "on";
        else if (flag == "--day") day = argv[i + 1];
        else if (flag == "--event") event = argv[i + 1];
        else if (flag == "--gallery") settings.BattleGallery = argv[i + 1];
        else if (flag == "--folder") settings.Folder = argv[i + 1];
        else if (flag == "--guest") settings.IsGuestLost = std::string_view(argv[i + 1]) == "lost";
        else if (flag == "--ports") {  // the ports in the order in which the server prints them
            const std::vector<std::string_view> ports = Split(argv[i + 1], ' ');
            if (ports.size() != 4 || !FromText(ports[0], settings.WebPort) || !FromText(ports[1], settings.GatewayPort)
                || !FromText(ports[2], settings.BattlePort) || !FromText(ports[3], settings.PagePort))
                return std::fprintf(stderr, "Ports are four numbers.\n"), 2;
        } else if (flag == "--payment") options.Payment = argv[i + 1];
        else if (flag == "--login") options.LoginAnswer = argv[i + 1];
        else if (flag == "--lag") isKnown = ReadTime(argv[i + 1], options.Latency) && isKnown;
        else if (flag == "--playtime") isKnown = ReadTime(argv[i + 1], options.PlayMinutes) && isKnown;
        else if (flag == "--maintenance") isKnown = ReadTime(argv[i + 1], maintenance) && isKnown;
        else return std::fprintf(stderr, "There is no flag \"%s\".\n", argv[i]), 2;
    }
    if (maintenance >= 0) options.MaintenanceAt = Clock::UnixMilliseconds() + std::llround(maintenance * 60000);
    settings.Options = options;
    std::string problem;
    const auto server = server::LocalServer::Open(settings, problem);
    if (!server) {
        std::fprintf(stderr, "The local server can't start: %s\n", problem.c_str());
        std::puts(WriteJson({{"problem", problem}}).c_str());
        return 1;
    }
    server->Change([&](server::ServerOptions&, server::World&) {
        if (!day.empty()) isKnown = SetDay(server->GetCommunity(), day) && isKnown;
        if (!event.empty()) isKnown = BeginEvent(*server, event) && isKnown;
    });
    if (!isKnown) {
        constexpr const char* PROBLEM =
            "A day is written \"8 20.5\", an event \"war 30\", minutes \"30\", seconds \"0.3\".";
        std::fprintf(stderr, "%s\n", PROBLEM);
        std::puts(WriteJson({{"problem", PROBLEM}}).c_str());
        return 2;
    }
    const MonotonicDate::Moment date = MonotonicDate::Now();
    std::puts(WriteJson(
        {{"certificate", server->Certificate()}, {"web", server->WebAddress()}, {"pages", server->PageAddress()},
            {"date", {date.Device, date.Date}}, {"guest", server->GuestToken()},
            {"ports",
                fmt::format(
                    "{} {} {} {}", server->WebPort(), server->GatewayPort(), server->BattlePort(), server->PagePort())},
            {"configuration", server->ClientConfiguration()}})
            .c_str());
    std::fflush(stdout);

    char byte;
    while (read(STDIN_FILENO, &byte, 1) > 0) {}
    server->Close();
}
