#pragma once

namespace qd {

// Draws less while the battery is low. That is checked before each view is made, since it counts only for what is made
// afterwards.
class PowerSaving {
public:
    enum class Change { NONE, ON, OFF };
    static Change AdjustBatterySettings();
    static void CreateBatterySettingsNotification(Change change);  // to be called once the view is shown

    // for tests: a battery level above 0 and up to 1, which is used in place of the device's
    inline static float ForceBatteryLevel = -1;
};

}  // namespace qd
