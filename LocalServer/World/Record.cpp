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

// Short texts are put together beside `to`, which then grows once.
void AppendJson(std::string& to, std::string_view text) {
    const auto isPlain = [](char letter) { return letter >= ' ' && letter <= '~' && letter != '"' && letter != '\\'; };
    if (!std::ranges::all_of(text, isPlain)) return void(to += WriteJson(text));
    std::array<char, 64> whole;
    if (text.size() + 2 > whole.size()) return void(((to += '"') += text) += '"');
    whole[0] = '"';
    *std::ranges::copy(text, whole.data() + 1).out = '"';
    to.append(whole.data(), text.size() + 2);
}

void AppendFieldName(std::string& to, std::string_view name, bool isFirst) {
    std::array<char, 64> whole = {',', '"'};
    if (name.size() + 4 > whole.size()) return void((((to += isFirst ? "\"" : ",\"") += name) += "\":"));
    char* const end = std::ranges::copy(name, whole.data() + 2).out;
    end[0] = '"';
    end[1] = ':';
    to.append(whole.data() + isFirst, end + 2);
}

void AppendJson(std::string& to, double number) {
    char digits[32];
    const std::string_view text(
        digits, std::to_chars(digits, digits + sizeof digits, std::isfinite(number) ? number : 0).ptr);
    to += text;
    if (text.find_first_of(".e") == text.npos) to += ".0";  // else it is read as another kind
}

}  // namespace qd::server
