#pragma once
#include <string_view>

namespace qd {

// Handles the server's messages about the coin store. "bc" opens the store. "ctc", "cct" and "bcc" end a purchase and
// close the store.
void ResponseOnCoinStoreEvent(std::string_view objectId, std::string_view code);

}  // namespace qd
