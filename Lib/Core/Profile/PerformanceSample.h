#pragma once
#include "Lib/Core/Utils/CircularBuffer.h"
#include "Platform/Base/Object.h"
#include <optional>
#include <string>
#include <vector>

namespace qd {

// Measures how long one stage of a frame takes. Times are in milliseconds, for the last half second.
// `PerformanceManager` creates the samples.
class PerformanceSample : public ZelObject {
public:
    explicit PerformanceSample(std::string_view name, PerformanceSample* parent) : Name(name), Parent(parent) {}
    void Start();
    void Stop();
    void Add(float milliseconds);
    // called every half second, with the number of frames since the last call
    void Update(int numFramesSinceLastUpdate);
    void EnableHistory(bool value);  // deletes the history that there was before
    void AppendReport(std::string& report, int levels, size_t indent) const;

    const std::string Name;
    const WeakRef<PerformanceSample> Parent;
    std::vector<Ref<PerformanceSample>> Children;
    float AverageMS = 0;  // the time per frame, also if the stage runs several times in a frame
    float MaxMS = 0;
    static constexpr int HISTORY_SIZE = 128;
    // an average for each half second, once `EnableHistory` was called
    std::optional<CircularBuffer<float>> HistoryMS;
private:
    double mStartTime = 0;
    float mAccumMS = 0;
    float mCurrentMaxMS = 0;
};

}  // namespace qd
