#pragma once
#include "Platform/Base/Json.h"
#include "Platform/Base/Text.h"

namespace qd::server {

// A record names its fields once, in `Fields`, and is read and written by that list. What a document lacks keeps its
// value; lists and maps of records work, too.
//
//     struct Hand {
//         int Owner = 0;
//         std::string Work = {};
//         void Fields(auto& use) { use("owner", Owner), use("work", Work); }
//     };
//     Hand hand = ReadRecord<Hand>(json);
struct RecordReader {
    const Json& From;

    template <class T> void operator()(const char* key, T& value) const {
        if (const auto found = From.find(key); found != From.end()) Read(*found, value);
    }
    template <class T> static void Read(const Json& json, T& value) {
        if constexpr (requires(RecordReader& reader) { value.Fields(reader); }) {
            RecordReader reader{json};
            value.Fields(reader);
        } else if constexpr (requires { typename T::mapped_type; }) {
            value.clear();
            for (const auto& [name, one] : json.items()) {
                typename T::key_type key{};
                if (FromText(std::string_view(name), key)) Read(one, value[key]);
            }
        } else if constexpr (requires { value.emplace_back(); } && !std::same_as<T, std::string>) {
            value.clear();
            for (const Json& one : json) Read(one, value.emplace_back());
        } else json.get_to(value);
    }
};

struct RecordWriter {
    Json To = Json::object();

    template <class T> void operator()(const char* key, T& value) { To[key] = Write(value); }
    template <class T> static Json Write(T& value) {
        if constexpr (requires(RecordWriter& writer) { value.Fields(writer); }) {
            RecordWriter writer;
            value.Fields(writer);
            return std::move(writer.To);
        } else if constexpr (requires { typename T::mapped_type; }) {
            Json json = Json::object();
            for (auto& [key, one] : value) json[ToText(key)] = Write(one);
            return json;
        } else if constexpr (requires { value.emplace_back(); } && !std::same_as<T, std::string>) {
            Json json = Json::array();
            for (auto& one : value) json.push_back(Write(one));
            return json;
        } else return value;
    }
};

template <class T> T ReadRecord(const Json& json) {
    T record;
    RecordReader::Read(json, record);
    return record;
}
template <class T> Json WriteRecord(const T& record) { return RecordWriter::Write(const_cast<T&>(record)); }

}  // namespace qd::server
