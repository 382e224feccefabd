// Reads and writes objects as bytes. An object passes its fields to `Serialize`, which serves both directions:
//     void Serialize(Serializer& serializer) override { serializer.SerializeInt(mCount); serializer.SerializeString(mName); }
// Numbers are little-endian. The bytes don't contain the names or types of the fields, so reading must follow the order
// of writing.
#pragma once
#include "Platform/Base/Object.h"
#include <algorithm>
#include <bit>
#include <cstring>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace qd {

class Serializer;

// Base class of objects that are stored with the id of their type.
class ISerializable : public ZelObject {
public:
    virtual void Serialize(Serializer& serializer) = 0;
    // The name of the object's type. Override this in a class that is used for several types.
    virtual std::string_view RecordType() const;
};

template <class T>
concept PlainField = std::is_arithmetic_v<T>;

// Base class of `Reader` and `Writer`. Writing doesn't change the fields, and reading replaces them. After an error all
// further reads give empty values, so look at `Problem` only once at the end.
class Serializer {
public:
    Serializer(const Serializer&) = delete;
    bool IsReader() const { return !mIsWriter; }
    void Fail(std::string_view problem);  // only the first problem is kept
    bool HasFailed() const { return !mProblem.empty(); }
    const std::string& Problem() const { return mProblem; }

    // Reads or writes several numbers and flags. This is faster than a call for each of them.
    template <PlainField... T> void SerializeFields(T&... fields) {
        static_assert(std::endian::native == std::endian::little && sizeof(bool) == 1);
        // With a local buffer, the compiler can join the copies of many fields.
        char run[(sizeof(T) + ...)], *at = run;
        if (mIsWriter) {
            ((std::memcpy(at, &fields, sizeof(T)), at += sizeof(T)), ...);
            WriteRaw({run, sizeof run});
        } else if (const char* bytes = Take(sizeof run)) {
            std::memcpy(run, bytes, sizeof run);
            (Copy(fields, at), ...);
        } else {
            ((fields = T()), ...);
        }
    }
    void SerializeInt(int32_t& value) { SerializeFields(value); }
    void SerializeLong(int64_t& value) { SerializeFields(value); }
    void SerializeUInt(uint32_t& value) { SerializeFields(value); }
    void SerializeBool(bool& value) { SerializeFields(value); }
    void SerializeByte(uint8_t& value) { SerializeFields(value); }
    void SerializeFloat(float& value) { SerializeFields(value); }
    void SerializeVec2(auto& value) { SerializeFields(value.x, value.y); }
    void SerializeVec3(auto& value) { SerializeFields(value.x, value.y, value.z); }
    void SerializeVec4(auto& value) { SerializeFields(value.x, value.y, value.z, value.w); }
    void SerializeRect(auto& value) { SerializeFields(value.x, value.y, value.width, value.height); }

    void SerializeString(std::string& text) {  // a text that was stored as null is read as an empty one
        if (mIsWriter) return WriteString(text);
        // a faster way for most texts: those that aren't null and have fewer than 128 bytes
        if (mEnd - mAt >= 130 && mAt[0] == 1 && mAt[1] >= 0) {
            auto length = static_cast<size_t>(mAt[1]);
            // without this, g++ knows that the text is short, and copies it byte by byte, which is slower
            asm("" : "+r"(length));
            text.assign(mAt + 2, length);
            mAt += length + 2;
        } else {
            text = ReadString().value_or(std::string_view());
        }
    }
    void SerializeString(std::optional<std::string>& text);

    // These read or write a list: the number of its elements, then the elements.
    void SerializeArrayOfString(auto& texts) { SerializeElements(texts, 1, STRING); }
    void SerializeArrayOfInt(std::vector<int32_t>& values) { SerializeNumbers(values); }
    void SerializeArrayOfLong(std::vector<int64_t>& values) { SerializeNumbers(values); }
    void SerializeArrayOfBytes(std::vector<uint8_t>& values) { SerializeNumbers(values); }
    template <class V> void SerializeArrayOfVector4(std::vector<V>& values) { SerializeElements(values, 16, VECTOR); }
    void SerializeArrayOfKeyValuePairs(auto& pairs) {
        SerializeElements(pairs, 2, [this](auto& pair) {
            SerializeString(pair.first);
            SerializeString(pair.second);
        });
    }
    template <class T> void SerializeBasicList(std::vector<T>& values) {
        if constexpr (PlainField<T>) SerializeNumbers(values);
        else if constexpr (requires { values[0].w; }) SerializeElements(values, 16, VECTOR);
        else SerializeElements(values, 1, STRING);
    }

    // These read or write the first `count` elements of an array. When reading, they return how many elements the data
    // had.
    int SerializeArrayOfInt(std::span<int32_t> values, int count) { return SerializeCounted(values, count); }
    int SerializeArrayOfLong(std::span<int64_t> values, int count) { return SerializeCounted(values, count); }
    int SerializeArrayOfFloat(std::span<float> values, int count) { return SerializeCounted(values, count); }
    // Equal texts are stored only once.
    int SerializeArrayOfString(std::span<std::optional<std::string>> texts, int count);
    template <class T> int SerializeArrayOfClasses(std::span<Ref<T>> records, int count) {
        count = SerializeCount(count, 4, records.size());
        for (int i = 0; i < count; ++i) SerializeClass(records[i]);
        return HasFailed() ? 0 : count;
    }

    // Objects are stored with the id of their type in front. The id 0 stands for null.
    template <class T> void SerializeClass(Ref<T>& record) {
        if (mIsWriter) return WriteClass(record.Get());
        Ref<ISerializable> read = ReadClass();
        record = dynamic_cast<T*>(read.Get());
        if (read && !record) FailType(*read, TypeName<T>());
    }
    template <class T> void SerializeArrayOfClasses(std::vector<Ref<T>>& records) { SerializeList(records); }
    template <class T> void SerializeList(std::vector<Ref<T>>& records) { SerializeElements(records, 4, CLASS); }
    // For maps from text to text or to objects. A key that occurs twice is an error, and an entry without a key is
    // skipped.
    template <class Map> void SerializeDictionary(Map& entries);

    // `WriteRaw` adds bytes as they are, without their number. `ReadRaw` returns a view of the next `size` bytes.
    void WriteRaw(std::string_view bytes);
    std::string_view ReadRaw(size_t size) {
        const char* at = Take(size);
        return {at, at ? size : 0};
    }
    std::optional<std::string_view> ReadString();
    // skips elements that are null, and returns how many it has skipped
    int SkipAbsent(int most);

    // For code that reads or writes the elements of a list by itself: writes `count`, or reads a count and checks it.
    // `smallest` is the least size of an element, in bytes.
    int SerializeCount(size_t count, size_t smallest, size_t limit = INT32_MAX);

protected:
    Serializer(std::string_view bytes, bool isWriter)
        : mAt(bytes.data()), mEnd(mAt + bytes.size()), mIsWriter(isWriter) {}
    std::string mWritten;
    const char* mAt;
    const char* mEnd;
private:
    static constexpr int MAX_DEPTH = 200;  // objects can contain objects; this limits how deep
    static constexpr auto STRING = [](auto& serializer, auto& text) { serializer.SerializeString(text); };
    static constexpr auto VECTOR = [](auto& serializer, auto& vector) { serializer.SerializeVec4(vector); };
    static constexpr auto CLASS = [](auto& serializer, auto& record) { serializer.SerializeClass(record); };

    const char* Take(size_t size) {
        if (static_cast<size_t>(mEnd - mAt) < size) return FailEnd();
        return std::exchange(mAt, mAt + size);
    }
    template <class T> static void Copy(T& field, char*& at) {
        if constexpr (std::same_as<T, bool>) field = *at != 0;
        else std::memcpy(&field, at, sizeof(T));
        at += sizeof(T);
    }
    template <class T> void SerializeNumbers(std::vector<T>& values) {
        const int count = SerializeCount(values.size(), sizeof(T));
        if (IsReader()) values.resize(count);
        SerializeBlock(values.data(), count * sizeof(T));
    }
    template <class T> int SerializeCounted(std::span<T> values, int count) {
        count = SerializeCount(count, sizeof(T), values.size());
        SerializeBlock(values.data(), count * sizeof(T));
        return count;
    }
    template <class List> void SerializeElements(List& list, size_t smallest, auto serialize) {
        const int count = SerializeCount(list.size(), smallest);
        if (IsReader()) {
            list.clear();
            list.resize(count);
        }
        for (auto& element : list) {
            if constexpr (requires { serialize(*this, element); }) serialize(*this, element);
            else serialize(element);
        }
        if (HasFailed()) list.clear();
    }
    void SerializeBlock(void* values, size_t size);
    void WriteString(const std::string& text);
    void WriteClass(ISerializable* record);
    Ref<ISerializable> ReadClass();
    void FailType(const ISerializable& found, std::string_view expected);
    const char* FailEnd();

    std::string mProblem;
    int mDepth = 0;
    const bool mIsWriter;
};

// Reads objects from bytes. The bytes must exist for as long as the reader does.
class Reader : public Serializer {
public:
    explicit Reader(std::string_view bytes) : Serializer(bytes, false) {}
    size_t BytesLeft() const { return mEnd - mAt; }
};

class Writer : public Serializer {
public:
    Writer() : Serializer({}, true) {}
    const std::string& Bytes() const { return mWritten; }
};

template <class Map> void Serializer::SerializeDictionary(Map& entries) {
    using Held = typename Map::mapped_type;
    const auto serialize = [this](Held& value) {
        if constexpr (std::same_as<Held, std::string>) SerializeString(value);
        else SerializeClass(value);
    };
    const int count = SerializeCount(entries.size(), 2);
    if (!IsReader()) {
        for (auto& [key, value] : entries) {
            std::string name = key;
            SerializeString(name);
            serialize(value);
        }
        return;
    }
    entries.clear();
    for (int i = 0; i < count && !HasFailed(); ++i) {
        std::optional<std::string> key;
        Held value{};
        SerializeString(key);
        serialize(value);
        if (key && !entries.emplace(*key, std::move(value)).second) Fail("the key '" + *key + "' is there twice");
    }
}

}  // namespace qd
