#include "Client/LocalWorld.h"
#include "Lib/Engine/Comms/InternetConnectionTest.h"
#include "Platform/Base/Console.h"
#include "Platform/Base/Files.h"
#include "Platform/Base/Json.h"
#include "Platform/Device/Paths.h"
#include "Platform/Device/Scenario.h"
#include "Platform/Http/Transfer.h"
#include "Platform/Net/Certificates.h"

namespace qd {

static void TrustAlso(const std::string& certificate) {
    std::string certificates;
    // a machine without them reaches the local server alone
    (void)ReadFile("/etc/ssl/certs/ca-certificates.crt", certificates);
    certificates += certificate;
    HttpTransfer::SetRootCertificates(certificates);
    SetRootCertificates(certificates);
}

std::unique_ptr<LocalWorld> LocalWorld::Start(const std::string& folder, std::string& problem) {
    auto world = std::make_unique<LocalWorld>();
    const std::string beside = Paths::Program();
    world->mProgram = ChildProgram::Start({beside + "/localserver", "--world", beside + "/LocalWorld.json",
        "--definitions", beside + "/LocalDefinitions", "--folder", folder, "--gallery",
        Scenario::Get("gateway.gallery").empty() ? "" : beside + "/LocalGallery.json", "--lessons",
        Scenario::Get("gateway.lessons") == "off" ? "" : beside + "/LocalLessons.json", "--community",
        beside + "/LocalCommunity", "--neighbours", std::string(Scenario::Get("gateway.neighbours")), "--day",
        std::string(Scenario::Get("gateway.day")), "--event", std::string(Scenario::Get("gateway.event")), "--payment",
        std::string(Scenario::Get("gateway.payment")), "--login", std::string(Scenario::Get("gateway.login")),
        "--playtime", std::string(Scenario::Get("gateway.playtime")), "--maintenance",
        std::string(Scenario::Get("gateway.maintenance"))});
    std::string line;
    if (world->mProgram)
        for (std::string bytes; line.find('\n') == line.npos && !(bytes = world->mProgram->Read()).empty();)
            line += bytes;
    Json json;
    if (!ParseJson(line, json) || !json.is_object()) return problem = "The local server doesn't start.", nullptr;
    world->WebAddress = json.value("web", "");
    world->ClientConfiguration = json.value("configuration", "");
    TrustAlso(json.value("certificate", ""));
    InternetConnectionTest::KnownServers = {"127.0.0.1"};  // all servers are here
    Console::Info("The local world is at " + world->WebAddress + "; what players do is kept in " + folder);
    return world;
}

}  // namespace qd
