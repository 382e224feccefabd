#include "Client/LocalServerProcess.h"
#include "Lib/Engine/Comms/InternetConnectionTest.h"
#include "Platform/Base/Clock.h"
#include "Platform/Base/Console.h"
#include "Platform/Base/Files.h"
#include "Platform/Base/Json.h"
#include "Platform/Device/Paths.h"
#include "Platform/Device/PhoneSimulationOptions.h"
#include "Platform/Device/Preferences.h"
#include "Platform/Device/Secrets.h"
#include "Platform/Http/Transfer.h"
#include "Platform/Net/Certificates.h"

namespace qd {

static void TrustCertificate(const std::string& certificate) {
    std::string certificates;
    // If this file can't be read, the client trusts only the local server.
    (void)ReadFile("/etc/ssl/certs/ca-certificates.crt", certificates);
    certificates += certificate;
    HttpTransfer::SetRootCertificates(certificates);
    SetRootCertificates(certificates);
}

std::unique_ptr<LocalServerProcess> LocalServerProcess::Start(const std::string& folder, std::string& problem) {
    auto world = std::make_unique<LocalServerProcess>();
    const std::string beside = Paths::Program();
    world->mArguments = {beside + "/localserver", "--world", beside + "/LocalWorld.json", "--definitions",
        beside + "/LocalDefinitions", "--folder", folder, "--gallery",
        PhoneSimulationOptions::Get("gateway.gallery").empty() ? "" : beside + "/LocalGallery.json", "--lessons",
        PhoneSimulationOptions::Get("gateway.lessons") == "off" ? "" : beside + "/LocalLessons.json", "--community",
        beside + "/LocalCommunity", "--neighbours", std::string(PhoneSimulationOptions::Get("gateway.neighbours")),
        "--day", std::string(PhoneSimulationOptions::Get("gateway.day")), "--event",
        std::string(PhoneSimulationOptions::Get("gateway.event")), "--payment",
        std::string(PhoneSimulationOptions::Get("gateway.payment")), "--login",
        std::string(PhoneSimulationOptions::Get("gateway.login")), "--lag",
        std::string(PhoneSimulationOptions::Get("gateway.lag")), "--playtime",
        std::string(PhoneSimulationOptions::Get("gateway.playtime")), "--maintenance",
        std::string(PhoneSimulationOptions::Get("gateway.maintenance"))};
    // A guest signs in with a token. If the client has lost it, for example on a new machine, the server makes a new
    // one. After a logout, the token is missing on purpose and isn't replaced.
    const std::string account = Preferences::GetText("AuthType");
    const bool isGuestLost = (account.empty() || account == "GUEST") && Preferences::GetInt("HasLoggedOut") != 1
        && Secrets::Get("GuestToken").empty();
    if (!world->Begin(problem, {"--guest", isGuestLost ? "lost" : "known"})) return nullptr;
    InternetConnectionTest::KnownServers = {"127.0.0.1"};  // all servers run on this machine
    Console::Info("The local world is at " + world->WebAddress + "; what players do is kept in " + folder);
    return world;
}

bool LocalServerProcess::Begin(std::string& problem, const std::vector<std::string>& once) {
    mBegun = Clock::Seconds();
    std::vector<std::string> arguments = mArguments;
    arguments.insert(arguments.end(), once.begin(), once.end());
    mProgram = ChildProgram::Start(arguments);
    std::string line;
    if (mProgram)
        for (std::string bytes; line.find('\n') == line.npos && !(bytes = mProgram->Read()).empty();) line += bytes;
    Json json;
    if (!ParseJson(line, json) || !json.is_object() || json.contains("problem")) {
        problem = "The local world can't start. " + (json.is_object() ? json.value("problem", "") : "");
        return false;
    }
    if (WebAddress.empty()) mArguments.insert(mArguments.end(), {"--ports", json.value("ports", "")});
    WebAddress = json.value("web", "");
    PageAddress = json.value("pages", "");
    ClientConfiguration = json.value("configuration", "");
    GuestToken = json.value("guest", "");
    TrustCertificate(json.value("certificate", ""));
    if (const Json date = json.value("date", Json::array()); date.size() == 2)
        mDate.emplace(MonotonicDate::Moment{date[0], date[1]});
    return true;
}

bool LocalServerProcess::RestartIfEnded(std::string& problem) {
    constexpr double LEAST_SECONDS = 10;
    if ((mProgram && !mProgram->HasEnded()) || Clock::Seconds() - mBegun < LEAST_SECONDS) return true;
    Console::Warning("The local server has ended and begins anew.");
    const bool hasBegun = Begin(problem);
    if (!hasBegun) Console::Warning(problem);
    return std::exchange(mHasFailed, !hasBegun) || hasBegun;
}

}  // namespace qd
