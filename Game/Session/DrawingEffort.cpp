#include "Game/Session/DrawingEffort.h"
#include "Game/Doors/Hud.h"
#include "Lib/Engine/ClientSettings/ClientSettingsManager.h"
#include "Lib/Engine/GameData/Context.h"
#include "Platform/Graphics/Window.h"

namespace qd {

using Effort = GfxQualitySettings::Effort;

DrawingEffort::DrawingEffort() {
    ClientSettingsManager& settings = ClientSettingsManager::Inst();
    settings.OnValueChanged.Add<&DrawingEffort::ResponseOnSetting>(this);
    settings.OnClientSettingsLoadedCallback.Add<&DrawingEffort::ResponseOnSettings>(this);
    ResponseOnSettings();
}

void DrawingEffort::ResponseOnSetting(std::string_view key) {
    if (key == SETTING) ResponseOnSettings();
}

void DrawingEffort::ResponseOnSettings() {
    mIsAutomatic = ClientSettingsManager::Inst().GetSettingOrElse(SETTING, "auto") != "fine";
    mFirstRate = 0;
    Choose(Effort::FULL);
}

// Also writes the present effort to the data tree, for the page of settings.
void DrawingEffort::Choose(Effort effort) {
    static constexpr std::string_view TEXTS[] = {"auto", "edges", "pixels"};
    GfxQualitySettings::Inst().SetEffort(effort);
    const std::string_view text = mIsAutomatic ? TEXTS[static_cast<size_t>(effort)] : "fine";
    Context::Root().SetItem("platformInfo.drawing", fmt::format("[/s.settings_graphics_{}]", text));
    mSlowSpans = 0;
    BeginSpan();
}

void DrawingEffort::BeginSpan() {
    mSpan = 0;
    mFrames = 0;
}

// Only a window that somebody looks at counts. Pictures for tests and tools are always drawn in full.
void DrawingEffort::Update(float dt) {
    const Window* window = Window::Current();
    const bool isWatched = window && !window->IsHeadless() && window->HasFocus();
    if (isWatched && !doors::Hud::IsLoadingScreenActive()) Measure(dt);
    else BeginSpan();
}

void DrawingEffort::Measure(float dt) {
    constexpr float HITCH = 0.25f, SPAN = 3, ENOUGH = 0.8f, GAIN = 1.15f;
    constexpr int MIN_SLOW_SPANS = 3;
    if (!mIsAutomatic || dt > HITCH) return;  // such a long frame means that something is loading
    mSpan += dt;
    ++mFrames;
    if (mSpan < SPAN) return;
    const float rate = static_cast<float>(mFrames) / mSpan;
    BeginSpan();
    const bool isSlow = rate < ENOUGH * static_cast<float>(GfxQualitySettings::Inst().TargetFramerate);
    mSlowSpans = isSlow ? mSlowSpans + 1 : 0;
    if (mSlowSpans < MIN_SLOW_SPANS) return;
    const Effort effort = GfxQualitySettings::Inst().GetEffort();
    if (effort == Effort::FULL && mFirstRate == 0) {
        mFirstRate = rate;
        Choose(Effort::PLAIN_EDGES);
    } else if (effort == Effort::PLAIN_EDGES) {
        Choose(Effort::FEWER_PIXELS);
    } else if (effort == Effort::FEWER_PIXELS && rate < mFirstRate * GAIN) {
        Choose(Effort::FULL);
    }
}

}  // namespace qd
