#pragma once
#include "Platform/Base/Json.h"
#include "Platform/Base/Text.h"
#include "Platform/Base/Value.h"
#include <cstring>

namespace qd::server {

// The letter that marks a value's kind in server lines. Records save a value after that letter: ["i", 5].
char LetterOf(const Value& value);
Value ReadWireValue(const Json& json);

// The buffer in which records become JSON text. It keeps its memory for the next text. Each value is written with a
// comma behind it, which `Close` replaces after the last one.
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
    template <size_t SIZE> void AddField(const char (&name)[SIZE]) {  // `name` has no characters that JSON must escape
        char* const to = Room(SIZE + 2);
        to[0] = '"';
        std::memcpy(to + 1, name, SIZE - 1);
        to[SIZE] = '"';
        to[SIZE + 1] = ':';
        mSize += SIZE + 2;
    }
    void AddKey(std::string_view name) { Add(name), mBytes[mSize - 1] = ':'; }
    void Add(std::string_view text);
    void AddWireValue(const Value& value);  // behind the letter of its kind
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
    char* Room(size_t size) {  // makes room for so many more bytes
        if (mBytes.size() - mSize < size) mBytes.resize(mBytes.size() * 2 + size);
        return mBytes.data() + mSize;
    }
    void EndAt(char* end) { *end = ',', mSize = static_cast<size_t>(end + 1 - mBytes.data()); }
    void AddPlain(std::string_view text) { EndAt(std::ranges::copy(text, Room(text.size() + 1)).out); }
    std::string mBytes;
    size_t mSize = 0;
};

// A record lists its fields once, in `Fields`, and is read and written by that list. A field that a document lacks
// keeps its value. Fields can be lists and maps of records, too.
//
//     struct Hand {
//         int Owner = 0;
//         std::string Work = {};
//         void Fields(auto& use) { use("owner", Owner), use("work", Work); }
//     };
//     Hand hand = ReadRecord<Hand>(json);
//
// `use.Must("owner", Owner)` refuses a document without that field. `use.Rare("work", Work)` doesn't write an empty
// field; it is for fields that few records use.
//
// In earlier files, some records are lists whose values have the order of the fields. So new fields belong at the end.
struct RecordReader {
    const Json& From;
    size_t Place = 0;  // the index of the next value in such a list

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
            // A list of named values may be stored as an object.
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

// Writes text directly, since that is ten times as fast as making a `Json` first, and a player's whole record is
// written after each order.
struct RecordWriter {
    RecordText& To;

    template <size_t SIZE, class T> void operator()(const char (&key)[SIZE], T& value) {
        To.AddField(key);
        Write(value);
    }
    template <size_t SIZE, class T> void Must(const char (&key)[SIZE], T& value) { (*this)(key, value); }
    template <size_t SIZE, class T> void Rare(const char (&key)[SIZE], T& value) {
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
                if (++at != value.end()) FetchAhead(*at);
                if constexpr (requires { one.IsKept(); })
                    if (!one.IsKept()) continue;
                Write(one);
            }
            To.Close(']');
        } else if constexpr (std::same_as<T, Value>) To.AddWireValue(value);
        else To.Add(value);
    }
private:
    // Loads the next record into the processor's cache while this one is written, as not all players fit into it.
    template <class T> static void FetchAhead(const T& next) {
        for (size_t line = 0; line < sizeof(T); line += 64)
            __builtin_prefetch(reinterpret_cast<const char*>(&next) + line);
    }
};

template <class T> T ReadRecord(const Json& json) {
    T record;
    RecordReader::Read(json, record);
    return record;
}
template <class T> std::string WriteRecord(const T& record) {  // the record as JSON
    static thread_local RecordText sText;
    RecordWriter{sText}.Write(const_cast<T&>(record));
    return sText.Take();
}

}  // namespace qd::server
