#include "Lib/Engine/Comms/InternetConnectionTest.h"
#include "Lib/Core/Logger.h"
#include "Platform/Base/Random.h"

namespace qd {

static constexpr Logger reachabilityLog = Log::GetLoggerForClass<InternetConnectionTest>();

// three public DNS servers, and the root name servers of the internet
std::vector<std::string> InternetConnectionTest::KnownServers = {"8.8.8.8", "1.1.1.1", "9.9.9.9", "198.41.0.4",
    "170.247.170.2", "192.33.4.12", "199.7.91.13", "192.203.230.10", "192.5.5.241", "192.112.36.4", "198.97.190.53",
    "192.36.148.17", "192.58.128.30", "193.0.14.129", "199.7.83.42"};

void InternetConnectionTest::Init() {
    std::vector<std::string> candidates = KnownServers;
    for (int i = 0; i < NUM_SERVERS_TO_PING_TEST && !candidates.empty(); ++i) {
        const auto picked = candidates.begin() + Random::Shared().Range(0, static_cast<int>(candidates.size()));
        Add(*picked);
        candidates.erase(picked);
    }
}

void InternetConnectionTest::Init(std::string_view ipaddress) { Add(std::string(ipaddress)); }

void InternetConnectionTest::Add(const std::string& address) {
    reachabilityLog.Info("Internet Test. Ping: ", address);
    mInternetTest.push_back(StartPing(address));
}

InternetConnectionTest::TestState InternetConnectionTest::Update() {
    if (mInternetTest.empty()) return TestState::Failed;
    for (const auto& ping : mInternetTest) {
        if (!ping->IsDone() || ping->Milliseconds() <= 0) continue;
        mTestTimeMillis = ping->Milliseconds();
        reachabilityLog.Info("Internet Test. Ping Response with Time: ", mTestTimeMillis);
        return TestState::Successful;
    }
    std::erase_if(mInternetTest, [](const auto& ping) { return ping->IsDone() && ping->Milliseconds() <= 0; });
    return TestState::Working;
}

void InternetConnectionTest::Dispose() {
    Disposable::Dispose();
    mInternetTest.clear();
}

}  // namespace qd
