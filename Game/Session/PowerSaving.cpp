#include "Game/Session/PowerSaving.h"
#include "Game/Comms/Phone/QDAndroidBridge.h"
#include "Game/Controllers/HUDNotificationManager.h"
#include "Lib/Core/GfxQualitySettings.h"
#include "Lib/Engine/ClientSettings/ClientSettingsManager.h"
#include "Lib/Engine/GameData/Context.h"

namespace qd {

static constexpr Logger batteryLog("PowerSaving");

PowerSaving::Change PowerSaving::AdjustBatterySettings() {
    using enum GfxQuality::BatteryMode;
    const float level = ForceBatteryLevel > 0 ? ForceBatteryLevel : QDAndroidBridge::GetBatteryLevel();
    const float limit = std::clamp(
        ClientSettingsManager::Inst().GetSettingOrElse("interface.powersavingkickinvalue", 0.05f), 0.0f, 1.0f);
    const auto mode = limit > level ? MaximizeBatteryLife : MaximizePerformance;
    batteryLog.Info("Battery Level: ", level, ", BatterySavingModeLimit: ", limit, ", battery mode: ", mode);
    if (GfxQualitySettings::Inst().CurrentBatteryMode == mode) return Change::NONE;
    GfxQualitySettings::Inst().UpdateBatteryMode(mode);
    return mode == MaximizeBatteryLife ? Change::ON : Change::OFF;
}

void PowerSaving::CreateBatterySettingsNotification(Change change) {
    constexpr std::string_view SCRIPT_ID = "powersetting";
    if (change == Change::NONE) return;
    const bool isOn = change == Change::ON;
    HUDNotificationManager::EndNotices(SCRIPT_ID);  // the last notice said the opposite of the new one
    const Context& texts = Context::Root();
    HUDNotificationManager::Notify({.NoteType = isOn ? "PowerSavingOn" : "PowerSavingOff",
        .ScriptId = std::string(SCRIPT_ID),
        .Message = texts.Process("[/s.low_power_setting]"),
        .MessageTarget = texts.Process(isOn ? "[/s.low_power_enter]" : "[/s.low_power_exit]"),
        .Priority = 0,
        .GameModes = "Base,Sector,Planet,Combat,BaseCombat",
        .AutoDismiss = false,
        .AlwaysShows = true});
}

}  // namespace qd
