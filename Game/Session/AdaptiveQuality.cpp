#include "Game/Session/AdaptiveQuality.h"
#include "Game/Doors/Hud.h"
#include "Lib/Engine/ClientSettings/ClientSettingsManager.h"
#include "Lib/Engine/GameData/Context.h"
#include "Platform/Graphics/Window.h"

namespace qd {

using Detail = GfxQualitySettings::Detail;

AdaptiveQuality::AdaptiveQuality() {
    ClientSettingsManager& settings = ClientSettingsManager::Inst();
    settings.OnValueChanged.Add<&AdaptiveQuality::ResponseOnSetting>(this);
    settings.OnClientSettingsLoadedCallback.Add<&AdaptiveQuality::ResponseOnSettings>(this);
    ResponseOnSettings();
}

void AdaptiveQuality::ResponseOnSetting(std::string_view key) {
    if (key == SETTING) ResponseOnSettings();
}

void AdaptiveQuality::ResponseOnSettings() {
    mIsAutomatic = ClientSettingsManager::Inst().GetSettingOrElse(SETTING, "auto") != "fine";
    mFirstRate = 0;
    Choose(Detail::FULL);
}

void AdaptiveQuality::Choose(Detail detail) {
    static constexpr std::string_view TEXTS[] = {"auto", "edges", "pixels"};
    GfxQualitySettings::Inst().SetDetail(detail);
    const std::string_view text = mIsAutomatic ? TEXTS[static_cast<size_t>(detail)] : "fine";
    Context::Root().SetItem("platformInfo.drawing", fmt::format("[/s.settings_graphics_{}]", text));
    mSlowSpans = 0;
    BeginSpan();
}

void AdaptiveQuality::BeginSpan() {
    mSpan = 0;
    mFrames = 0;
}

// Only frames in a visible window are measured. Pictures for tests and tools are always drawn in full quality.
void AdaptiveQuality::Update(float dt) {
    const Window* window = Window::Current();
    const bool isWatched = window && !window->IsHeadless() && window->HasFocus();
    if (isWatched && !doors::Hud::IsLoadingScreenActive()) Measure(dt);
    else BeginSpan();
}

void AdaptiveQuality::Measure(float dt) {
    constexpr float HITCH = 0.25f, SPAN = 3, SLOW_BELOW = 0.8f, GAIN = 1.15f;
    constexpr int MIN_SLOW_SPANS = 3;
    if (!mIsAutomatic || dt > HITCH) return;  // ignores very long frames, in which something was probably loading
    mSpan += dt;
    ++mFrames;
    if (mSpan < SPAN) return;
    const float rate = static_cast<float>(mFrames) / mSpan;
    BeginSpan();
    const bool isSlow = rate < SLOW_BELOW * static_cast<float>(GfxQualitySettings::Inst().TargetFramerate);
    mSlowSpans = isSlow ? mSlowSpans + 1 : 0;
    if (mSlowSpans < MIN_SLOW_SPANS) return;
    const Detail detail = GfxQualitySettings::Inst().GetDetail();
    if (detail == Detail::FULL && mFirstRate == 0) {
        mFirstRate = rate;
        Choose(Detail::PLAIN_EDGES);
    } else if (detail == Detail::PLAIN_EDGES) {
        Choose(Detail::FEWER_PIXELS);
    } else if (detail == Detail::FEWER_PIXELS && rate < mFirstRate * GAIN) {
        Choose(Detail::FULL);
    }
}

}  // namespace qd
