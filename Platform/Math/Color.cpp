/*
 * Converts colours between floats, bytes and hexadecimal text; the float versions of reading and
 * writing go through `Color32`, so they have its precision of 8 bits.
 */
#include "Platform/Math/Color.h"
#include "Platform/Base/Json.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

// Rounds to the nearest byte: 0.2 gives 51. The comparison is also false for NaN, which becomes 0.
static uint8_t ToByte(float part) {
    return static_cast<uint8_t>(std::lrint(part > 0 ? std::min(part, 1.0f) * 255 : 0.0f));
}

Color32::Color32(const Color& color) : Color32(ToByte(color.r), ToByte(color.g), ToByte(color.b), ToByte(color.a)) {}

bool FromText(std::string_view text, Color32& color) {
    if (!text.starts_with('#')) return false;
    text.remove_prefix(1);
    // Other lengths count as two digits per channel and are checked in the next line, which
    // refuses five digits, for example.
    const size_t digits = text.size() == 3 || text.size() == 4 ? 1 : 2;  // per channel
    if (text.size() != 3 * digits && text.size() != 4 * digits) return false;
    // The opacity stays 255 if the text has only three channels.
    uint8_t parts[4] = {0, 0, 0, 255};
    for (size_t i = 0; i * digits < text.size(); ++i) {
        const char* begin = text.data() + i * digits;
        // Parsing must reach the end of the channel, so "1G" fails although it begins with a
        // digit.
        if (std::from_chars(begin, begin + digits, parts[i], 16).ptr != begin + digits) return false;
        // Doubles the digit: 8 becomes 8 * 17 = 136, which is 0x88.
        if (digits == 1) parts[i] = static_cast<uint8_t>(parts[i] * 17);
    }
    color = {parts[0], parts[1], parts[2], parts[3]};
    return true;
}

bool FromText(std::string_view text, Color& color) {
    Color32 bytes;
    if (!FromText(text, bytes)) return false;
    color = bytes;
    return true;
}

void AppendText(std::string& text, const Color32& color) {
    text += '#';
    for (uint8_t part : {color.r, color.g, color.b, color.a})
        (text += "0123456789ABCDEF"[part >> 4]) += "0123456789ABCDEF"[part & 15];
}

void AppendText(std::string& text, const Color& color) { AppendText(text, Color32(color)); }

template <class C> static bool ReadColor(C& field, const Json& json, Reading& reading) {
    return (json.is_string() && FromText(json.get_ref<const std::string&>(), field))
        || Expected("a colour such as \"#FFB659\"", json, reading);
}

bool ReadValue(Color32& field, const Json& json, Reading& reading) { return ReadColor(field, json, reading); }

bool ReadValue(Color& field, const Json& json, Reading& reading) { return ReadColor(field, json, reading); }

}  // namespace qd
