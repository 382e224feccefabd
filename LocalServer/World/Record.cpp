#include "LocalServer/World/Record.h"
#include <charconv>
#include <cmath>

namespace qd::server {

static constexpr std::pair<char, Value::Kind> KINDS[] = {{'b', Value::Kind::BOOL}, {'i', Value::Kind::INT},
    {'l', Value::Kind::LONG}, {'f', Value::Kind::FLOAT}, {'f', Value::Kind::DOUBLE}};

char LetterOf(const Value& value) {
    const auto* kind = std::ranges::find(KINDS, value.GetKind(), &std::pair<char, Value::Kind>::second);
    return kind == std::end(KINDS) ? 's' : kind->first;  // an empty value travels as an empty text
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

void AppendWireValue(std::string& to, const Value& value) {
    ((to += "[\"") += LetterOf(value)) += "\",";
    std::visit(
        [&]<class V>(const V& held) {
            if constexpr (requires { AppendJson(to, held); }) AppendJson(to, held);
            else AppendJson(to, std::string_view());
        },
        value.Held());
    to += ']';
}

void AppendJson(std::string& to, std::string_view text) {
    const auto isPlain = [](char letter) { return letter >= ' ' && letter <= '~' && letter != '"' && letter != '\\'; };
    if (std::ranges::all_of(text, isPlain)) ((to += '"') += text) += '"';
    else to += WriteJson(text);
}

void AppendJson(std::string& to, double number) {
    char digits[32];
    const std::string_view text(
        digits, std::to_chars(digits, digits + sizeof digits, std::isfinite(number) ? number : 0).ptr);
    to += text;
    if (text.find_first_of(".e") == text.npos) to += ".0";  // else it is read as another kind
}

}  // namespace qd::server
