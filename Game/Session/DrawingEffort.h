#pragma once
#include "Lib/Core/GfxQualitySettings.h"

namespace qd {

// A machine that can't show the game in time draws less: first without smooth edges, then with fewer pixels. If that
// doesn't help either, the time goes elsewhere, and it gets everything back. The setting "interface.graphics" is "auto"
// or "fine": the latter always draws all. Main thread.
class DrawingEffort : public Disposable {
public:
    static constexpr std::string_view SETTING = "interface.graphics";

    DrawingEffort();
    void Update(float dt);
    void Measure(float dt);  // of a frame that the player has seen

private:
    void ResponseOnSetting(std::string_view key);
    void ResponseOnSettings();
    void Choose(GfxQualitySettings::Effort effort);
    void BeginSpan();

    float mSpan = 0;  // seconds
    int mFrames = 0, mSlowSpans = 0;
    float mFirstRate = 0;  // frames a second, before anything was given up
    bool mIsAutomatic = true;
};

}  // namespace qd
