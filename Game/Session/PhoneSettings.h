#pragma once

namespace qd {

// Reads the settings with which the phone's app was built. To be called once a run, before the servers' configuration
// is read, which may be encrypted with a key from these settings.
void ReadPhoneSettings();
// Starts the services that count launches, and reads the address of the app's store. To be called before `ServerCheck`,
// which may lead the player to the store for a newer client.
void MeetPhone();

}  // namespace qd
