#include "Game/Session/BattleAddress.h"
#include <utility>

namespace qd {

// Returns the text before the sign and the text after it. Without the sign, the first part has the whole text.
static std::pair<std::string_view, std::string_view> SplitAt(std::string_view text, char sign) {
    const size_t at = text.find(sign);
    return at == text.npos ? std::pair(text, std::string_view()) : std::pair(text.substr(0, at), text.substr(at + 1));
}

BattleAddress BattleAddress::From(std::string_view text) {
    const auto [place, named] = text.find('#') == text.npos ? std::pair(std::string_view(), text) : SplitAt(text, '#');
    const auto [host, address] = SplitAt(SplitAt(place, ':').first, '/');
    const auto [id, pass] = SplitAt(named, '|');
    return {std::string(host), std::string(address), std::string(id), std::string(pass)};
}

}  // namespace qd
