#include "Tests/Game/Controllers/Social/SocialRecords.h"
#include "Tests/Support/Fuzz.h"

namespace qd {

FUZZ(SocialRecords) {
    const std::string_view text = TextOf(bytes);
    if (text.empty()) return;
    try {
        SOCIAL_RECORDS[static_cast<uint8_t>(text[0]) % std::size(SOCIAL_RECORDS)].Read(text.substr(1));
    } catch (const BadLine&) {  // the record was refused
    }
}

}  // namespace qd
