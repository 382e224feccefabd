/*
 * Turns texts into bools, vectors and enumeration values for the `Cast` template, which picks the
 * function by the target type. Letter case and surrounding spaces don't matter for bools and
 * enumeration names, and text that matches none of the expected words ends in an `Error`.
 */
#include "Lib/Core/Process/Casts.h"
#include "Lib/Core/Logger.h"

namespace qd {

static bool IsSameWord(std::string_view a, std::string_view b) {
    auto small = [](char letter) { return letter >= 'A' && letter <= 'Z' ? static_cast<char>(letter + 32) : letter; };
    return std::ranges::equal(a, b, {}, small, small);
}

bool Casts::BoolFromText(std::string_view text) {
    if (IsSameWord(Trimmed(text), "true")) return true;
    if (IsSameWord(Trimmed(text), "false")) return false;
    throw Error("Expected True or False, got \"" + std::string(text) + "\"");
}

Vector2 Casts::VectorFromText(std::string_view text) {
    std::string_view parts[2];
    const size_t count = Split(text, ',', parts);
    DebugUtils::Assert(count == 2, "Expected x,y: ", text);
    return {NumberOf<float>(parts[0]), NumberOf<float>(parts[1])};
}

int64_t Casts::EnumFromText(std::string_view text, int first, std::span<const std::string_view> names) {
    const std::string_view whole = Trimmed(text);
    // A sign or digit at the start means a number, which skips the names and so needn't belong to
    // one.
    if (!whole.empty() && (whole[0] == '-' || whole[0] == '+' || (whole[0] >= '0' && whole[0] <= '9')))
        return NumberOf<int64_t>(whole);
    int64_t value = 0;
    for (std::string_view word : Split(whole, ',')) {
        word = Trimmed(word);
        const auto name = std::ranges::find_if(
            names, [&](std::string_view each) { return !each.empty() && IsSameWord(each, word); });
        if (name == names.end()) throw Error("\"" + std::string(word) + "\" is none of the expected names");
        // With `first` 1, the second and fourth names give 2 | 4 = 6.
        value |= first + (name - names.begin());
    }
    return value;
}

}  // namespace qd
