#pragma once
#include "Platform/Base/Json.h"
#include "Platform/Base/Text.h"
#include "Platform/Base/Value.h"

namespace qd::server {

// The wire's letter for each kind of value, and a value behind its letter: ["i", 5].
char LetterOf(const Value& value);
Value ReadWireValue(const Json& json);
void AppendWireValue(std::string& to, const Value& value);

void AppendJson(std::string& to, std::string_view text);
void AppendFieldName(std::string& to, std::string_view name, bool isFirst);  // of plain letters
void AppendJson(std::string& to, double number);
template <std::integral I> void AppendJson(std::string& to, I number) {
    if constexpr (std::same_as<I, bool>) to += number ? "true" : "false";
    else AppendText(to, number);
}

// A record names its fields once, in `Fields`, and is read and written by that list. What a document lacks keeps its
// value; lists and maps of records work, too.
//
//     struct Hand {
//         int Owner = 0;
//         std::string Work = {};
//         void Fields(auto& use) { use("owner", Owner), use("work", Work); }
//     };
//     Hand hand = ReadRecord<Hand>(json);
//
// `use.Must("owner", Owner)` refuses a document without it. `use.Rare("work", Work)` isn't written as long as there is
// nothing in it: for what many records have, and few of them use.
//
// Earlier files have some records as lists: their values stand in the order of the fields, so that new ones belong at
// the end.
struct RecordReader {
    const Json& From;
    size_t Place = 0;  // in such a list

    template <class T> bool operator()(const char* key, T& value) {
        const Json* found = Find(key);
        if (found) Read(*found, value);
        return found;
    }
    template <class T> void Must(const char* key, T& value) {
        if (!(*this)(key, value)) throw std::runtime_error(std::string("it has no \"") + key + "\"");
    }
    template <class T> void Rare(const char* key, T& value) {
        if (!(*this)(key, value)) value = T();
    }
    template <class T> static void Read(const Json& json, T& value) {
        if constexpr (requires(RecordReader& reader) { value.Fields(reader); }) {
            RecordReader reader{json};
            value.Fields(reader);
        } else if constexpr (std::same_as<T, Value>) value = ReadWireValue(json);
        else if constexpr (requires { typename T::mapped_type; }) {
            value.clear();
            for (const auto& [name, one] : json.items()) {
                typename T::key_type key{};
                if (FromText(std::string_view(name), key)) Read(one, value[key]);
            }
        } else if constexpr (requires { value.first; }) Read(json.at(0), value.first), Read(json.at(1), value.second);
        else if constexpr (requires { value.emplace_back(); } && !std::same_as<T, std::string>) {
            value.clear();
            if constexpr (requires { value.emplace_back().first = std::string(); })  // what has names may be an object
                if (json.is_object()) {
                    for (const auto& [name, one] : json.items()) {
                        auto& named = value.emplace_back();
                        named.first = name;
                        Read(one, named.second);
                    }
                    return;
                }
            for (const Json& one : json) Read(one, value.emplace_back());
        } else json.get_to(value);
    }
private:
    const Json* Find(const char* key) {
        if (From.is_array()) return Place < From.size() ? &From[Place++] : nullptr;
        const auto found = From.find(key);
        return found == From.end() ? nullptr : &*found;
    }
};

// Writes the text itself: all that a player has is written after each of their orders, and a tree of it takes ten times
// as long.
struct RecordWriter {
    std::string& To;
    bool IsFirst = true;

    template <class T> void operator()(std::string_view key, T& value) {
        AppendFieldName(To, key, std::exchange(IsFirst, false));
        Write(To, value);
    }
    template <class T> void Must(std::string_view key, T& value) { (*this)(key, value); }
    template <class T> void Rare(std::string_view key, T& value) {
        if (value != T()) (*this)(key, value);
    }
    template <class T> static void Write(std::string& to, T& value) {
        bool isFirst = true;
        if constexpr (requires(RecordWriter& writer) { value.Fields(writer); }) {
            to += '{';
            RecordWriter writer{to};
            value.Fields(writer);
            to += '}';
        } else if constexpr (std::same_as<T, Value>) AppendWireValue(to, value);
        else if constexpr (requires { typename T::mapped_type; }) {
            to += '{';
            for (auto& [key, one] : value) {
                AppendName(to, ToText(key), isFirst);
                Write(to, one);
            }
            to += '}';
        } else if constexpr (requires { value.first; }) {
            to += '[';
            Write(to, value.first);
            to += ',';
            Write(to, value.second);
            to += ']';
        } else if constexpr (std::ranges::range<T> && !std::same_as<T, std::string>) {
            to += '[';
            for (auto& one : value) {
                if constexpr (requires { one.IsKept(); })
                    if (!one.IsKept()) continue;
                if (!std::exchange(isFirst, false)) to += ',';
                Write(to, one);
            }
            to += ']';
        } else AppendJson(to, value);
    }
private:
    static void AppendName(std::string& to, std::string_view name, bool& isFirst) {
        if (!std::exchange(isFirst, false)) to += ',';
        AppendJson(to, name);
        to += ':';
    }
};

template <class T> T ReadRecord(const Json& json) {
    T record;
    RecordReader::Read(json, record);
    return record;
}
template <class T> std::string WriteRecord(const T& record) {  // as JSON
    std::string text;
    RecordWriter::Write(text, const_cast<T&>(record));
    return text;
}

}  // namespace qd::server
