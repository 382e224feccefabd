/*
 * Turns objects, texts and lists into bytes and back, with most functions serving both directions.
 * An object is stored as its type id followed by whatever its own `Serialize` passes on, which may
 * include further objects, so `WriteClass` and `ReadClass` recurse through it. Errors aren't
 * thrown: `Fail` keeps the first problem and moves the read position to the end, and the reads
 * that follow run out of data and give empty values.
 */
#include "Lib/Core/Data/Serializer.h"
#include "Lib/Core/Data/SerializbleTypes.h"
#include "Platform/Base/Text.h"

namespace qd {

// `typeid(*this)` gives the class that the object really has, not `ISerializable`.
std::string_view ISerializable::RecordType() const { return SerializbleTypes::NameOf(typeid(*this)); }

void Serializer::Fail(std::string_view problem) {
    if (HasFailed()) return;
    mProblem = problem;
    // With no bytes left, every later read of at least one byte fails too, so callers needn't
    // check after each field.
    mAt = mEnd;
}

const char* Serializer::FailEnd() {
    Fail("the data ends in the middle of a record");
    return nullptr;
}

int Serializer::SerializeCount(size_t count, size_t smallest, size_t limit) {
    auto number = static_cast<int32_t>(std::min<size_t>(count, INT32_MAX));
    SerializeInt(number);
    if (mIsWriter) return number;
    // A damaged count must be caught here, before callers resize a list to it. For example, 1000
    // elements of at least 4 bytes need 4000 bytes, so with 100 left this fails and returns 0. The
    // negative case comes first because the casts below would turn it into a huge number.
    if (number < 0) Fail("a count is " + ToText(number));
    else if (static_cast<size_t>(number) > limit) Fail(ToText(number) + " elements don't fit into " + ToText(limit));
    else if (number * smallest > static_cast<size_t>(mEnd - mAt))
        Fail("a count of " + ToText(number) + " is more than the data holds");
    return HasFailed() ? 0 : number;
}

void Serializer::SerializeBlock(void* values, size_t size) {
    // An empty vector may have a null `data()`, which mustn't be passed to `memcpy`.
    if (size == 0) return;
    if (mIsWriter) mWritten.append(static_cast<const char*>(values), size);
    else if (const char* at = Take(size)) std::memcpy(values, at, size);
}

void Serializer::WriteRaw(std::string_view bytes) { mWritten += bytes; }

// The result is a view into the reader's bytes, not a copy. The length is stored in groups of 7
// bits, lowest first, and the top bit says that another byte follows: 172, 2 gives 44 + 2 * 128 =
// 300.
std::optional<std::string_view> Serializer::ReadString() {
    bool isPresent = false;
    SerializeBool(isPresent);
    if (!isPresent) return {};
    uint8_t byte = 0;
    uint64_t length = 0;
    for (int shift = 0;; shift += 7) {
        // After an error this gives 0, which also ends the loop.
        SerializeByte(byte);
        length |= static_cast<uint64_t>(byte & 127) << shift;
        if (byte < 128) break;
        if (shift == 28) {
            Fail("the length of a text has more than five bytes");
            break;
        }
    }
    const std::string_view text = ReadRaw(HasFailed() ? 0 : length);
    return HasFailed() ? std::nullopt : std::optional(text);
}

// A null object is just the id 0, which takes four bytes. The id is looked at before the position
// moves, so the first object that isn't null stays unread: for the ids 0, 0, 7 this returns 2 and
// stops in front of the 7.
int Serializer::SkipAbsent(int most) {
    int count = 0;
    for (int32_t id = 0; count < most && mEnd - mAt >= 4 && (std::memcpy(&id, mAt, 4), id == 0); ++count) mAt += 4;
    return count;
}

void Serializer::WriteString(const std::string& text) {
    bool isPresent = true;
    SerializeBool(isPresent);
    for (auto rest = static_cast<uint32_t>(text.size());; rest >>= 7) {
        uint8_t byte = static_cast<uint8_t>((rest & 127) | (rest > 127 ? 128 : 0));
        SerializeByte(byte);
        if (rest <= 127) break;
    }
    mWritten += text;
}

// Null and empty stay distinct: null is the single byte 0, and an empty text is the bytes 1, 0.
void Serializer::SerializeString(std::optional<std::string>& text) {
    bool isPresent = text.has_value();
    if (IsReader()) text = std::optional<std::string>(ReadString());
    else if (isPresent) WriteString(*text);
    else SerializeBool(isPresent);
}

// Stores a sorted table of the distinct texts, then an index for each element. "b", "a", "b"
// becomes the table "a", "b" and the indexes 1, 0, 1. Null can be in the table too and sorts
// first.
int Serializer::SerializeArrayOfString(std::span<std::optional<std::string>> texts, int count) {
    std::vector<std::optional<std::string>> table;
    if (mIsWriter) {
        table.assign(texts.begin(), texts.begin() + count);
        std::ranges::sort(table);
        table.erase(std::unique(table.begin(), table.end()), table.end());
    }
    SerializeArrayOfString(table);
    count = SerializeCount(count, 4, texts.size());
    for (int i = 0; i < count; ++i) {
        // The binary search relies on the table being sorted.
        int32_t index = mIsWriter ? static_cast<int32_t>(std::ranges::lower_bound(table, texts[i]) - table.begin()) : 0;
        SerializeInt(index);
        if (mIsWriter) continue;
        if (index < 0 || static_cast<size_t>(index) >= table.size()) {
            Fail("the text " + ToText(index) + " is not among the " + ToText(table.size()) + " of the table");
            return 0;
        }
        texts[i] = table[index];
    }
    return count;
}

void Serializer::WriteClass(ISerializable* record) {
    int32_t id = record ? SerializbleTypes::GetTypeId(record->RecordType()) : 0;
    if (id < 0)
        return Fail("no record type is called '" + std::string(record->RecordType()) + "', so it can't be written");
    SerializeInt(id);
    if (!record) return;
    // Also ends the recursion when objects hold each other in a circle.
    if (++mDepth > MAX_DEPTH) Fail("records hold each other more than " + ToText(MAX_DEPTH) + " deep");
    if (!HasFailed()) record->Serialize(*this);
    --mDepth;
}

Ref<ISerializable> Serializer::ReadClass() {
    int32_t id = 0;
    SerializeInt(id);
    if (id < 1) return nullptr;
    Ref<ISerializable> record = SerializbleTypes::Create(id);
    if (!record) Fail("there is no record type with the id " + ToText(id));
    else if (++mDepth > MAX_DEPTH) Fail("records hold each other more than " + ToText(MAX_DEPTH) + " deep");
    else record->Serialize(*this);
    // Matches the increment above, which happens whenever a record was created, even one that is
    // too deep.
    if (record) --mDepth;
    return HasFailed() ? nullptr : record;
}

void Serializer::FailType(const ISerializable& found, std::string_view expected) {
    Fail("a " + std::string(found.RecordType()) + " stands where a " + std::string(expected) + " is expected");
}

}  // namespace qd
