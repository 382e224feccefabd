#pragma once
#include "Lib/Core/Profile/PerformanceSample.h"
#include "Lib/Core/Singleton.h"

namespace qd {

// How often a value fell into each of some equal ranges; the last range is open.
class PerformanceBucketAverage {
public:
    struct Bucket {
        std::string Range;  // "05_09"
        int Count = 0;
    };
    PerformanceBucketAverage(int maxTracked, int step, int digits);
    void Add(int value, float duration);
    void ResetBuckets();

    std::vector<Bucket> Buckets;
    int TotalNumberOfBucketSamples = 0;
    float TotalDurationOfBucketSamples = 0;
private:
    int mBucketStep;
};

enum class PingKind { GATEWAY, COMBAT, GATEWAY_ICMP, COMBAT_ICMP, ROOT_NAME_ICMP };

// Measures frame rates and ping times of the current view, and sends them to analytics when the player leaves it. Also
// keeps the tree of a frame's stages with their times. Main thread.
class PerformanceManager : public Singleton<PerformanceManager> {
public:
    void Update(float dt);                                // call it once in each frame of a view; `dt` is in seconds
    void AddPingSample(PingKind kind, int milliseconds);  // below 1: the test failed, nothing is counted
    void ResetBuckets();
    void ReportBuckets(std::string_view viewName);

    Ref<PerformanceSample> CreatePerformanceSample(std::string_view name, PerformanceSample* parent = nullptr);
    void RemoveSample(const Ref<PerformanceSample>& sample);  // the samples below it stay
    const std::vector<Ref<PerformanceSample>>& SamplesRoot() const { return mSamplesRoot; }
    const std::string& GetReport(int levels);                // a line for each stage, updated every half second
    void EnableGraphing(std::string_view name, bool value);  // keeps the history of the first sample of that name
    void EnableGraphing(bool value);                         // the same for all samples without a parent
    void DisableAllGraphing();
    bool NeedsToRenderGraph() const;  // some sample keeps a history

    inline static bool ReportPingData = false;  // `PingSampler` sets both
    inline static bool DisableLoggingPingData = false;
private:
    void ReportPings(size_t kind, std::string_view viewName) const;
    std::optional<PerformanceBucketAverage> mFpsBuckets;
    std::array<std::optional<PerformanceBucketAverage>, 5> mPingBuckets;
    int mNumFramesSinceLastUpdate = 0;
    std::vector<Ref<PerformanceSample>> mSamplesAll, mSamplesRoot;
    std::string mReport;
};

}  // namespace qd
