#include "Platform/Base/Json.h"
#include "Platform/Base/Value.h"

namespace qd {

constexpr int DEEPEST_NESTING = 200;

bool ParseJson(std::string_view text, Json& json, std::string* problem) {
    int deepest = 0, depth = 0;
    bool isText = false;
    for (size_t i = 0; i < text.size(); ++i) {          // the parser itself has no limit
        if (isText) {
            if (text[i] == '\\') ++i;
            else if (text[i] == '"') isText = false;
        } else if (text[i] == '"') isText = true;
        else if (text[i] == '{' || text[i] == '[') deepest = std::max(deepest, ++depth);
        else if (text[i] == '}' || text[i] == ']') --depth;
    }
    if (deepest > DEEPEST_NESTING) {
        if (problem) *problem = "nests deeper than " + ToText(DEEPEST_NESTING);
        return false;
    }
    try {
        json = Json::parse(text, nullptr, true, true);
        return true;
    } catch (const Json::exception& error) {
        if (problem) {
            *problem = error.what();                    // "[json.exception.parse_error.101] parse error at line 1, column 2: ..."
            if (size_t end = problem->find("] "); end != problem->npos) problem->erase(0, end + 2);
        }
        return false;
    }
}

std::string WriteJson(const Json& json) { return json.dump(-1, ' ', false, Json::error_handler_t::replace); }

Value ToValue(const Json& json) {
    switch (json.type()) {
        case Json::value_t::boolean: return json.get<bool>();
        case Json::value_t::number_integer: return json.get<int64_t>() == json.get<int>() ? Value(json.get<int>()) : Value(json.get<int64_t>());
        case Json::value_t::number_unsigned: return Value(json.get<uint64_t>());
        case Json::value_t::number_float: return json.get<double>();
        case Json::value_t::string: return std::string_view(json.get_ref<const std::string&>());
        case Json::value_t::array: {
            auto list = New<ValueList>();
            for (const Json& item : json) list->Items.push_back(ToValue(item));
            return list;
        }
        case Json::value_t::object: {
            auto map = New<ValueMap>();
            for (const auto& [name, item] : json.get_ref<const Json::object_t&>()) map->Items.emplace_back(name, ToValue(item));
            return map;
        }
        default: return {};
    }
}

Json ToJson(const Value& value) {
    return std::visit([&]<class V>(const V& held) -> Json {
        if constexpr (std::same_as<V, std::monostate>) return nullptr;
        else if constexpr (!std::same_as<V, Ref<ZelObject>>) return held;
        else if (auto* map = value.Object<ValueMap>()) {
            Json json = Json::object();
            for (const auto& [name, item] : map->Items) json[name] = ToJson(item);
            return json;
        } else if (auto* list = value.Object<ValueList>()) {
            Json json = Json::array();
            for (const Value& item : list->Items) json.push_back(ToJson(item));
            return json;
        } else return ToText(held);
    }, value.Held());
}

}  // namespace qd
