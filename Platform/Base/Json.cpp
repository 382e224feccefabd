#include "Platform/Base/Json.h"
#include "Platform/Base/Value.h"

namespace qd {

constexpr int DEEPEST_NESTING = 200;

namespace {
// Builds JSON values, and fails if they are nested too deeply. The library has no such limit. It calls itself for each
// level, so the stack would overflow.
struct LimitedBuilder : nlohmann::detail::json_sax_dom_parser<Json> {
    using Base = nlohmann::detail::json_sax_dom_parser<Json>;

    explicit LimitedBuilder(Json& json) : Base(json) {}

    bool start_object(size_t size) { return ++Depth <= DEEPEST_NESTING && Base::start_object(size); }

    bool end_object() { return --Depth, Base::end_object(); }

    bool start_array(size_t size) { return ++Depth <= DEEPEST_NESTING && Base::start_array(size); }

    bool end_array() { return --Depth, Base::end_array(); }

    int Depth = 0;
};
}  // namespace

bool ParseJson(std::string_view text, Json& json, std::string* problem) {
    json = nullptr;
    try {
        LimitedBuilder builder(json);
        if (Json::sax_parse(text, &builder, Json::input_format_t::json, true, true)) return true;
        if (problem) *problem = "nests deeper than " + ToText(DEEPEST_NESTING);
        return false;
    } catch (const Json::exception& error) {
        if (problem) {
            // The library's text looks like "[json.exception.parse_error.101] parse error at line 1, column 2: ...".
            // Removes the part in brackets.
            *problem = error.what();
            if (size_t end = problem->find("] "); end != problem->npos) problem->erase(0, end + 2);
        }
        return false;
    }
}

// Goes through `below` and all values inside it, and counts them until it reaches `value`. Returns false if `value`
// isn't there.
static bool CountValuesBefore(const Json& value, const Json& below, int& count) {
    if (&value == &below) return true;
    ++count;
    return below.is_structured()
        && std::ranges::any_of(below, [&](const Json& item) { return CountValuesBefore(value, item, count); });
}

namespace {
// An iterator over a text that counts the lines that the parser has read.
struct LineCounter {
    using iterator_category = std::input_iterator_tag;
    using value_type = char;
    using difference_type = std::ptrdiff_t;
    using pointer = const char*;
    using reference = const char&;

    const char& operator*() const { return *At; }

    LineCounter& operator++() {
        // The parser always reads one character ahead. Therefore a line only counts as read when the character after
        // its line break is read.
        if (std::exchange(*IsLineRead, *At == '\n')) ++*Line;
        ++At;
        return *this;
    }

    LineCounter operator++(int) {
        LineCounter before = *this;
        ++*this;
        return before;
    }

    bool operator==(const LineCounter& other) const { return At == other.At; }

    const char* At;
    int* Line;
    bool* IsLineRead;
};

// Stops the parser after the next `Left` values.
struct ValueCounter {
    bool Next() { return Left-- > 0; }

    bool null() { return Next(); }

    bool boolean(bool) { return Next(); }

    bool number_integer(int64_t) { return Next(); }

    bool number_unsigned(uint64_t) { return Next(); }

    bool number_float(double, const std::string&) { return Next(); }

    bool string(std::string&) { return Next(); }

    bool binary(Json::binary_t&) { return Next(); }

    bool start_object(size_t) { return Next(); }

    bool key(std::string&) { return true; }

    bool end_object() { return true; }

    bool start_array(size_t) { return Next(); }

    bool end_array() { return true; }

    bool parse_error(size_t, const std::string&, const Json::exception&) { return false; }

    int Left;
};
}  // namespace

int LineOf(const Json& value, const Json& document, std::string_view text) {
    ValueCounter counter{0};
    if (!CountValuesBefore(value, document, counter.Left)) return 0;
    int line = 1;
    bool isLineRead = false;
    Json::sax_parse(LineCounter{text.data(), &line, &isLineRead},
        LineCounter{text.data() + text.size(), &line, &isLineRead}, &counter, Json::input_format_t::json, true, true);
    return line;
}

std::string WriteJson(const Json& json) { return json.dump(-1, ' ', false, Json::error_handler_t::replace); }

Value ToValue(const Json& json) {
    switch (json.type()) {
        case Json::value_t::boolean: return json.get<bool>();
        case Json::value_t::number_integer:
            return json.get<int64_t>() == json.get<int>() ? Value(json.get<int>()) : Value(json.get<int64_t>());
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
            for (const auto& [name, item] : json.get_ref<const Json::object_t&>())
                map->Items.emplace_back(name, ToValue(item));
            return map;
        }
        default: return {};
    }
}

Json ToJson(const Value& value) {
    return std::visit(
        [&]<class V>(const V& held) -> Json {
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
        },
        value.Held());
}

}  // namespace qd
