#pragma once

namespace qd {

// Lowers the drawing quality while the battery is low. The battery is checked before each view is created, as the
// setting only affects objects that are created later.
class PowerSaving {
public:
    enum class Change { NONE, ON, OFF };
    static Change AdjustBatterySettings();
    static void CreateBatterySettingsNotification(Change change);  // call it once the view is visible

    // For tests: a battery level above 0 and up to 1, which replaces the device's level.
    inline static float ForceBatteryLevel = -1;
};

}  // namespace qd
