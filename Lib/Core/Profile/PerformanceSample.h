#pragma once
#include "Lib/Core/Utils/CircularBuffer.h"
#include "Platform/Base/Object.h"
#include <optional>
#include <string>
#include <vector>

namespace qd {

// How long one stage of a frame takes, in milliseconds over the last half second. Made by the `PerformanceManager`.
class PerformanceSample : public ZelObject {
public:
    explicit PerformanceSample(std::string_view name, PerformanceSample* parent) : Name(name), Parent(parent) {}
    void Start();
    void Stop();
    void Add(float milliseconds);               // one run that was measured elsewhere
    void Update(int numFramesSinceLastUpdate);  // called each half second, with the number of frames in it
    void EnableHistory(bool value);             // begins a new, empty history
    void AppendReport(std::string& report, int levels, size_t indent) const;

    const std::string Name;
    const WeakRef<PerformanceSample> Parent;
    std::vector<Ref<PerformanceSample>> Children;
    float AverageMS = 0;  // the average time per frame, with all runs of a frame added up
    float MaxMS = 0;      // the longest run
    static constexpr int HISTORY_SIZE = 128;
    // the average of each half second; only kept after `EnableHistory`
    std::optional<CircularBuffer<float>> HistoryMS;
private:
    double mStartTime = 0;
    float mAccumMS = 0;
    float mCurrentMaxMS = 0;
};

}  // namespace qd
