#include "Platform/Base/Text.h"
#include "Platform/Base/Call.h"
#include <cmath>
#include <cstdlib>
#include <cstring>
#include <cxxabi.h>
#include <fmt/format.h>
#include <limits>
#include <memory>

namespace qd {

std::string TypeName(const std::type_info& type) {
    std::unique_ptr<char, void (*)(void*)> name(abi::__cxa_demangle(type.name(), nullptr, nullptr, nullptr), std::free);
    std::string text = name ? name.get() : type.name();
    for (std::string_view room : {"qd::", "(anonymous namespace)::"})
        for (size_t at = text.find(room); at != text.npos; at = text.find(room)) text.erase(at, room.size());
    return text;
}

std::string ZelObject::TextForm() const { return TypeName(typeid(*this)); }

void AppendText(std::string& text, const ZelObject* object) {
    if (object) text += object->TextForm();
}

// A fast way to write most numbers. Returns false for a number that needs more than `digits` digits, or that is very
// small or large.
template <class F> static bool AppendShort(std::string& text, F value, int digits) {
    if (std::abs(value) < F(1e-4) || std::abs(value) >= F(1e7)) return false;
    char written[40];
    char* const end = std::to_chars(written, written + sizeof written, value, std::chars_format::fixed).ptr;
    char* const first = std::find_if(written, end, [](char c) { return c >= '1' && c <= '9'; });
    if (end - first - (std::find(first, end, '.') != end) > digits) return false;
    text.append(written, static_cast<size_t>(end - written));
    return true;
}

template <class F> static void AppendReal(std::string& text, F value, int digits) {
    if (std::isnan(value)) text += "NaN";
    else if (std::isinf(value)) text += value > 0 ? "Infinity" : "-Infinity";
    else if (value == 0) text += std::signbit(value) ? "-0" : "0";
    else if (!AppendShort(text, value, digits)) {
        char written[40];
        text.append(written, fmt::format_to_n(written, sizeof written, "{:.{}G}", value, digits).out);
    }
}

void AppendText(std::string& text, float value) { AppendReal(text, value, 7); }

void AppendText(std::string& text, double value) { AppendReal(text, value, 15); }

std::string FillPlaceholders(std::string_view pattern, std::span<const std::string_view> values) {
    constexpr size_t LONGEST = 24;
    std::string text;
    while (!pattern.empty()) {
        const size_t open = std::min(pattern.find('{'), pattern.size());
        text += pattern.substr(0, open);
        pattern.remove_prefix(open);
        const size_t close = pattern.substr(0, LONGEST).find('}');
        size_t index = 0;
        if (close != pattern.npos && FromText(pattern.substr(1, close - 1), index) && index < values.size()) {
            text += values[index];
            pattern.remove_prefix(close + 1);
        } else if (!pattern.empty()) {
            text += '{';
            pattern.remove_prefix(1);
        }
    }
    return text;
}

size_t Split(std::string_view text, char separator, std::span<std::string_view> pieces) {
    size_t count = 0;
    for (size_t start = 0, end = 0; end != text.npos; start = end + 1, ++count) {
        end = text.find(separator, start);
        if (count < pieces.size()) pieces[count] = text.substr(start, end - start);
    }
    return count;
}

std::vector<std::string_view> Split(std::string_view text, char separator) {
    std::vector<std::string_view> pieces(Split(text, separator, {}));
    Split(text, separator, pieces);
    return pieces;
}

template <class F> static bool RealFromText(std::string_view text, F& value) {
    F read = 0;
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), read);
    if (error != std::errc() || end != text.data() + text.size() || !std::isfinite(read)) return false;
    value = read;
    return true;
}

bool FromText(std::string_view text, float& value) { return RealFromText(text, value); }

bool FromText(std::string_view text, double& value) { return RealFromText(text, value); }

bool FromText(std::string_view text, bool& value) {
    if (EqualIgnoringCase(text, "true") || text == "1") return value = true, true;
    if (EqualIgnoringCase(text, "false") || text == "0") return value = false, true;
    return false;
}

template <class I> static I ToWhole(double value) {
    using Limits = std::numeric_limits<I>;
    if (std::isnan(value)) return 0;
    if (value <= static_cast<double>(Limits::min())) return Limits::min();
    if (value >= static_cast<double>(Limits::max())) return Limits::max();
    return static_cast<I>(value);
}

size_t FindIgnoringCase(std::string_view text, std::string_view part) {
    auto small = [](char c) { return c >= 'A' && c <= 'Z' ? static_cast<char>(c + 'a' - 'A') : c; };
    const auto found = std::ranges::search(text, part, {}, small, small);
    return found.empty() && !part.empty() ? text.npos : static_cast<size_t>(found.begin() - text.begin());
}

int ToInt(double value) { return ToWhole<int>(value); }

int64_t ToLong(double value) { return ToWhole<int64_t>(value); }

// ---- UTF-8 ----

// Returns the first character of the text and its length in bytes. The length is 0 if the bytes aren't valid UTF-8.
static std::pair<char32_t, size_t> Decode(std::string_view text) {
    const auto first = static_cast<unsigned char>(text[0]);
    if (first < 0x80) return {first, 1};
    size_t length = 2;
    char32_t least = 0x80;  // the smallest character that needs this length
    if (first >= 0xF0) {
        length = 4;
        least = 0x10000;
    } else if (first >= 0xE0) {
        length = 3;
        least = 0x800;
    }
    if (first < 0xC2 || first > 0xF4 || text.size() < length) return {0, 0};
    char32_t character = first & (0xFF >> (length + 1));
    for (size_t i = 1; i < length; ++i) {
        const auto next = static_cast<unsigned char>(text[i]);
        if ((next & 0xC0) != 0x80) return {0, 0};
        character = character << 6 | (next & 0x3F);
    }
    if (character < least || character > 0x10FFFF || (character >= 0xD800 && character < 0xE000)) return {0, 0};
    return {character, length};
}

char32_t NextLongCharacter(std::string_view& rest) {
    auto [character, length] = Decode(rest);
    rest.remove_prefix(length ? length : 1);
    return length ? character : 0xFFFD;
}

bool IsUtf8(std::string_view text) {
    while (!text.empty()) {
        uint64_t eight = ~0ull;  // checks eight bytes at once whether they are ASCII
        if (text.size() >= 8) std::memcpy(&eight, text.data(), 8);
        if (!(eight & 0x8080808080808080)) {
            text.remove_prefix(8);
            continue;
        }
        const size_t length = Decode(text).second;
        if (!length) return false;
        text.remove_prefix(length);
    }
    return true;
}

size_t Utf16Length(std::string_view text) {
    size_t units = 0;
    while (!text.empty()) units += NextCharacter(text) > 0xFFFF ? 2 : 1;
    return units;
}

std::string_view Utf16Prefix(std::string_view text, size_t units) {
    std::string_view rest = text;
    while (!rest.empty()) {
        std::string_view next = rest;
        const size_t width = NextCharacter(next) > 0xFFFF ? 2 : 1;
        if (width > units) break;
        units -= width;
        rest = next;
    }
    return text.substr(0, text.size() - rest.size());
}

void AppendCharacter(std::string& text, char32_t character) {
    auto add = [&](char32_t byte) { text += static_cast<char>(byte); };
    if (character > 0x10FFFF || (character >= 0xD800 && character < 0xE000)) character = 0xFFFD;
    if (character < 0x80) return add(character);
    if (character >= 0x10000) {
        add(0xF0 | character >> 18);
        add(0x80 | (character >> 12 & 0x3F));
    } else if (character >= 0x800) add(0xE0 | character >> 12);
    if (character >= 0x800) add(0x80 | (character >> 6 & 0x3F));
    else add(0xC0 | character >> 6);
    add(0x80 | (character & 0x3F));
}

bool IsNameBefore(std::string_view a, std::string_view b) {
    const auto takeNumber = [](std::string_view& rest) {
        size_t length = 0;
        while (length < rest.size() && rest[length] >= '0' && rest[length] <= '9') ++length;
        std::string_view digits = rest.substr(0, length);
        rest.remove_prefix(length);
        digits.remove_prefix(std::min(digits.find_first_not_of('0'), digits.size()));
        return digits;
    };
    const auto isDigit = [](std::string_view text) { return text.front() >= '0' && text.front() <= '9'; };
    while (!a.empty() && !b.empty()) {
        if (isDigit(a) && isDigit(b)) {
            const std::string_view x = takeNumber(a), y = takeNumber(b);
            if (x.size() != y.size()) return x.size() < y.size();
            if (x != y) return x < y;
        } else {
            if (a.front() != b.front())
                return static_cast<unsigned char>(a.front()) < static_cast<unsigned char>(b.front());
            a.remove_prefix(1);
            b.remove_prefix(1);
        }
    }
    return a.empty() && !b.empty();
}

std::string CallText(const std::string& target, std::string_view method, size_t results, std::string_view values) {
    std::string all;
    for (size_t i = 0; i < results; ++i) all += ",?";
    all += values;
    std::string text = target + ":";
    text += method;
    text += "(";
    if (!all.empty()) text.append(all, 1);
    return text += ")";
}

}  // namespace qd
