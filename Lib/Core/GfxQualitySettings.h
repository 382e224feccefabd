#pragma once
#include "Lib/Core/Singleton.h"
#include "Platform/Base/Value.h"
#include "Platform/Device/Device.h"
#include "QDProto/Enumerations.h"

namespace qd {

// How much a device can draw. This follows from its model and from the size and density of its screen.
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
    std::string PresetName;  // empty for unknown models
    BatteryMode CurrentBatteryMode = BatteryMode::MaximizePerformance;
    int ScreenArea = 0;  // the diagonal of the screen in inches

    Level ShieldMesh = Level::High, DynamicShield = Level::High;
    Level FxEvents = Level::High, FxWorldEvents = Level::High, FxObjects = Level::High;
    Level MemoryLevel = Level::High;
    float MinSpriteScreenSize = 0;  // pixels; what is smaller isn't drawn
    // the part of the screen's resolution that is drawn, for each side: at 0.5 half the width and half the height
    float ScreenResolutionMultiplier = 1;
    float FontSizeMultiplier = 1, BackdropSizeMultiplier = 1, ExtaMinZoomMultiplier = 1;
    int MaxShaderLod = 1000;
    int PostprocessingDivider = 0;  // 0: there is no postprocessing
    bool ExtraGangMembers = false;
    // for each priority of layers: one frame in so many draws the layer anew
    int ViewportRefreshHigh = 1, ViewportRefreshMedium = 1, ViewportRefreshLow = 1;
    int NewTrailQuadRate = 3;
    int TargetFramerate = 30, SyncCount = 1, Antialiasing = 0;
};

// The quality settings of this device. Before the device is measured, they are those of a tablet that can do
// everything. Main thread.
class GfxQualitySettings : public Singleton<GfxQualitySettings>, public GfxQuality {
public:
    GfxQualitySettings();
    // Measures the device and applies the result. Call it once a window is open, and whenever the battery becomes low
    // or is charged again.
    void UpdateBatteryMode(BatteryMode mode);
    void ApplySettings() const;
    void ToggleFps();  // between 30 and 60, for developers

    // The steps by which the quality is lowered while the device can't draw its frames in time.
    enum class Detail { FULL, PLAIN_EDGES, FEWER_PIXELS };
    Detail GetDetail() const { return mDetail; }
    void SetDetail(Detail detail);  // changes the quality at once

    bool IsAnyTabletPlatform() const { return Has(Platform::AnyTablet); }
    bool IsAnyDesktopPlatform() const { return Has(Platform::AnyDesktop); }
    bool IsLowMemoryDevice() const { return MemoryLevel < Level::High; }
    Ref<ValueMap> QualitySettingsDictionary() const;  // for reports, which get it through `Services::QualitySettings`
private:
    Detail mDetail = Detail::FULL;
    bool Has(Platform mask) const { return static_cast<int>(CurrentPlatform) & static_cast<int>(mask); }
};

}  // namespace qd
