/*
 * Works out which data is to be replaced by other data on this device and hands the result to
 * `DataManager`. The lists are applied one after another, and a later entry replaces an earlier
 * one for the same original.
 */
#include "Game/Data/DataManagerOverridesParams.h"
#include "Lib/Core/Config.h"
#include "Lib/Core/Data/RealtimeParameters.h"
#include "Lib/Core/GfxQualitySettings.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

DESCRIBE_RECORD(DataManagerOverridesParams::OverrideItem)
DESCRIBE_RECORD(DataManagerOverridesParams::OverrideAllItem)
DESCRIBE(DataManagerOverridesParams)

std::map<std::string, std::string> DataManagerOverridesParams::GetOverrides() const {
    const GfxQualitySettings& device = GfxQualitySettings::Inst();
    log.Info("Calculating Overrides: ", EnumName(device.CurrentDevice));
    std::map<std::string, std::string> overrides;
    for (const OverrideAllItem& item : OverrideAll) overrides.insert_or_assign(item.Original, item.Override);
    if (device.IsAnyTabletPlatform())
        for (const OverrideItem& item : Overrides) {
            if (item.Original.empty()) continue;
            const bool isMobile = device.CurrentDevice == proto::DeviceTypes::Mobile;
            // The first choice that isn't empty wins, from the most specific to the most general.
            // On a `Mobile` device with `AndroidMobile` empty but `Android` and `Mobile` set,
            // `Android` is taken.
            for (const std::string* choice : {isMobile ? &item.AndroidMobile : &item.AndroidTablet, &item.Android,
                     isMobile ? &item.Mobile : &item.Tablet, &item.HandheldDevice}) {
                if (choice->empty()) continue;
                overrides.insert_or_assign(item.Original, *choice);
                break;
            }
        }
    // Comes last so that it wins over both lists above.
    if (Config::Inst().NO_SKULLS)
        for (const OverrideAllItem& item : SkullOverrides) overrides.insert_or_assign(item.Original, item.Override);
    return overrides;
}

void DataManagerOverridesParams::Apply() {
    const RealtimeParameters<DataManagerOverridesParams> params(RESOURCE);
    // If loading failed, this call leaves the overrides that were set before as they are.
    if (params.Data()) DataManager::Inst().SetDataOverrides(params.Data()->GetOverrides());
    else log.Error("Failed to load: ", RESOURCE);
}

}  // namespace qd
