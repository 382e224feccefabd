#pragma once
#include "Lib/Engine/Graphics/EntityParams.h"
#include <map>

namespace qd {

// Files that replace others on some devices or in some countries. Read once, at start-up.
class DataManagerOverridesParams : public ParamsBase {
    DESCRIBED(DataManagerOverridesParams, ParamsBase)
public:
    static constexpr std::string_view RESOURCE = "GameAssets/Settings/PlatformOverrides/DataManagerOverrides";
    struct OverrideAllItem {
        DESCRIBED_RECORD(OverrideAllItem)
        FIELD(std::string, Original);
        FIELD(std::string, Override);
        DESCRIBED_END
    };
    // The files that can replace the file `Original`, each on one kind of device. If several fit the device, the most
    // specific one is used.
    struct OverrideItem {
        DESCRIBED_RECORD(OverrideItem)
        FIELD(std::string, Original);
        FIELD(std::string, PC);
        FIELD(std::string, Webplayer);
        FIELD(std::string, Standalone);
        FIELD(std::string, HandheldDevice);
        FIELD(std::string, Mobile);
        FIELD(std::string, AndroidMobile);
        FIELD(std::string, IOSMobile);
        FIELD(std::string, Tablet);
        FIELD(std::string, AndroidTablet);
        FIELD(std::string, IOSTablet);
        FIELD(std::string, Android);
        FIELD(std::string, IOS);
        DESCRIBED_END
    };
    FIELD(std::vector<OverrideItem>, Overrides);
    FIELD(std::vector<OverrideAllItem>, OverrideAll);
    // For countries where skulls may not be shown. These come before all other overrides of the same file.
    FIELD(std::vector<OverrideAllItem>, SkullOverrides);
    DESCRIBED_END

    std::map<std::string, std::string> GetOverrides() const;
    static void Apply();  // makes the data manager load the other files from now on
private:
    static constexpr Logger log = Log::GetLoggerForClass<DataManagerOverridesParams>();
};

}  // namespace qd
