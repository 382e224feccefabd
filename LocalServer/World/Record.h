#pragma once
#include "Platform/Base/Json.h"
#include "Platform/Base/Text.h"
#include "Platform/Base/Value.h"
#include <cstring>

namespace qd::server {

// The letter for the type of a value in server lines. Records store a value after this letter: ["i", 5].
char LetterOf(const Value& value);
Value ReadWireValue(const Json& json);

// Builds the JSON text of records. A comma is written after each value, and `Close` replaces the last comma.
class RecordText {
public:
    void Open(char sign) { *Room(1) = sign, ++mSize; }
    void Close(char sign) {
        char* const end = Room(2);
        const bool isEmpty = end[-1] != ',';
        end[isEmpty - 1] = sign;
        end[isEmpty] = ',';
        mSize += isEmpty + 1u;
    }
    // `name` must not contain characters that JSON escapes
    template <size_t SIZE> void AddField(const char (&name)[SIZE]) {
        char* const to = Room(SIZE + 2);
        to[0] = '"';
        std::memcpy(to + 1, name, SIZE - 1);
        to[SIZE] = '"';
        to[SIZE + 1] = ':';
        mSize += SIZE + 2;
    }
    void AddKey(std::string_view name) { Add(name), mBytes[mSize - 1] = ':'; }
    void Add(std::string_view text);
    void AddWireValue(const Value& value);  // writes the letter of the value's type, then the value
    void Add(double number);
    template <std::integral I> void Add(I number) {
        if constexpr (std::same_as<I, bool>) return AddPlain(number ? "true" : "false");
        else {
            char* const to = Room(24);
            EndAt(std::to_chars(to, to + 23, number).ptr);
        }
    }
    std::string Take() { return mBytes.substr(0, std::exchange(mSize, 0) - 1); }
private:
    char* Room(size_t size) {
        if (mBytes.size() - mSize < size) mBytes.resize(mBytes.size() * 2 + size);
        return mBytes.data() + mSize;
    }
    void EndAt(char* end) { *end = ',', mSize = static_cast<size_t>(end + 1 - mBytes.data()); }
    void AddPlain(std::string_view text) { EndAt(std::ranges::copy(text, Room(text.size() + 1)).out); }
    std::string mBytes;
    size_t mSize = 0;
};

// Reads a record from JSON. A record lists its fields once, in `Fields`, for reading and writing. If a document lacks a
// field, the field keeps its value.
//
//     struct Hand {
//         int Owner = 0;
//         std::string Work = {};
//         void Fields(auto& use) { use("owner", Owner), use("work", Work); }
//     };
//     Hand hand = ReadRecord<Hand>(json);
//
// `use.Must("owner", Owner)` throws an error if the document lacks the field. `use.NonDefault("work", Work)` writes the
// field only if it isn't empty.
//
// In old files, some records are lists of values in the order of `Fields`. Therefore add new fields at the end.
struct RecordReader {
    const Json& From;
    size_t Place = 0;  // the index of the next value, if the record is a list

    template <class T> bool operator()(const char* key, T& value) {
        const Json* found = Find(key);
        if (found) Read(*found, value);
        return found;
    }
    template <class T> void Must(const char* key, T& value) {
        if (!(*this)(key, value)) throw std::runtime_error(std::string("it has no \"") + key + "\"");
    }
    template <class T> void NonDefault(const char* key, T& value) {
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
            // A list of names and values may be stored as a JSON object.
            if constexpr (requires { value.emplace_back().first = std::string(); })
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

// Writes a record as JSON text. This is ten times as fast as building a `Json` first, and all data of a player is
// written after each order.
struct RecordWriter {
    RecordText& To;

    template <size_t SIZE, class T> void operator()(const char (&key)[SIZE], T& value) {
        To.AddField(key);
        Write(value);
    }
    template <size_t SIZE, class T> void Must(const char (&key)[SIZE], T& value) { (*this)(key, value); }
    template <size_t SIZE, class T> void NonDefault(const char (&key)[SIZE], T& value) {
        static const T NOTHING{};
        if (value != NOTHING) (*this)(key, value);
    }
    template <class T> void Write(T& value) {
        if constexpr (requires { value.Fields(*this); }) {
            To.Open('{');
            value.Fields(*this);
            To.Close('}');
        } else if constexpr (requires { typename T::mapped_type; }) {
            To.Open('{');
            for (auto& [key, one] : value) {
                To.AddKey(ToText(key));
                Write(one);
            }
            To.Close('}');
        } else if constexpr (requires { value.first; }) {
            To.Open('[');
            Write(value.first);
            Write(value.second);
            To.Close(']');
        } else if constexpr (std::ranges::range<T> && !std::same_as<std::remove_const_t<T>, std::string>) {
            To.Open('[');
            for (auto at = value.begin(); at != value.end();) {
                auto& one = *at;
                if (++at != value.end()) PrefetchIntoCache(*at);
                if constexpr (requires { one.IsKept(); })
                    if (!one.IsKept()) continue;
                Write(one);
            }
            To.Close(']');
        } else if constexpr (std::same_as<T, Value>) To.AddWireValue(value);
        else To.Add(value);
    }
private:
    // Loads the next record into the processor's cache while this one is written, since the cache can't hold all
    // players.
    template <class T> static void PrefetchIntoCache(const T& next) {
        for (size_t line = 0; line < sizeof(T); line += 64)
            __builtin_prefetch(reinterpret_cast<const char*>(&next) + line);
    }
};

template <class T> T ReadRecord(const Json& json) {
    T record;
    RecordReader::Read(json, record);
    return record;
}
template <class T> std::string WriteRecord(const T& record) {
    static thread_local RecordText sText;
    RecordWriter{sText}.Write(const_cast<T&>(record));
    return sText.Take();
}

}  // namespace qd::server
