#pragma once

namespace qd {

// Reads the settings with which the phone's app was built. Once a run, before the servers' configuration is read: that
// may need the key.
void ReadPhoneSettings();
// Starts the services that count launches, and reads the store's address. Before the servers are asked, which may want
// a newer client.
void MeetPhone();

}  // namespace qd
