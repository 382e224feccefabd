#include "LocalServer/World/Record.h"

namespace qd::server {

static constexpr std::pair<char, Value::Kind> KINDS[] = {{'b', Value::Kind::BOOL}, {'i', Value::Kind::INT},
    {'l', Value::Kind::LONG}, {'f', Value::Kind::FLOAT}, {'s', Value::Kind::TEXT}};

char LetterOf(const Value& value) {
    return std::ranges::find(KINDS, value.GetKind(), &std::pair<char, Value::Kind>::second)->first;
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

Json WriteWireValue(const Value& value) { return {std::string(1, LetterOf(value)), ToJson(value)}; }

}  // namespace qd::server
