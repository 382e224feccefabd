#include "Lib/Engine/Comms/PingSampler.h"
#include "Lib/Core/Logger.h"
#include "Platform/Base/Clock.h"
#include "Platform/Base/Random.h"

namespace qd {

static constexpr Logger pingLog = Log::GetLoggerForClass<PingSampler>();

static int64_t Now() { return static_cast<int64_t>(Clock::Seconds() * 1000); }

void PingSampler::Init(int intervalMillis) {
    mTriggerInterval = intervalMillis;
    PerformanceManager::ReportPingData = intervalMillis > MINIMUM_TEST_TIME;
    if (!PerformanceManager::ReportPingData)
        return pingLog.Warn(
            "Cannot set interval to be less than ", MINIMUM_TEST_TIME, ". Ping reporting being turned off");
    mLastTriggerTime = Now();
}

void PingSampler::SetCombatIp(std::string_view ip) {
    const bool isLeftOut = !ip.empty() && CombatSamplerPercentage < Random::Shared().Range(0, 100);
    pingLog.Trace("Combat Ping Sampling turned ", isLeftOut ? "off for this battle" : "on");
    PerformanceManager::DisableLoggingPingData = isLeftOut;
    if (isLeftOut) return;
    mCombatIp = ip;
    mLastTriggerTime = Now() + MINIMUM_TEST_TIME;
}

void PingSampler::Update() {
    if (mTriggerInterval <= 0) return;
    if (Now() - mLastTriggerTime > mTriggerInterval) return Trigger();
    for (const PingKind kind : {PingKind::GATEWAY_ICMP, PingKind::COMBAT_ICMP, PingKind::ROOT_NAME_ICMP}) {
        const auto& test = mTests[static_cast<size_t>(kind)];
        if (test && test->Update() != InternetConnectionTest::TestState::Working) Finish(kind, test->TestTimeMillis());
    }
}

void PingSampler::Trigger() {
    const int64_t now = Now();
    if (now - mLastTriggerTime < MINIMUM_TEST_TIME)
        return pingLog.Warn("PingSampler.Trigger delta ", now - mLastTriggerTime, " is less than minimum test time ",
            MINIMUM_TEST_TIME);
    mLastTriggerTime = now;
    Finish(PingKind::GATEWAY_ICMP, 9'999'999);  // this value means that the server hasn't answered
    Finish(PingKind::COMBAT_ICMP, 9'999'999);
    Finish(PingKind::ROOT_NAME_ICMP, 9'999'990);
    if (mGatewayIp.empty() && mCombatIp.empty()) return;
    auto start = [this](PingKind kind) -> InternetConnectionTest& {
        return *(mTests[static_cast<size_t>(kind)] = New<InternetConnectionTest>());
    };
    if (!mGatewayIp.empty()) start(PingKind::GATEWAY_ICMP).Init(mGatewayIp);
    if (!mCombatIp.empty()) start(PingKind::COMBAT_ICMP).Init(mCombatIp);
    start(PingKind::ROOT_NAME_ICMP).Init();
    OnTrigger.Raise();
}

void PingSampler::Finish(PingKind kind, int milliseconds) {
    Ref<InternetConnectionTest>& test = mTests[static_cast<size_t>(kind)];
    if (!test) return;
    pingLog.Info("FinishICMPTest ", kind, " | Successful: ", milliseconds > 0, " with time ", milliseconds);
    PerformanceManager::Inst().AddPingSample(kind, milliseconds);
    SafeDispose(test);
}

}  // namespace qd
