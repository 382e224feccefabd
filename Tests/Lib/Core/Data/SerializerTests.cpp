/*
 * Pins down the binary format of records and how reader and writer refuse bad input. Types
 * describe themselves in a single Serialize() method that runs against either a Writer or a
 * Reader, so the tests write a value, read it back and compare both values and bytes. Errors are
 * not thrown: a Serializer keeps a Problem() text, which the tests look at after the calls. Wrong
 * counts, nesting that is too deep and records cut at every length are covered as well.
 */
#include "Lib/Core/Data/SerializbleTypes.h"
#include "Lib/Core/Data/Serializer.h"
#include "Lib/Engine/GameData/ContextMap.h"
#include "Platform/Math/Shapes.h"
#include "Tests/Support/CapturedLog.h"
#include <gtest/gtest.h>
#include <map>

namespace qd {

using Text = std::optional<std::string>;

static std::string Hex(std::string_view bytes) {
    std::string text;
    for (unsigned char byte : bytes) {
        text += "0123456789ABCDEF"[byte >> 4];
        text += "0123456789ABCDEF"[byte & 15];
    }
    return text;
}

// Returns the bytes that a call writes. Checks that reading them gives the same value.
template <class T> static std::string BytesOf(T value, auto serialize) {
    Writer writer;
    // serialize takes its argument by reference for both directions, so a copy is written, and
    // comparing it with value shows that writing leaves it unchanged.
    T written = value, read{};
    serialize(writer, written);
    Reader reader(writer.Bytes());
    serialize(reader, read);
    EXPECT_EQ(reader.Problem(), "");
    EXPECT_EQ(reader.BytesLeft(), 0u);
    EXPECT_TRUE(read == value && written == value);
    return Hex(writer.Bytes());
}

TEST(Serializer, WritesTheFormatOfContentPacks) {
    // Numbers are stored with the lowest byte first, and negative ones in two's complement: the -2
    // below is FE followed by seven FF.
    EXPECT_EQ(BytesOf(1, [](Serializer& s, int& v) { s.SerializeInt(v); }), "01000000");
    EXPECT_EQ(BytesOf(int64_t{-2}, [](Serializer& s, int64_t& v) { s.SerializeLong(v); }), "FEFFFFFFFFFFFFFF");
    EXPECT_EQ(BytesOf(1.0f, [](Serializer& s, float& v) { s.SerializeFloat(v); }), "0000803F");
    EXPECT_EQ(BytesOf(true, [](Serializer& s, bool& v) { s.SerializeBool(v); }), "01");
    const auto text = [](Serializer& s, Text& v) { s.SerializeString(v); };
    // A text begins with a byte that tells null (00) from present (01); then come its length and
    // its characters. So an empty text, 0100, stays different from none.
    EXPECT_EQ(BytesOf(Text(), text), "00");
    EXPECT_EQ(BytesOf(Text(""), text), "0100");
    EXPECT_EQ(BytesOf(Text("abc"), text), "0103616263");
    // The length holds seven bits a byte, lowest first, and the high bit says that more follow:
    // 200 is 1 * 128 + 72, so C8 (72 with the high bit set), then 01.
    EXPECT_TRUE(BytesOf(Text(std::string(200, 'x')), text).starts_with("01C80178"));
    EXPECT_EQ(BytesOf(std::vector{5, 7}, [](Serializer& s, auto& v) { s.SerializeBasicList(v); }),
        "020000000500000007000000");
    EXPECT_EQ(BytesOf(std::vector<std::string>{"a"}, [](Serializer& s, auto& v) { s.SerializeBasicList(v); }),
        "01000000010161");
    EXPECT_EQ(BytesOf(std::vector{Vector4(1, 0, 0, 0)}, [](Serializer& s, auto& v) { s.SerializeArrayOfVector4(v); }),
        "010000000000803F000000000000000000000000");
    EXPECT_EQ(BytesOf(std::map<std::string, std::string>{{"k", "v"}},
                  [](Serializer& s, auto& v) { s.SerializeDictionary(v); }),
        "0100000001016B010176");
    // The distinct texts come first as a table, here null, a, b. Then follow the number of
    // elements, 4, and their indexes in the table: 2, 1, 2, 0.
    EXPECT_EQ(BytesOf(std::array<Text, 4>{"b", "a", "b", {}},
                  [](Serializer& s, auto& v) { EXPECT_EQ(s.SerializeArrayOfString(v, 4), 4); }),
        "03000000"
        "00"
        "010161"
        "010162"
        "04000000"
        "02000000"
        "01000000"
        "02000000"
        "00000000");
    Writer writer;
    // A record is its type id, 2 for this class, followed by its fields; a null reference is the
    // id 0 alone.
    Ref<ISerializable> node = New<ValueContextNode>(5), none;
    writer.SerializeClass(node);
    writer.SerializeClass(none);
    Rect rect{1, 2, 3, 4};
    writer.SerializeRect(rect);
    EXPECT_EQ(Hex(writer.Bytes()),
        "0200000005000000"
        "00000000"
        "0000803F000000400000404000008040");
}

TEST(Serializer, RefusesInvalidBytes) {
    const CapturedLog log;
    const auto ints = [](Serializer& s) {
        std::vector<int> v;
        s.SerializeBasicList(v);
        EXPECT_TRUE(v.empty());
    };
    const auto pair = [](Serializer& s) {
        std::map<std::string, std::string> v;
        s.SerializeDictionary(v);
    };
    const auto node = [](Serializer& s) {
        Ref<ISerializable> v;
        s.SerializeClass(v);
        EXPECT_FALSE(v);
    };
    const auto map = [](Serializer& s) {
        Ref<ContextMap> v;
        s.SerializeClass(v);
        EXPECT_FALSE(v);
    };
    // The array has room for three, so a longer list must be refused and not written past its end.
    const auto three = [](Serializer& s) {
        int v[3];
        s.SerializeArrayOfInt(v, 0);
    };
    const auto table = [](Serializer& s) {
        Text v[3];
        s.SerializeArrayOfString(v, 0);
    };
    const auto text = [](Serializer& s) {
        std::string v;
        s.SerializeString(v);
        EXPECT_EQ(v, "");
    };

    // Lengths are given since the bytes contain zeros, which would end a plain string. In the
    // first row eight bytes follow the count, enough for two ints and not three. E7 03 is 3 * 256
    // + 231 = 999. In the last row the table holds one entry, so 0 is its only valid index and 1
    // is refused.
    const struct {
        std::string_view Bytes;
        std::function<void(Serializer&)> Read;
        const char* Problem;
    } ROWS[] = {
        {{"\3\0\0\0\1\0\0\0\2\0\0\0", 12}, ints, "a count of 3 is more than the data holds"},
        {{"\xFF\xFF\xFF\x7F", 4}, ints, "a count of 2147483647 is more than the data holds"},
        {{"\xFF\xFF\xFF\xFF", 4}, ints, "a count is -1"},
        {{"\1\0", 2}, ints, "the data ends in the middle of a record"},
        {{"\1\5ab", 4}, text, "the data ends in the middle of a record"},
        {{"\1\xFF\xFF\xFF\xFF\xFF\1", 7}, text, "the length of a text has more than five bytes"},
        {{"\2\0\0\0\1\1k\0\1\1k\0", 12}, pair, "the key 'k' is there twice"},
        {{"\xE7\3\0\0", 4}, node, "there is no record type with the id 999"},
        {{"\2\0\0\0\5\0\0\0", 8}, map, "a ValueIntContextNode stands where a ContextMap is expected"},
        {{"\4\0\0\0\1\0\0\0\1\0\0\0\1\0\0\0\1\0\0\0", 20}, three, "4 elements don't fit into 3"},
        {{"\1\0\0\0\0\1\0\0\0\1\0\0\0", 13}, table, "the text 1 is not among the 1 of the table"},
    };

    for (const auto& row : ROWS) {
        Reader reader(row.Bytes);
        row.Read(reader);
        EXPECT_EQ(reader.Problem(), row.Problem);
    }
    Ref<Context> nested = New<ContextMap>();
    // Each turn wraps the previous map in a new one, which gives 301 levels and exceeds the limit
    // of 200.
    for (int i = 0; i < 300; ++i) {
        const Ref<Context> outer = New<ContextMap>();
        outer->SetItem("in", nested);
        nested = outer;
    }
    Writer writer;
    writer.SerializeClass(nested);
    EXPECT_EQ(writer.Problem(), "records hold each other more than 200 deep");

    struct Unknown : ISerializable {
        void Serialize(Serializer&) override {}
    };

    Ref<Unknown> unknown = New<Unknown>();
    Writer other;
    other.SerializeClass(unknown);
    EXPECT_TRUE(other.HasFailed());
}

// A record with all types of values.
struct AllKinds : ISerializable {
    void Serialize(Serializer& s) override {
        // The order of these calls is the order of the bytes. Reading runs the same calls, so a
        // field moved or added here moves in both directions.
        s.SerializeFields(Int, Long, Flag, Real);
        s.SerializeUInt(Unsigned);
        s.SerializeByte(Byte);
        s.SerializeString(Short);
        s.SerializeString(Long1);
        s.SerializeString(Absent);
        s.SerializeVec2(Place);
        s.SerializeVec3(Place);
        s.SerializeVec4(Place);
        s.SerializeArrayOfInt(Ints);
        s.SerializeArrayOfLong(Longs);
        s.SerializeArrayOfBytes(Bytes);
        s.SerializeBasicList(Reals);
        s.SerializeBasicList(Texts);
        s.SerializeArrayOfVector4(Places);
        s.SerializeArrayOfKeyValuePairs(Pairs);
        s.SerializeDictionary(Words);
        s.SerializeList(Nodes);
        s.SerializeDictionary(Named);
    }

    int32_t Int = 0;
    int64_t Long = 0;
    bool Flag = false;
    float Real = 0;
    uint32_t Unsigned = 0;
    uint8_t Byte = 0;
    std::string Short, Long1;
    Text Absent;
    Vector4 Place;
    std::vector<int32_t> Ints;
    std::vector<int64_t> Longs;
    std::vector<uint8_t> Bytes;
    std::vector<float> Reals;
    std::vector<std::string> Texts;
    std::vector<Vector4> Places;
    std::vector<std::pair<std::string, std::string>> Pairs;
    std::map<std::string, std::string> Words;
    std::vector<Ref<ISerializable>> Nodes;
    std::map<std::string, Ref<ISerializable>> Named;
};

TEST(Serializer, RefusesRecordsThatAreCutOff) {
    const auto record = New<AllKinds>(), read = New<AllKinds>();
    record->Int = -5;
    record->Flag = true;
    record->Real = 1.5f;
    record->Unsigned = 7;
    record->Byte = 200;
    record->Short = "short";
    // More than 127 characters, so the length takes two bytes.
    record->Long1 = std::string(300, 'x');
    record->Place = {1, 2, 3, 4};
    record->Ints = {1, 2};
    record->Longs = {3};
    record->Bytes = {4, 5, 6};
    record->Reals = {0.5f};
    record->Texts = {"a", ""};
    record->Places = {{1, 2, 3, 4}};
    record->Pairs = {{"k", "v"}};
    record->Words = {{"one", "1"}, {"two", "2"}};
    record->Nodes = {New<ValueContextNode>(5), nullptr};
    record->Named = {{"node", New<ValueContextNode>(6)}};
    Writer writer, again;
    record->Serialize(writer);
    Reader whole(writer.Bytes());
    read->Serialize(whole);
    EXPECT_EQ(whole.Problem(), "");
    EXPECT_EQ(whole.BytesLeft(), 0u);
    // Writing the copy again and comparing bytes covers all the fields without a comparison
    // operator for records.
    read->Serialize(again);
    EXPECT_EQ(Hex(again.Bytes()), Hex(writer.Bytes()));
    // A record has no optional end, so any missing tail must be noticed. A new AllKinds per turn
    // keeps values of an earlier cut out of the next.
    for (size_t size = 0; size < writer.Bytes().size(); ++size) {
        Reader cut(std::string_view(writer.Bytes()).substr(0, size));
        New<AllKinds>()->Serialize(cut);
        EXPECT_TRUE(cut.HasFailed()) << size;
    }
}

}  // namespace qd
