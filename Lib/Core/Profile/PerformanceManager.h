#pragma once
#include "Lib/Core/Profile/PerformanceSample.h"
#include "Lib/Core/Singleton.h"

namespace qd {

// Counts how many values fall into each of several ranges of the same width. The last range has no upper limit.
class PerformanceBucketAverage {
public:
    struct Bucket {
        std::string Range;  // the lowest and the highest value, such as "05_09" for 5 to 9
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

// Measures frame rates, ping times, and how long each stage of a frame takes. When the player leaves a view, the
// results for that view are sent to analytics. Main thread.
class PerformanceManager : public Singleton<PerformanceManager> {
public:
    void Update(float dt);                                // call it in each frame of a view; `dt` is in seconds
    void AddPingSample(PingKind kind, int milliseconds);  // values below 1 come from failed pings and aren't counted
    void ResetBuckets();
    void ReportBuckets(std::string_view viewName);

    Ref<PerformanceSample> CreatePerformanceSample(std::string_view name, PerformanceSample* parent = nullptr);
    void RemoveSample(const Ref<PerformanceSample>& sample);  // its children aren't removed
    const std::vector<Ref<PerformanceSample>>& SamplesRoot() const { return mSamplesRoot; }
    const std::string& GetReport(int levels);  // one line for each stage of a frame; changes every half second
    void EnableGraphing(std::string_view name, bool value);  // keeps a history of the first sample with this name
    void EnableGraphing(bool value);                         // keeps a history of all samples that have no parent
    void DisableAllGraphing();
    bool NeedsToRenderGraph() const;

    inline static bool ReportPingData = false;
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
