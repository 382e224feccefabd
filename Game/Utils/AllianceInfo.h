#pragma once
#include "Platform/Base/Text.h"

namespace qd {

// An alliance as the server writes it in its messages: "ID:TAG" or "ID:TAG:NAME". A `LineTable` can read it as one
// parameter of a method.
struct AllianceInfo {
    static constexpr std::string_view NONE = "0";
    std::string Id{NONE}, Tag{NONE}, Name = {};

    bool Exists() const { return !Id.empty() && Id != NONE; }
    // Returns a player's name with the tag of their alliance before it, such as "[TAG] Ann Lee". Servers write blanks
    // in names as "_". Players may have typed placeholders in both texts, so show the result with `SetPlainText`.
    std::string Before(std::string_view player) const {
        std::string name(player);
        std::ranges::replace(name, '_', ' ');
        return Tag.empty() || Tag == NONE ? name : "[" + Tag + "] " + name;
    }
};
inline bool FromText(std::string_view text, AllianceInfo& value) {
    const size_t tag = text.find(':');
    if (tag == text.npos) return false;
    const size_t name = text.find(':', tag + 1);
    value.Id = text.substr(0, tag);
    value.Tag = text.substr(tag + 1, name == text.npos ? name : name - tag - 1);
    value.Name = name == text.npos ? std::string_view() : text.substr(name + 1);
    return true;
}

}  // namespace qd
