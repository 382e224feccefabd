#pragma once
#include "Lib/Core/Singleton.h"
#include "Platform/Base/Value.h"
#include "Platform/Device/Device.h"
#include "QDProto/Enumerations.h"

namespace qd {

// The graphics quality that suits a device, by its model and by the size and pixel density of its screen.
struct GfxQuality {
    enum class Level { LowOnly, Low, Medium, High };
    enum class Platform {
        None,
        TabletLow = 1,
        TabletHigh = 2,
        DesktopLow = 4,
        Desktop = 8,
        AnyTablet = 3,
        AnyDesktop = 12
    };
    enum class BatteryMode { MaximizePerformance, MaximizeBatteryLife };

    static GfxQuality Of(const DeviceProfile& device, BatteryMode mode);

    Platform CurrentPlatform = Platform::TabletLow;
    proto::DeviceTypes CurrentDevice = proto::DeviceTypes::Tablet;
    std::string PresetName;  // "" for unknown device models
    BatteryMode CurrentBatteryMode = BatteryMode::MaximizePerformance;
    int ScreenArea = 0;  // the diagonal of the screen in inches

    Level ShieldMesh = Level::High, DynamicShield = Level::High;
    Level FxEvents = Level::High, FxWorldEvents = Level::High, FxObjects = Level::High;
    Level MemoryLevel = Level::High;
    float MinSpriteScreenSize = 0;  // in pixels; smaller sprites aren't drawn
    // relative to the screen: 0.5 means half the width and half the height
    float ScreenResolutionMultiplier = 1;
    float FontSizeMultiplier = 1, BackdropSizeMultiplier = 1, ExtaMinZoomMultiplier = 1;
    int MaxShaderLod = 1000;
    // the pictures for postprocessing are smaller than the screen by this factor; 0 turns postprocessing off
    int PostprocessingDivider = 0;
    bool ExtraGangMembers = false;
    // How often layers of the scene are drawn again, by their priority: 1 is every frame, 2 every second frame.
    int ViewportRefreshHigh = 1, ViewportRefreshMedium = 1, ViewportRefreshLow = 1;
    int NewTrailQuadRate = 3;
    int TargetFramerate = 30, SyncCount = 1, Antialiasing = 0;
};

// The graphics quality of this device. All effects are on until `UpdateBatteryMode` is first called. Main thread.
class GfxQualitySettings : public Singleton<GfxQualitySettings>, public GfxQuality {
public:
    GfxQualitySettings();
    // Chooses the quality for this device and applies it. Call this once the window is open, and again when the battery
    // becomes low or has been charged.
    void UpdateBatteryMode(BatteryMode mode);
    void ApplySettings() const;
    void ToggleFps();  // for developers: changes between 30 and 60 frames per second

    // The steps in which the quality is lowered while the device is too slow.
    enum class Detail { FULL, PLAIN_EDGES, FEWER_PIXELS };
    Detail GetDetail() const { return mDetail; }
    void SetDetail(Detail detail);

    bool IsAnyTabletPlatform() const { return Has(Platform::AnyTablet); }
    bool IsAnyDesktopPlatform() const { return Has(Platform::AnyDesktop); }
    bool IsLowMemoryDevice() const { return MemoryLevel < Level::High; }
    Ref<ValueMap> QualitySettingsDictionary() const;  // the settings as named values, for error reports and analytics
private:
    Detail mDetail = Detail::FULL;
    bool Has(Platform mask) const { return static_cast<int>(CurrentPlatform) & static_cast<int>(mask); }
};

}  // namespace qd
