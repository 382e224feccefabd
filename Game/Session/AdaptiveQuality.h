#pragma once
#include "Lib/Core/GfxQualitySettings.h"

namespace qd {

// Lowers the drawing quality while there are too few frames a second. At first, edges are no longer smoothed. If that
// isn't enough, fewer pixels are drawn. If neither helps, the quality is full again. The setting "interface.graphics"
// is "auto", or "fine" for full quality at all times. Main thread.
class AdaptiveQuality : public Disposable {
public:
    static constexpr std::string_view SETTING = "interface.graphics";

    AdaptiveQuality();
    void Update(float dt);
    void Measure(float dt);  // `dt` is the length of a frame that the player has seen

private:
    void ResponseOnSetting(std::string_view key);
    void ResponseOnSettings();
    void Choose(GfxQualitySettings::Detail detail);
    void BeginSpan();

    float mSpan = 0;  // seconds
    int mFrames = 0, mSlowSpans = 0;
    float mFirstRate = 0;  // frames a second when the quality was first lowered
    bool mIsAutomatic = true;
};

}  // namespace qd
