#pragma once
#include "Lib/Core/Profile/PerformanceManager.h"
#include "Lib/Core/Singleton.h"
#include "Lib/Engine/Comms/InternetConnectionTest.h"
#include "Platform/Base/Event.h"

namespace qd {

// Regularly pings the combat server, the gateway and name servers on the internet. The server sets the interval. Main
// thread.
class PingSampler : public Singleton<PingSampler> {
public:
    static constexpr int MINIMUM_TEST_TIME = 1000;  // the shortest time between two pings, in milliseconds

    void Init(int intervalMillis);  // pings are only reported if the interval is above `MINIMUM_TEST_TIME`
    void SetGatewayIp(std::string_view ip) { mGatewayIp = ip; }  // "" if the gateway isn't to be pinged
    void SetCombatIp(std::string_view ip);
    int CombatSamplerPercentage = 100;  // pings are only measured in this percentage of battles
    void Update();                      // call this once a frame
    void Trigger();
    Event<> OnTrigger;  // raised at each test, so that the connection to the combat server also sends a ping
private:
    void Finish(PingKind kind, int milliseconds);
    std::array<Ref<InternetConnectionTest>, 5> mTests;  // the tests that are running, by their `PingKind`
    std::string mGatewayIp, mCombatIp;
    int mTriggerInterval = -1;
    int64_t mLastTriggerTime = 0;
};

}  // namespace qd
