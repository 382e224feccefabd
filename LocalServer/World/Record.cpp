#include "LocalServer/World/Record.h"
#include <charconv>
#include <cmath>

namespace qd::server {

static constexpr std::pair<char, Value::Kind> KINDS[] = {{'b', Value::Kind::BOOL}, {'i', Value::Kind::INT},
    {'l', Value::Kind::LONG}, {'f', Value::Kind::FLOAT}, {'f', Value::Kind::DOUBLE}};

char LetterOf(const Value& value) {
    const auto* kind = std::ranges::find(KINDS, value.GetKind(), &std::pair<char, Value::Kind>::second);
    return kind == std::end(KINDS) ? 's' : kind->first;  // an empty value is sent as an empty text
}

Value ReadWireValue(const Json& json) {
    const Json& value = json.at(1);
    switch (json.at(0).get_ref<const std::string&>().at(0)) {
        case 'b': return value.get<bool>();
        case 'i': return value.get<int>();
        case 'l': return Value(value.get<int64_t>());
        case 'f': return value.get<float>();
        case 's': return value.get<std::string>();
        default: throw std::runtime_error("there is no such kind of value: " + json.dump());
    }
}

void RecordText::AddWireValue(const Value& value) {
    char* const to = Room(5);
    to[0] = '[', to[1] = '"', to[2] = LetterOf(value), to[3] = '"', to[4] = ',';
    mSize += 5;
    std::visit(
        [&]<class V>(const V& held) {
            if constexpr (std::is_arithmetic_v<V> || std::same_as<V, std::string>) Add(held);
            else Add(std::string_view());
        },
        value.Held());
    Close(']');
}

void RecordText::Add(std::string_view text) {
    char* to = Room(text.size() + 3);
    *to++ = '"';
    for (char letter : text) {
        if (letter < ' ' || letter > '~' || letter == '"' || letter == '\\') return AddPlain(WriteJson(text));
        *to++ = letter;
    }
    *to = '"';
    EndAt(to + 1);
}

void RecordText::Add(double number) {
    char* const to = Room(32);
    char* end = std::to_chars(to, to + 30, std::isfinite(number) ? number : 0).ptr;
    // Without ".0", the number would be read as a whole number.
    if (std::string_view(to, end).find_first_of(".e") == std::string_view::npos) {
        *end++ = '.';
        *end++ = '0';
    }
    EndAt(end);
}

}  // namespace qd::server
