/*
 * Picks the graphics settings for a device and hands them to the engine. `Of` only calculates: it
 * starts from the defaults in the header, looks the model up in a table of presets, and lets
 * screen, preset and battery mode override one another in a fixed order. `UpdateBatteryMode`
 * stores that result in the inherited `GfxQuality` part of the singleton and calls
 * `ApplySettings`, which passes it on. `SetDetail` and `ToggleFps` change a single choice and
 * apply again, without a new calculation.
 */
#include "Lib/Core/GfxQualitySettings.h"
#include "Lib/Core/Config.h"
#include "Lib/Core/Logger.h"
#include "Lib/Core/Utils/Services.h"
#include "Platform/Assets/Assets.h"
#include "Platform/Base/EnumNames.h"
#include "Platform/Device/Application.h"
#include "Platform/Graphics/Graphics.h"
#include "Platform/Graphics/Screen.h"
#include "Platform/Graphics/Window.h"

namespace qd {

static constexpr Logger qualityLog = Log::GetLoggerForClass<GfxQualitySettings>();

// ---- Known device models ----

struct QualityPreset {
    // Ends up in `PresetName`; the lookup goes by `Models` alone.
    std::string_view Name;
    GfxQuality::Platform Platform;
    float ScreenResolutionMultiplier = 0;  // 0: the same as for unknown models
    int TargetFramerate = 0;               // 0: the same as for unknown models
    bool EnablePostprocessing = false;
    std::string_view Models;  // names of device models, separated by semicolons
    // Samples per pixel. More samples keep thin edges of ships from flickering, but they need a fast device.
    int Antialiasing = 0;
    // `High` keeps a view's assets in memory after the player has left the view
    GfxQuality::Level Memory = GfxQuality::Level::Medium;
};

// Compares whole names, ignoring case, and the first match wins, so a model listed twice gets the
// earlier preset. The result points into a static table and stays valid; null means an unknown
// model.
static const QualityPreset* FindPreset(std::string_view model) {
    using enum GfxQuality::Platform;
    static constexpr QualityPreset PRESETS[] = {
        {"desktop", TabletHigh, 1, 60, true, "desktop window", 4, GfxQuality::Level::High},
        {"picture", TabletHigh, 1, 0, true, "plain tablet"},
        {"TabletLow", TabletLow, 0, 0, false,
            "asus Nexus 7;LENOVO Lenovo S960;rockchip N90FHDRK;Sony C6603;Sony D6603;Iriver tolino tab 8.9;HTC HTC6525LVW;"
            "samsung SM-N900P;samsung SM-N900V"},
        {"TabletHighFullResPostProcess", TabletHigh, 1, 0, true, "motorola Nexus 6;htc Nexus 9;NVIDIA SHIELD Tablet"},
        {"nexus 10", TabletLow, 0.6f, 0, true, "samsung Nexus 10"},
        {"samsung galary tab pro", TabletLow, 0.7f, 0, false, "samsung SM-T520"},
        {"samsung S6", TabletHigh, 0.8f, 60, true,
            "samsung SM-G920I;samsung SM-G9200;samsung SM-G9208;samsung SM-G9208/SS;samsung SM-G9209;samsung SM-G920A;"
            "samsung SM-G920F;samsung SM-G920FD;samsung SM-G920S;samsung SM-G920T;samsung SM-G9250;samsung SM-G925A;samsung SM-G925F;samsung SM-G925FQ;"
            "samsung SM-G925I;samsung SM-G925K;samsung SM-G925L;samsung SM-G925S;samsung SM-G925T"},
        {"iPad3", TabletLow, 0.75f, 0, false, "iPad3,1;iPad3,2;iPad3,3"},
    };
    for (const QualityPreset& preset : PRESETS)
        for (std::string_view known : Split(preset.Models, ';'))
            if (EqualIgnoringCase(known, model)) return &preset;
    return nullptr;
}

// ---- Choosing the quality for a device ----

static float TabletResolution(int height) {
    // Taller screens draw a smaller share of their rows: 1600 rows become 1120, while 1199 rows
    // are all drawn.
    if (height >= 1600) return 0.7f;
    if (height >= 1400) return 0.8f;
    return height >= 1200 ? 0.9f : 1.0f;
}

// The order of the steps matters: the platform must be final before `isTablet` is read, and the
// resolution before the font size is derived from it.
GfxQuality GfxQuality::Of(const DeviceProfile& device, BatteryMode mode) {
    using enum Level;
    using enum Platform;
    const QualityPreset* preset = FindPreset(device.Model);
    const bool savesBattery = mode == BatteryMode::MaximizeBatteryLife;
    const float dpi = device.Dpi;
    GfxQuality quality;
    quality.CurrentBatteryMode = mode;
    // Both limits are exclusive, so 250 dpi or 1000 rows still give `TabletLow`. An unknown model
    // always counts as a tablet.
    quality.CurrentPlatform = dpi > 250 && device.Height > 1000 ? TabletHigh : TabletLow;
    if (preset) quality.CurrentPlatform = preset->Platform;
    // Works because the tablet values 1 and 2 lie below the mask 3, and the desktop values start
    // at 4.
    const bool isTablet = quality.CurrentPlatform <= AnyTablet;
    if (preset) {
        quality.PresetName = preset->Name;
        quality.Antialiasing = savesBattery ? 0 : preset->Antialiasing;
    }

    float& resolution = quality.ScreenResolutionMultiplier;
    if (isTablet) resolution = TabletResolution(device.Height);
    if (preset && preset->ScreenResolutionMultiplier > 0) resolution = preset->ScreenResolutionMultiplier;
    // Reduces whatever was chosen so far, a preset's value included: the 0.8 of "samsung S6"
    // becomes 0.64.
    if (savesBattery) resolution *= quality.CurrentPlatform == TabletHigh ? 0.8f : 0.9f;

    constexpr int TABLET_INCHES = 8;
    // For example, 2048 by 1536 pixels at 320 dpi are 2560 / 320 = 8 inches, just enough for
    // `Tablet`. Without a known dpi the area stays 0, and a tablet platform becomes `Mobile`.
    if (dpi > 0)
        quality.ScreenArea = static_cast<int>(
            std::nearbyint(std::hypot(static_cast<float>(device.Width), static_cast<float>(device.Height)) / dpi));
    if (isTablet && dpi > 200) {
        // Uses the final resolution, battery reduction included, since text shrinks with the drawn
        // picture: 320 dpi at 0.7 gives 1.12.
        quality.FontSizeMultiplier = dpi * resolution / 200;
        // 250 dpi gives 0.64; from 320 dpi on the lower limit of 0.5 holds.
        quality.BackdropSizeMultiplier = std::max(160 / dpi, 0.5f);
    }
    if (!isTablet) quality.CurrentDevice = proto::DeviceTypes::Desktop;
    else if (quality.ScreenArea >= TABLET_INCHES) quality.CurrentDevice = proto::DeviceTypes::Tablet;
    else quality.CurrentDevice = proto::DeviceTypes::Mobile;

    // While the battery is being saved, the default of 30 frames stays, even if the preset asks
    // for 60.
    if (preset && preset->TargetFramerate > 0 && !savesBattery) quality.TargetFramerate = preset->TargetFramerate;
    // Waiting for two refreshes per frame gives 30 frames on a 60 Hz screen. `ToggleFps` must keep
    // the same pairing.
    quality.SyncCount = quality.TargetFramerate == 30 ? 2 : 1;
    quality.MemoryLevel = isTablet ? Medium : High;
    // A preset can raise the level but not lower it: `Medium` in a preset leaves a desktop
    // platform at `High`.
    if (preset) quality.MemoryLevel = std::max(quality.MemoryLevel, preset->Memory);

    // Saving the battery gives `TabletHigh` the effects of `TabletLow`, but `CurrentPlatform`
    // keeps its value. Fields that a case doesn't set keep their defaults from the header.
    switch (quality.CurrentPlatform == TabletHigh && savesBattery ? TabletLow : quality.CurrentPlatform) {
        case TabletLow:
            quality.DynamicShield = quality.ShieldMesh = quality.FxEvents = quality.FxWorldEvents = Low;
            quality.FxObjects = Medium;
            quality.MinSpriteScreenSize = 20;
            quality.MaxShaderLod = 200;
            quality.ViewportRefreshMedium = 3;
            quality.ViewportRefreshLow = 5;
            quality.NewTrailQuadRate = 5;
            break;
        case TabletHigh:
            quality.FxObjects = quality.FxEvents = quality.FxWorldEvents = Medium;
            quality.MinSpriteScreenSize = 6;
            quality.MaxShaderLod = 210;
            quality.ExtraGangMembers = true;
            break;
        case DesktopLow:
            quality.FxEvents = quality.FxWorldEvents = Medium;
            quality.NewTrailQuadRate = 2;
            break;
        case Desktop:
            quality.PostprocessingDivider = 2;
            quality.ExtraGangMembers = true;
            break;
        default: break;
    }
    if (preset && preset->EnablePostprocessing && !savesBattery) quality.PostprocessingDivider = 2;
    // This has the last word over platform and preset. Tablets above 200 dpi have a backdrop
    // factor below 0.8, so they get no postprocessing.
    if (quality.BackdropSizeMultiplier < 0.99f) quality.PostprocessingDivider = 0;
    return quality;
}

// ---- Applying the quality ----

GfxQualitySettings::GfxQualitySettings() {
    // From here on `BugContext::Create` gets these settings through `Services`, without knowing
    // this class.
    Services::QualitySettings.Set<&GfxQualitySettings::QualitySettingsDictionary>(this);
}

void GfxQualitySettings::UpdateBatteryMode(BatteryMode mode) {
    DeviceProfile device = Device::Profile();
    // the size of the screen; the client may draw a smaller picture and enlarge it
    device.Width = Screen::NativeWidth();
    device.Height = Screen::NativeHeight();
    // Assigns only the base part: `mDetail` survives, while a frame rate set by `ToggleFps` is
    // overwritten.
    static_cast<GfxQuality&>(*this) = Of(device, mode);
    ApplySettings();
    qualityLog.Info(ToText(QualitySettingsDictionary()), "\nModel: ", device.Model, "\nPresetName: ", PresetName);
}

// The detail step takes effect here and leaves the chosen fields alone, so a return to `FULL`
// needs no new calculation.
void GfxQualitySettings::ApplySettings() const {
    Window::SetVerticalSync(SyncCount);
    Application::SetFramesPerSecond(TargetFramerate);
    Screen::SetSmoothingOnDemand(mDetail == Detail::FULL ? Antialiasing : 0);
    constexpr float FEWER = 0.75f;
    // The steps add up: `FEWER_PIXELS` also goes without smoothing, and a multiplier of 0.8
    // becomes 0.6.
    Screen::SetScale(ScreenResolutionMultiplier * (mDetail == Detail::FEWER_PIXELS ? FEWER : 1));
    constexpr size_t MEGABYTE = 1 << 20;
    // How much memory may hold assets that nothing uses at the moment. This is enough for one view and a few dialogs.
    Assets::KeepUnused(IsLowMemoryDevice() ? 0 : 72 * MEGABYTE);
}

void GfxQualitySettings::SetDetail(Detail detail) {
    // `exchange` stores the new step and returns the old one, so an unchanged step is neither
    // logged nor applied again.
    if (std::exchange(mDetail, detail) == detail) return;
    qualityLog.Info("Detail: ", ToText(detail));
    ApplySettings();
}

void GfxQualitySettings::ToggleFps() {
    // Asks the application for the rate in use, not the field; anything other than 60 becomes 60.
    TargetFramerate = Application::FramesPerSecond() == 60 ? 30 : 60;
    SyncCount = TargetFramerate == 30 ? 2 : 1;
    ApplySettings();
}

Ref<ValueMap> GfxQualitySettings::QualitySettingsDictionary() const {
    const auto map = [](std::initializer_list<std::pair<std::string_view, Value>> items) {
        auto made = New<ValueMap>();
        for (const auto& [name, value] : items) made->Set(name, value);
        return made;
    };
    // The native size, so that it can be compared with the drawn size under "rendering".
    const int width = Screen::NativeWidth(), height = Screen::NativeHeight();
    return map({
        // clang-format off
        {"screen", map({{"w", width}, {"h", height}, {"dpi", Device::Profile().Dpi}, {"area", ScreenArea}})},
        {"rendering", map({{"w", Screen::Width()}, {"h", Screen::Height()}})},
        {"batteryMode", ToText(CurrentBatteryMode)}, {"antialiasing", Antialiasing}, {"syncCount", SyncCount},
        {"currentPlatform", ToText(CurrentPlatform)}, {"currentDevice", ToText(CurrentDevice)}, {"platformToken", Config::PLATFORM_TOKEN},
        {"shieldMesh", ToText(ShieldMesh)}, {"dynamicShieldMesh", ToText(DynamicShield)}, {"fxEvents", ToText(FxEvents)}, {"fxWorldEvents", ToText(FxWorldEvents)},
        {"fxObjects", ToText(FxObjects)}, {"minSpriteScreenSize", MinSpriteScreenSize}, {"fontSizeMultiplier", FontSizeMultiplier}, {"maxShaderLod", MaxShaderLod},
        {"extraGangMembers", ExtraGangMembers}, {"targetFramerate", TargetFramerate}, {"backdropSizeMultiplier", BackdropSizeMultiplier},
        {"trailRate", NewTrailQuadRate}, {"PostDiv", PostprocessingDivider}, {"memLevel", ToText(MemoryLevel)}, {"graphicsApi", Graphics::Device().Version},
        // clang-format on
    });
}

}  // namespace qd
