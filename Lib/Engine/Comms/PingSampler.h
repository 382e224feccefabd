#pragma once
#include "Lib/Core/Profile/PerformanceManager.h"
#include "Lib/Core/Singleton.h"
#include "Lib/Engine/Comms/InternetConnectionTest.h"
#include "Platform/Base/Event.h"

namespace qd {

// Pings the combat server, the gateway and the internet's name servers at an interval that the server sets. Main
// thread.
class PingSampler : public Singleton<PingSampler> {
public:
    static constexpr int MINIMUM_TEST_TIME = 1000;  // milliseconds between two passes, at least

    void Init(int intervalMillis);                               // 1000 or less turns the reports off
    void SetGatewayIp(std::string_view ip) { mGatewayIp = ip; }  // empty: no gateway is pinged
    void SetCombatIp(std::string_view ip);
    int CombatSamplerPercentage = 100;  // the percentage of battles in which it measures
    void Update();                      // once a frame
    void Trigger();                     // begins one round of pings; called by `Update`
    Event<> OnTrigger;                  // the battle's connection then measures a ping of its own
private:
    void Finish(PingKind kind, int milliseconds);
    std::array<Ref<InternetConnectionTest>, 5> mTests;  // the present tests, by `PingKind`
    std::string mGatewayIp, mCombatIp;
    int mTriggerInterval = -1;
    int64_t mLastTriggerTime = 0;
};

}  // namespace qd
