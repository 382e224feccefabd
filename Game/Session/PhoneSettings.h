#pragma once

namespace qd {

// Reads the settings with which the phone's app was built. Call it once, before the servers' configuration is read: a
// key from these settings may be needed to decrypt it.
void ReadPhoneSettings();
// Starts the services that count launches, and reads the address of the app's store. Call it before `ServerCheck`,
// which may open the store if there is a newer client.
void StartPhoneServices();

}  // namespace qd
