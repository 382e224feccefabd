#pragma once

namespace qd {

// What the phone's app knows, once a run. First what it was built with and the servers don't say, before their document
// comes: it may need the key.
void ReadPhoneSettings();
// Then the services that count its starts, and the way to the store: it is needed before the servers may ask for a
// newer client.
void MeetPhone();

}  // namespace qd
