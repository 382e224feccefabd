#pragma once

namespace qd {

// Draws less while the battery is low. Checked before each view is made, since all that is drawn is made anew then.
class PowerSaving {
public:
    enum class Change { NONE, ON, OFF };
    static Change AdjustBatterySettings();
    static void CreateBatterySettingsNotification(Change change);  // once the player sees the view

    // for tests: above 0, it stands in for the device's, from 0 to 1
    inline static float ForceBatteryLevel = -1;
};

}  // namespace qd
