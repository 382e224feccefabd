#pragma once
#include <string_view>

namespace qd {

// What the server says of the coin store: "bc" opens it, "ctc", "cct" and "bcc" end a purchase and close it.
void ResponseOnCoinStoreEvent(std::string_view objectId, std::string_view code);

}  // namespace qd
