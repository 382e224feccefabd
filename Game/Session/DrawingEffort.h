#pragma once
#include "Lib/Core/GfxQualitySettings.h"

namespace qd {

// Draws less on a machine that is too slow for the game: first without smooth edges, then with fewer pixels. If neither
// makes it faster, drawing isn't what takes the time, and everything is drawn again. The setting "interface.graphics"
// is "auto" or "fine": the latter always draws everything. Main thread.
class DrawingEffort : public Disposable {
public:
    static constexpr std::string_view SETTING = "interface.graphics";

    DrawingEffort();
    void Update(float dt);
    void Measure(float dt);  // `dt` is the length of a frame that the player has seen

private:
    void ResponseOnSetting(std::string_view key);
    void ResponseOnSettings();
    void Choose(GfxQualitySettings::Effort effort);
    void BeginSpan();

    float mSpan = 0;  // seconds
    int mFrames = 0, mSlowSpans = 0;
    float mFirstRate = 0;  // frames a second before anything was left out
    bool mIsAutomatic = true;
};

}  // namespace qd
