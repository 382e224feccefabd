#include "QDProto/Codec.h"
#include "QDProto/BattleCommands.h"
#include "QDProto/BattleSetup.h"
#include "QDProto/BattleState.h"
#include "QDProto/CombatService.h"
#include <bit>
#include <cstring>
#include <limits>

namespace qd::wire {

enum WireType : uint8_t { VARINT, FIXED64, BYTE_RUN, GROUP, GROUP_END, FIXED32 };

constexpr int MAX_NESTING = 32;
// The most memory that the items of all lists in one message can take. A peer could otherwise fill the memory with
// empty items, which have only two bytes each on the wire.
constexpr size_t MAX_MEMORY = 32 << 20;

static void AppendVarint(std::string& to, uint64_t value) {
    for (; value > 0x7F; value >>= 7) to += static_cast<char>(value | 0x80);
    to += static_cast<char>(value);
}

// ---- Tables ----

template <class T> constexpr Kind KindOf() {
    if constexpr (std::is_enum_v<T>) return Kind::ENUMERATION;
    else if constexpr (std::is_same_v<T, int32_t>) return Kind::INT32;
    else if constexpr (std::is_same_v<T, sint32>) return Kind::SINT32;
    else if constexpr (std::is_same_v<T, uint32_t>) return Kind::UINT32;
    else if constexpr (std::is_same_v<T, int64_t>) return Kind::INT64;
    else if constexpr (std::is_same_v<T, uint64_t>) return Kind::UINT64;
    else if constexpr (std::is_same_v<T, bool>) return Kind::BOOL;
    else if constexpr (std::is_same_v<T, float>) return Kind::FLOAT;
    else if constexpr (std::is_same_v<T, std::string>) return Kind::STRING;
    else if constexpr (std::is_same_v<T, bytes>) return Kind::BYTES;
    else return Kind::MESSAGE;
}

template <class E> constexpr Enumeration ListValues() {
    Enumeration values{TypeName<E>(), EnumRange<E>::FIRST, EnumRange<E>::LAST, false,
        [](int32_t value) { return std::string_view(EnumName(static_cast<E>(value))); }};
    const auto isListed = [](int32_t value) { return !EnumName(static_cast<E>(value)).empty(); };
    while (!isListed(values.First)) ++values.First;
    while (!isListed(values.Last)) --values.Last;
    for (int32_t value = values.First; value < values.Last && !values.HasGaps; ++value)
        values.HasGaps = !isListed(value);
    return values;
}
template <class E> constexpr Enumeration VALUES = ListValues<E>();

template <class List> constexpr ListType LIST{sizeof(*std::declval<List&>().begin()),
    [](void* list, bool isNew) -> void* { return &static_cast<List*>(list)->AddTo(isNew); },
    [](const void* list, size_t& count) -> const void* {
        count = static_cast<const List*>(list)->size();
        return static_cast<const List*>(list)->begin();
    }};

template <class T> struct TypeHolder {
    static const MessageType TYPE;
};

constexpr uint32_t WireTypeOf(Kind kind) {
    if (kind == Kind::FLOAT) return FIXED32;
    return kind > Kind::FLOAT ? BYTE_RUN : VARINT;
}

struct FieldMaker {
    template <class T, class Holder>
    static constexpr wire::Field Field(
        uint32_t number, Label label, std::string_view name, size_t offset, ShownText shown = nullptr) {
        constexpr Kind KIND = KindOf<T>();
        constexpr uint32_t WIRE_TYPE = WireTypeOf(KIND);
        const uint32_t key = number << 3 | WIRE_TYPE;
        wire::Field field{.Number = number,
            .Offset = static_cast<uint16_t>(offset),
            .Type = KIND,
            .Presence = label,
            .WireType = WIRE_TYPE,
            .Name = name,
            .Shown = shown};
        field.KeySize = key < 0x80 ? 1 : 2;
        field.Key[0] = static_cast<uint8_t>(key < 0x80 ? key : key | 0x80);
        field.Key[1] = static_cast<uint8_t>(key >> 7);
        if constexpr (KIND == Kind::MESSAGE) field.Message = &TypeHolder<T>::TYPE;
        if constexpr (KIND == Kind::ENUMERATION) field.Values = &VALUES<T>;
        if constexpr (requires(Holder& list) { list.Add(); }) field.List = &LIST<Holder>;
        return field;
    }
};

template <class T> struct Table {
    static constexpr int LINES = T::LAST_LINE - T::FIRST_LINE - 1;
    static_assert(
        LINES < 63 && sizeof(T) < 0x10000, "each field has a bit, the last one is taken, and places have 16 bits");
    std::array<Field, LINES + 1> Fields;  // at least one, since an array can't be empty
    std::array<uint32_t, LINES + 1> Keys{};
    std::array<uint8_t, FIELD_NUMBERS> FieldOf{};
    uint64_t Required = 0;

    constexpr Table() {
        [this]<int... I>(std::integer_sequence<int, I...>) {
            ((Fields[I] = T::FieldAt(AtLine<T::FIRST_LINE + 1 + I>(), FieldMaker())), ...);
        }(std::make_integer_sequence<int, LINES>());
        for (int i = 0; i < LINES; ++i) {
            const Field& field = Fields[i];
            if (i && field.Number <= Fields[i - 1].Number) throw "fields stand by ascending number";
            Keys[i] = field.Number << 3 | field.WireType;
            FieldOf[field.Number] = static_cast<uint8_t>(i + 1);
            if (field.Presence == Label::Required && field.Type < Kind::STRING) Required |= 1ull << i;
        }
    }
};
template <class T> constexpr Table<T> TABLE;

// `AnyFields` finds the fields of any message that is read or written. `FieldsOf` does the same for a single type of
// message. It is three times as fast, but needs much more code.
struct AnyFields {
    const MessageType& Type;

    template <class Read> [[gnu::always_inline]] uint32_t ReadFrom(uint32_t key, Read read) const {
        const uint32_t number = key >> 3, place = number < FIELD_NUMBERS ? Type.FieldOf[number] : 0;
        if (!place || Type.Fields[place - 1].WireType != (key & 7)) return key;
        return read(Type.Fields[place - 1], 1ull << (place - 1));
    }

    template <class Use> [[gnu::always_inline]] void ForEach(uint64_t bits, Use use) const {
        for (bits |= Type.Required; bits; bits &= bits - 1)
            use(Type.Fields[static_cast<size_t>(std::countr_zero(bits))], bits & -bits);
    }
};

template <class T> struct FieldsOf {
    static constexpr size_t LINES = Table<T>::LINES;
    static constexpr const MessageType& Type = TypeHolder<T>::TYPE;

    // Senders usually write fields in the order of their numbers, so the search for a field begins after the previous
    // one.
    template <class Read> [[gnu::always_inline]] uint32_t ReadFrom(uint32_t key, Read read) const {
        [&]<size_t... EIGHT>(std::index_sequence<EIGHT...>) __attribute__((always_inline)) {
            (ReadEight<8 * EIGHT>(key, read, std::make_index_sequence<std::min<size_t>(8, LINES - 8 * EIGHT)>())
                && ...);
        }(std::make_index_sequence<(LINES + 7) / 8>());
        return key;
    }

    template <class Use> [[gnu::always_inline]] void ForEach(uint64_t bits, Use use) const {
        bits |= TABLE<T>.Required;
        [&]<size_t... EIGHT>(std::index_sequence<EIGHT...>) __attribute__((always_inline)) {
            (ForEachOf<8 * EIGHT>(bits, use, std::make_index_sequence<std::min<size_t>(8, LINES - 8 * EIGHT)>()), ...);
        }(std::make_index_sequence<(LINES + 7) / 8>());
    }
private:
    template <size_t FIRST, class Read, size_t... I> [[gnu::always_inline]] static bool ReadEight(
        uint32_t& key, Read read, std::index_sequence<I...>) {
        if (LINES > 8 && key > TABLE<T>.Keys[FIRST + sizeof...(I) - 1]) return true;
        return (ReadField<FIRST + I>(key, read) && ...);
    }

    template <size_t PLACE, class Read> [[gnu::always_inline]] static bool ReadField(uint32_t& key, Read read) {
        constexpr const Field& FIELD = TABLE<T>.Fields[PLACE];
        if (key != TABLE<T>.Keys[PLACE]) return true;
        do key = read(FIELD, 1ull << PLACE);
        while (FIELD.Presence == Label::Repeated && key == TABLE<T>.Keys[PLACE]);
        return key;
    }

    template <size_t FIRST, class Use, size_t... I> [[gnu::always_inline]] static void ForEachOf(
        uint64_t bits, Use use, std::index_sequence<I...>) {
        if (LINES > 8 && !(bits >> FIRST & 0xFF)) return;
        ((bits & 1ull << (FIRST + I) ? use(TABLE<T>.Fields[FIRST + I], 1ull << (FIRST + I)) : void()), ...);
    }
};

// Calls `use` for each value that is present or required, in the order of the field numbers.
template <class Fields, class Use> [[gnu::always_inline]] static inline void ForEachValue(
    Fields fields, const void* message, Use use) {
    const uint64_t there = static_cast<const Presence*>(message)->Bits;
    fields.ForEach(there & ~Presence::UNKNOWN, [&](const Field& field, uint64_t bit) __attribute__((always_inline)) {
        static constexpr uint64_t ZERO = 0;
        const char* from = static_cast<const char*>(message) + field.Offset;
        if (field.Presence == Label::Repeated) {
            size_t count;
            const char* item = static_cast<const char*>(field.List->Items(from, count));
            for (; count; --count, item += field.List->ItemSize) use(field, item);
        } else
            use(field,
                field.Presence == Label::Required && !(there & bit) ? reinterpret_cast<const char*>(&ZERO) : from);
    });
}

// ---- Reading ----

// Reads messages. Each function gets the place from which it must read, and returns the place after the last byte that
// it has read, or null if there is an error.
class Reader {
public:
    using Place = const uint8_t*;
    template <class Fields> Place ReadMessage(Fields fields, void* message, Place at, Place end, uint32_t group);

    std::string Problem(std::string_view type) const { return std::string(type) + mPath + ": " + mProblem; }

private:
    [[gnu::always_inline]] Place ReadValue(const Field& field, void* to, bool isNew, Place at, Place end);
    Place ReadUnexpectedField(const MessageType& type, char* message, uint32_t key, Place at, Place end);
    Place ReadRareWireType(const Field& field, void* to, bool isNew, uint32_t key, Place at, Place end);
    Place ReadUnknown(uint32_t key, std::string& copy, Place at, Place end);
    Place ReadLongVarint(uint64_t& value, Place at, Place end);

    [[gnu::always_inline]] Place ReadVarint(uint64_t& value, Place at, Place end) {
        if (at < end && *at < 0x80) [[likely]]
            return value = *at, at + 1;
        uint64_t number;  // a separate variable, so that `value` can stay in a register
        at = ReadLongVarint(number, at, end);
        return value = number, at;
    }

    Place ReadKey(uint32_t& key, Place at, Place end) {
        uint64_t value = 0;
        at = ReadVarint(value, at, end);
        key = static_cast<uint32_t>(value);
        return !at || (value >> 3 && value == key) ? at : Fail("no field has this number");
    }

    [[gnu::noinline]] std::pair<Place, uint32_t> ReadLongKey(Place at, Place end) {
        uint32_t key = 0;
        at = ReadKey(key, at, end);
        return {at, at ? key : 0};
    }

    // Returns the key of the next field, or 0 at the end of the message and if there is an error.
    [[gnu::always_inline]] uint32_t NextKey(Place& at, Place end) {
        if (at >= end) return 0;
        if (const uint32_t key = *at; key - 1 < 0x7F) [[likely]]
            return ++at, key;
        const auto [behind, key] = ReadLongKey(at, end);
        return at = behind, key;
    }

    Place ReadLength(size_t& length, Place at, Place end) {
        at = ReadVarint(length, at, end);
        return !at || length <= static_cast<size_t>(end - at) ? at : Fail("a length reaches past the end");
    }

    template <class T> Place ReadFixed(T& value, Place at, Place end) {
        if (end - at < static_cast<ptrdiff_t>(sizeof(T))) return Fail("the bytes end inside a number");
        std::memcpy(&value, at, sizeof(T));
        return at + sizeof(T);
    }

    // Returns the place for the next value of a field, or null if the message has become too large.
    [[gnu::always_inline]] void* PlaceFor(
        const Field& field, uint64_t& there, uint64_t bit, char* message, bool& isNew) {
        void* place = message + field.Offset;
        isNew = !(there & bit);
        if (field.Presence == Label::Repeated) {
            if (mMemory < field.List->ItemSize) return Fail("it has too many parts"), nullptr;
            mMemory -= field.List->ItemSize;
            place = field.List->Add(place, std::exchange(isNew, false));
        }
        there |= bit;
        return place;
    }

    [[gnu::cold, gnu::noinline]] Place Fail(std::string_view problem) { return mProblem = problem, nullptr; }

    [[gnu::cold, gnu::noinline]] Place FailValue(uint64_t value) {
        return Fail(std::to_string(static_cast<int64_t>(value)) + " is no value of this field");
    }

    [[gnu::cold, gnu::noinline]] Place FailIn(std::string_view field) {
        return mPath.insert(0, field).insert(0, "."), nullptr;
    }

    std::string mPath, mProblem;
    size_t mMemory = MAX_MEMORY;
    int mDepth = 0;
};

Reader::Place Reader::ReadLongVarint(uint64_t& value, Place at, Place end) {
    if (end - at >= 2 && at[1] < 0x80) return value = (at[0] & 0x7F) | at[1] << 7, at + 2;
    value = 0;
    for (int shift = 0; at < end; shift += 7) {
        const uint64_t byte = *at++;
        if (shift == 63 && byte > 1) return Fail("a number has more than 64 bits");
        value |= (byte & 0x7F) << shift;
        if (byte < 0x80) return at;
    }
    return Fail("the bytes end inside a number");
}

// Stores a number in a smaller type. Returns false if it doesn't fit. Signed numbers have been extended to 64 bits.
template <class T> [[gnu::always_inline]] static inline bool StoreAs(void* to, uint64_t number) {
    const T value = static_cast<T>(number);
    std::memcpy(to, &value, sizeof value);
    return static_cast<uint64_t>(static_cast<int64_t>(value)) == number;
}

[[gnu::always_inline]] static inline bool StoreNumber(const Field& field, void* to, uint64_t number) {
    switch (field.Type) {
        case Kind::BOOL: return StoreAs<bool>(to, number);
        case Kind::UINT32: return StoreAs<uint32_t>(to, number);
        case Kind::INT32:
        case Kind::SINT32: return StoreAs<int32_t>(to, number);
        case Kind::ENUMERATION: return StoreAs<int32_t>(to, number) && field.Values->Has(static_cast<int32_t>(number));
        default: return StoreAs<uint64_t>(to, number);
    }
}

// Replaces incomplete characters by U+FFFD, since servers cut some names in the middle of a character.
[[gnu::cold, gnu::noinline]] static std::string Repaired(std::string_view text) {
    std::string whole;
    while (!text.empty()) AppendCharacter(whole, NextCharacter(text));
    return whole;
}

// Reads a value in the form in which senders usually write such a field.
inline Reader::Place Reader::ReadValue(const Field& field, void* to, bool isNew, Place at, Place end) {
    if (field.Type == Kind::FLOAT) return ReadFixed(*static_cast<float*>(to), at, end);
    if (field.Type < Kind::FLOAT) {
        uint64_t number;
        if (!(at = ReadVarint(number, at, end))) return nullptr;
        // If the number has more bits than the field, its upper half is ignored.
        if (field.Type == Kind::UINT32 || field.Type == Kind::INT32 || field.Type == Kind::SINT32) {
            uint32_t cut = static_cast<uint32_t>(number);
            if (field.Type == Kind::SINT32) cut = (cut >> 1) ^ (0 - (cut & 1));
            return std::memcpy(to, &cut, sizeof cut), at;
        }
        return StoreNumber(field, to, number) ? at : FailValue(number);
    }
    size_t length;
    if (!(at = ReadLength(length, at, end))) return nullptr;
    if (field.Type == Kind::MESSAGE) {
        if (isNew) static_cast<Presence*>(to)->Bits = 0;
        return field.Message->Read(*this, to, at, at + length, 0);
    }
    const char* text = reinterpret_cast<const char*>(at);
    if (field.Type == Kind::STRING && !IsUtf8({text, length}))
        return *static_cast<std::string*>(to) = Repaired({text, length}), at + length;
    if (field.Type == Kind::BYTES && !isNew) static_cast<std::string*>(to)->append(text, length);
    else static_cast<std::string*>(to)->assign(text, length);
    return at + length;
}

// Reads forms that senders rarely use: numbers of fixed size, and messages that end with a mark. Usually, messages have
// their length in front instead.
Reader::Place Reader::ReadRareWireType(const Field& field, void* to, bool isNew, uint32_t key, Place at, Place end) {
    const uint32_t form = key & 7;
    if (field.Type == Kind::MESSAGE && form == GROUP) {
        if (isNew) static_cast<Presence*>(to)->Bits = 0;
        return field.Message->Read(*this, to, at, end, key >> 3);
    }
    if (field.Type == Kind::FLOAT && form == FIXED64) {
        double number;
        if (!(at = ReadFixed(number, at, end))) return nullptr;
        if (std::isfinite(number) && std::abs(number) > std::numeric_limits<float>::max())
            return Fail("the number is too large");
        const float value = static_cast<float>(number);
        return std::memcpy(to, &value, sizeof value), at;
    }
    if (field.Type < Kind::FLOAT && (form == FIXED32 || form == FIXED64)) {
        uint64_t number = 0;
        int32_t half = 0;
        at = form == FIXED64 ? ReadFixed(number, at, end) : ReadFixed(half, at, end);
        if (!at) return nullptr;
        const bool isUnsigned = field.Type == Kind::UINT32 || field.Type == Kind::UINT64;
        if (form == FIXED32)
            number = isUnsigned ? static_cast<uint32_t>(half) : static_cast<uint64_t>(static_cast<int64_t>(half));
        return StoreNumber(field, to, number) ? at : FailValue(number);
    }
    return Fail("a value of this field can't come in this form");
}

// Copies a field that the message doesn't know, so that it can be sent on. Numbers get their shortest form.
Reader::Place Reader::ReadUnknown(uint32_t key, std::string& copy, Place at, Place end) {
    AppendVarint(copy, key);
    size_t length = 0;
    switch (key & 7) {
        case VARINT: {
            uint64_t number;
            if ((at = ReadVarint(number, at, end))) AppendVarint(copy, number);
            return at;
        }
        case FIXED32: length = 4; break;
        case FIXED64: length = 8; break;
        case BYTE_RUN:
            if (!(at = ReadLength(length, at, end))) return nullptr;
            AppendVarint(copy, length);
            break;
        case GROUP:
            if (++mDepth > MAX_NESTING) return Fail("messages are nested too deep");
            for (uint32_t inner = 0; (at = ReadKey(inner, at, end));) {
                if (inner == (key >> 3 << 3 | GROUP_END)) return --mDepth, AppendVarint(copy, inner), at;
                if (!(at = ReadUnknown(inner, copy, at, end))) break;
            }
            return nullptr;
        default: return Fail("a group ends that didn't begin");
    }
    if (length > static_cast<size_t>(end - at)) return Fail("the bytes end inside a number");
    copy.append(reinterpret_cast<const char*>(at), length);
    return at + length;
}

// Reads a field that the message doesn't know, or a field in an unusual form.
Reader::Place Reader::ReadUnexpectedField(const MessageType& type, char* message, uint32_t key, Place at, Place end) {
    Presence& presence = *reinterpret_cast<Presence*>(message);
    const uint32_t number = key >> 3, place = number < FIELD_NUMBERS ? type.FieldOf[number] : 0;
    if (!number) return Fail("no field has this number");
    if (!place) {
        if (!(presence.Bits & Presence::UNKNOWN)) presence.Unknown.clear();
        presence.Bits |= Presence::UNKNOWN;
        return ReadUnknown(key, presence.Unknown, at, end);
    }
    const Field& field = type.Fields[place - 1];
    const uint64_t bit = 1ull << (place - 1);
    bool isNew;
    // The values of a list of numbers can be sent together, as one sequence of bytes.
    if (field.Presence == Label::Repeated && field.Type <= Kind::FLOAT && (key & 7) == BYTE_RUN) {
        size_t length;
        at = ReadLength(length, at, end);
        for (const Place last = at + (at ? length : 0); at && at < last;) {
            void* to = PlaceFor(field, presence.Bits, bit, message, isNew);
            at = to ? ReadValue(field, to, isNew, at, last) : nullptr;
        }
    } else {
        void* to = PlaceFor(field, presence.Bits, bit, message, isNew);
        at = to ? ReadRareWireType(field, to, isNew, key, at, end) : nullptr;
    }
    return at ? at : FailIn(field.Name);
}

template <class Fields> Reader::Place Reader::ReadMessage(
    Fields fields, void* message, Place at, Place end, uint32_t group) {
    if (++mDepth > MAX_NESTING) return Fail("messages are nested too deep");
    auto* const bytes = static_cast<char*>(message);
    uint64_t there = static_cast<Presence*>(message)->Bits;
    const auto read = [&](const Field& field, uint64_t bit) __attribute__((always_inline)) {
        bool isNew;
        void* to = PlaceFor(field, there, bit, bytes, isNew);
        at = to ? ReadValue(field, to, isNew, at, end) : nullptr;
        return at ? NextKey(at, end) : (FailIn(field.Name), 0);
    };
    for (uint32_t key = NextKey(at, end); key;) {
        const Place before = at;
        key = fields.ReadFrom(key, read);
        if (!key || at != before) continue;
        static_cast<Presence*>(message)->Bits = there;
        if (group && key == (group << 3 | GROUP_END)) return --mDepth, at;
        if (!(at = ReadUnexpectedField(fields.Type, bytes, key, at, end))) return nullptr;
        there = static_cast<Presence*>(message)->Bits;
        key = NextKey(at, end);
    }
    if (!at) return nullptr;
    if (group) return Fail("a group doesn't end");
    static_cast<Presence*>(message)->Bits = there;
    return --mDepth, at;
}

// ---- Writing ----

[[gnu::always_inline]] static inline size_t VarintSize(uint64_t value) {
    return value < 0x80 ? 1 : static_cast<size_t>(std::bit_width(value) + 6) / 7;
}

[[gnu::always_inline]] static inline char* WriteVarint(uint64_t value, char* to) {
    for (; value > 0x7F; value >>= 7) *to++ = static_cast<char>(value | 0x80);
    *to++ = static_cast<char>(value);
    return to;
}

template <class T> static T Load(const void* from) {
    T value;
    std::memcpy(&value, from, sizeof value);
    return value;
}

// Signed numbers are extended to 64 bits.
[[gnu::always_inline]] static inline uint64_t LoadNumber(const Field& field, const void* from) {
    switch (field.Type) {
        case Kind::BOOL: return Load<bool>(from);
        case Kind::UINT32: return Load<uint32_t>(from);
        case Kind::INT64:
        case Kind::UINT64: return Load<uint64_t>(from);
        default: return static_cast<uint64_t>(static_cast<int64_t>(Load<int32_t>(from)));
    }
}

[[gnu::always_inline]] static inline uint64_t NumberToWrite(const Field& field, const void* from) {
    const uint64_t number = LoadNumber(field, from);
    return field.Type == Kind::SINT32 ? (number << 1) ^ (0 - (number >> 63)) : number;
}

// Writes messages in two passes. The first one computes the length of each message and stores it in the message. The
// second one writes the bytes.
class Writer {
public:
    template <class Fields> size_t Measure(Fields fields, const void* message);
    template <class Fields> char* Write(Fields fields, const void* message, char* to);
    const Field* BadField = nullptr;

private:
    [[gnu::always_inline]] size_t MeasureValue(const Field& field, const void* from);
    [[gnu::always_inline]] char* WriteValue(const Field& field, const void* from, char* to);
};

inline size_t Writer::MeasureValue(const Field& field, const void* from) {
    if (field.Type == Kind::FLOAT) return 4;
    if (field.Type == Kind::BOOL) return 1;
    if (field.Type < Kind::FLOAT) {
        const uint64_t number = NumberToWrite(field, from);
        if (field.Type == Kind::ENUMERATION && !field.Values->Has(static_cast<int32_t>(number))) BadField = &field;
        return VarintSize(number);
    }
    size_t length;
    if (field.Type == Kind::MESSAGE) length = field.Message->Measure(*this, from);
    else {
        const auto& text = *static_cast<const std::string*>(from);
        length = text.size();
        if (field.Type == Kind::STRING && !IsUtf8(text)) BadField = &field;
    }
    return VarintSize(length) + length;
}

inline char* Writer::WriteValue(const Field& field, const void* from, char* to) {
    if (field.Type == Kind::FLOAT) return std::memcpy(to, from, 4), to + 4;
    if (field.Type < Kind::FLOAT) return WriteVarint(NumberToWrite(field, from), to);
    if (field.Type == Kind::MESSAGE)
        return field.Message->Write(*this, from, WriteVarint(static_cast<const Presence*>(from)->Length, to));
    const auto& text = *static_cast<const std::string*>(from);
    to = WriteVarint(text.size(), to);
    return std::memcpy(to, text.data(), text.size()), to + text.size();
}

template <class Fields> size_t Writer::Measure(Fields fields, const void* message) {
    const auto& presence = *static_cast<const Presence*>(message);
    size_t size = presence.Bits & Presence::UNKNOWN ? presence.Unknown.size() : 0;
    ForEachValue(fields, message, [&](const Field& field, const void* from) __attribute__((always_inline)) {
        size += field.KeySize + MeasureValue(field, from);
    });
    presence.Length = static_cast<uint32_t>(size);
    return size;
}

template <class Fields> char* Writer::Write(Fields fields, const void* message, char* to) {
    const auto& presence = *static_cast<const Presence*>(message);
    ForEachValue(fields, message, [&](const Field& field, const void* from) __attribute__((always_inline)) {
        // Copies both bytes of the key; if the key has only one, the value overwrites the second.
        std::memcpy(to, field.Key, 2);
        to = WriteValue(field, from, to + field.KeySize);
    });
    if (!(presence.Bits & Presence::UNKNOWN)) return to;
    return std::memcpy(to, presence.Unknown.data(), presence.Unknown.size()), to + presence.Unknown.size();
}

// ---- Printing ----

static void PrintValue(const Field& field, const void* from, std::string& text) {
    switch (field.Type) {
        case Kind::FLOAT: return AppendText(text, Load<float>(from));
        case Kind::BOOL: return AppendText(text, Load<bool>(from));
        case Kind::UINT64: return AppendText(text, Load<uint64_t>(from));
        case Kind::MESSAGE: return Print(*field.Message, from, text);
        case Kind::BYTES:
            return AppendText(text, static_cast<const std::string*>(from)->size()), AppendText(text, " bytes");
        case Kind::ENUMERATION: return AppendText(text, field.Values->NameOf(Load<int32_t>(from)));
        case Kind::STRING: {
            const std::string_view all = *static_cast<const std::string*>(from),
                                   shown = field.Shown ? field.Shown(all) : all;
            text.append("\"").append(shown).append(shown.size() < all.size() ? "...\"" : "\"");
            return;
        }
        default: return AppendText(text, static_cast<int64_t>(LoadNumber(field, from)));
    }
}

void Print(const MessageType& type, const void* message, std::string& text) {
    const char* separator = "";
    text += '{';
    ForEachValue(AnyFields{type}, message, [&](const Field& field, const void* from) {
        text.append(std::exchange(separator, ", ")).append(field.Name).append("=");
        PrintValue(field, from, text);
    });
    text += '}';
}

// ---- All messages ----

// These messages are sent very often, so the compiler creates separate code for them.
template <class T> constexpr bool IS_FREQUENT = false;
template <> constexpr bool IS_FREQUENT<comms::PlayerState> = true;
template <> constexpr bool IS_FREQUENT<comms::FleetState> = true;
template <> constexpr bool IS_FREQUENT<comms::ShipState> = true;
template <> constexpr bool IS_FREQUENT<comms::CombatEntityState> = true;
template <> constexpr bool IS_FREQUENT<comms::ComponentState> = true;
template <> constexpr bool IS_FREQUENT<comms::ProjectileState> = true;
template <> constexpr bool IS_FREQUENT<comms::EffectMessage> = true;
template <> constexpr bool IS_FREQUENT<comms::BattleState> = true;

template <class T> constexpr auto FieldsFor() {
    if constexpr (IS_FREQUENT<T>) return FieldsOf<T>();
    else return AnyFields{TypeHolder<T>::TYPE};
}
template <class T> constexpr std::string_view NAME = TypeName<T>();
template <class E> constexpr std::string_view NAME<EnumMessage<E>> = TypeName<E>();

template <class T> constinit const MessageType TypeHolder<T>::TYPE{NAME<T>, {TABLE<T>.Fields.data(), Table<T>::LINES},
    TABLE<T>.FieldOf.data(), TABLE<T>.Required, sizeof(T), [](void* memory) { new (memory) T; },
    [](void* message) { static_cast<T*>(message)->~T(); },
    [](Reader& reader, void* message, const uint8_t* at, const uint8_t* end, uint32_t group) {
        return reader.ReadMessage(FieldsFor<T>(), message, at, end, group);
    },
    [](Writer& writer, const void* message) { return writer.Measure(FieldsFor<T>(), message); },
    [](Writer& writer, const void* message, char* to) { return writer.Write(FieldsFor<T>(), message, to); }};

template <class T> const MessageType& TypeOf() { return TypeHolder<T>::TYPE; }

using namespace proto;
using namespace comms;

template <class... T> constexpr std::array<MessageType::Getter, sizeof...(T)> TYPES{&TypeOf<T>...};

// All messages and enumerations, sorted by full names. Only the types in this list can be written and read.
std::span<const MessageType::Getter> MessageType::KnownTypes() {
    return TYPES<Action, EnumMessage<ActionHandler>, EnumMessage<Actions>, AuthenticationResponse,
        EnumMessage<AuthPlatform>, ConnectFunnel, EnumMessage<DevicePlatform>, EnumMessage<DeviceTypes>, DevInfo,
        EnumMessage<DistributionPlatform>, EnumMessage<ErrorCodes>, ErrorResponse, GenericResponse,
        EnumMessage<OBActions>, OBBaseMessage, OBBaseResponse, OBCombatBaseResponse, OBCombatCreateBattleRequest,
        OBCombatCreateTutorialBattleRequest, OBCombatMessage, OBCombatPing, OBCombatPong, OBCombatRequest,
        OBCombatSectorResponse, OBCombatTestConnection, OBFrameworkApiMessage, OBFrameworkApiResponse,
        OBGameFlagsStatusResponse, OBGatewayPing, OBGatewayPong, OBGetGameFlagsStatusRequest, OBHelloWorld,
        OBLogGenericEventMessage, OBPelorixMessage, OBPelorixResponse, OBPlayerBroadcastLocalisedMessage,
        OBPlayerBroadcastMessage, OBSectorMessage, OBSectorResponse, OBServerBroadcastMessage,
        EnumMessage<OBServerBroadcastMessageType>, TimeValue, UserInfo, AbilityState, BarrierConnection, BaseDesc,
        BaseState, BattleConnection, BattleDesc, BattleState, BeamState, BuffSwitch, client::Ability, client::AIMode,
        client::Attack, client::CancelAction, client::ClientReady, client::Command, client::Connect,
        client::DebugDamageFleet, client::DebugKillGroup, client::DebugRestart, client::DebugStopBattle,
        client::FireAtWillActive, client::GroupIndex, client::LeaveBattle, client::MaxDamage, client::Move,
        client::PrimaryTarget, client::ResumeScript, client::SetWaitTime, client::SpawnShipMode, client::Tutorial,
        client::UDPClientMessage, client::UDPConnect, client::UDPhandshakeResponse, client::UDPPing,
        client::UnitCommand, client::WaitTimeOut, CombatArena, CombatEntityDesc, CombatEntityState,
        EnumMessage<CombatEntityState::HitState>, EnumMessage<CombatEntityState::SpawnShipStatus>, CombatModifier,
        CombatState, CommanderBonusDesc, ComponentDesc, ComponentState, EnumMessage<ComponentState::FireStatus>,
        ConditionalTrigger, Coord, DamageAllocation, DamageDebug, DotDebug, DotStack, EffectMessage, FinalShipHealth,
        FleetDesc, FleetState, MapMarker, ModuleDesc, ModuleState, EnumMessage<ModuleState::MinefieldStatus>,
        EnumMessage<ModuleState::NebulafieldStatus>, ObstacleState, OptionalEntityState, PhaseScreen, PingPong,
        PlayerDesc, PlayerState, Polygon2DState, PrimeShift, ProjectileState,
        EnumMessage<ProjectileState::ExplosionState>, ShipDesc, ShipState, EnumMessage<ShipState::MovementStatus>,
        SpawnPoint, SpectatorState, Star, StrikersState, EnumMessage<StrikersState::StrikersHitState>, UDPhandshake,
        Vec2, WallDesc, WaveDesc>;
}

bool Merge(const MessageType& type, void* message, std::string_view bytes, std::string* problem) {
    Reader reader;
    const auto* at = reinterpret_cast<const uint8_t*>(bytes.data());
    if (bytes.empty() || type.Read(reader, message, at, at + bytes.size(), 0)) return true;
    static_cast<Presence*>(message)->Bits = 0;
    if (problem) *problem = reader.Problem(type.Name);
    return false;
}

bool UnpackHere(std::string_view& bytes, FrameLimits limits, std::string* problem) {
    static thread_local std::string inflated;
    if (Unpack(bytes, limits.Inflated, inflated, bytes)) return true;
    if (problem) *problem = "it can't be unpacked";
    return false;
}

bool Encode(const MessageType& type, const void* message, Prefix prefix, std::string& to, std::string* problem) {
    Writer writer;
    const size_t size = type.Measure(writer, message);
    if (writer.BadField) {
        if (problem)
            *problem = std::string(type.Name) + ": " + std::string(writer.BadField->Name)
                + " has a value that can't be written";
        return false;
    }
    if (prefix == Prefix::LENGTH) AppendVarint(to, size);
    const size_t start = to.size();
    to.resize(start + size);
    type.Write(writer, message, to.data() + start);
    return true;
}

}  // namespace qd::wire
