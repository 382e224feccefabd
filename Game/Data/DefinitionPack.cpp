/*
 * Packs a whole tree of definitions: the values of one kind lie together in a column, and the tree
 * itself has just the places where each definition starts in these columns. SerializeObject
 * handles one definition and finds the running pack through `sReading` or `sWriting`. Writing
 * walks the tree first, as this places the definitions, yet puts it last in the pack. Reading gets
 * the columns first and fills the objects once the tree is there. Costs use a second set of
 * columns, with only whole numbers and nodes.
 */
#include "Game/Data/DefinitionPack.h"
#include "Game/Data/DefinitionLists.h"
#include "Game/Data/StringsContext.h"
#include "Lib/Core/Data/SerializbleTypes.h"

namespace qd {

using Kind = Schema::Kind;
static constexpr Kind ALL_KINDS[] = {Kind::TEXT, Kind::INT, Kind::LONG, Kind::FLOAT, Kind::NODE};

// The index of a kind in `Starts`. SerializeObject unpacks a `Starts` by position, so the order of
// the kinds matters there too.
static size_t At(Kind kind) { return static_cast<size_t>(kind); }

// While a pack is read or written, `sReading` or `sWriting` points to it, so that each definition can find the pack.
// This class sets such a pointer, and restores its old value at the end.
template <class T> struct Current {
    Current(T*& place, T* now) : Place(place), Before(std::exchange(place, now)) {}

    // Also runs when an exception leaves Serialize, so the static pointer doesn't go on pointing
    // to a local object that is gone.
    ~Current() { Place = Before; }

    T*& Place;
    T* const Before;
};

// ---- Writing: the tree first, which places the definitions; then their values in that order ----

class DefinitionPack::Writing {
public:
    void Write(Serializer& serializer, DefinitionLists& lists, Ref<Context>& root) {
        Writer tree, nodes[2];
        tree.SerializeClass(root);
        // Writing the nodes of a definition can place further ones in either pool, so both lists
        // are visited until neither has anything new. Only then are the counts and columns final.
        for (size_t done[2] = {}; done[0] < mPlaced[0].size() || done[1] < mPlaced[1].size();)
            for (size_t pool : {0, 1})
                for (; done[pool] < mPlaced[pool].size(); ++done[pool])
                    WriteNodes(mPlaced[pool][done[pool]], nodes[pool]);
        for (const Writer* part : {&tree, &nodes[0], &nodes[1]})
            if (part->HasFailed()) return serializer.Fail(part->Problem());

        // From here on, Reading::Read follows the same order step by step. A change here needs the
        // same change there.
        lists.Serialize(serializer);
        WriteTexts(serializer);
        WriteNumbers<int32_t>(serializer, 0, Kind::INT);
        WriteNumbers<int64_t>(serializer, 0, Kind::LONG);
        WriteNumbers<float>(serializer, 0, Kind::FLOAT);
        serializer.SerializeInt(mCounts[0][At(Kind::NODE)]);
        serializer.WriteRaw(nodes[0].Bytes());
        serializer.SerializeArrayOfKeyValuePairs(Texts);
        WriteNumbers<int32_t>(serializer, 1, Kind::INT);
        serializer.SerializeInt(mCounts[1][At(Kind::NODE)]);
        serializer.WriteRaw(nodes[1].Bytes());
        serializer.WriteRaw(tree.Bytes());
    }

    Starts Place(ObjectContext& object, Serializer& serializer) {
        const Schema& schema = object.GetSchema();
        const size_t pool = schema.IsCost();
        // Copied before the counts grow. If 10 whole numbers are placed and this schema has 3, the
        // object starts at 10 and the next one at 13. Fields without a value take up a place too.
        const Starts starts = mCounts[pool];
        for (Kind kind : ALL_KINDS) mCounts[pool][At(kind)] += schema.Count(kind);
        // An object that is too deep isn't added to the list. Its nodes are thus not written, and
        // definitions that hold each other in a circle come to an end.
        if (mDepth > DEPTH_MAX) serializer.Fail("definitions hold each other more than " + ToText(DEPTH_MAX) + " deep");
        else mPlaced[pool].push_back({&object, starts, mDepth});
        return starts;
    }

    std::vector<std::pair<std::string, std::string>> Texts;

private:
    void WriteNodes(const Placed& placed, Writer& writer) {
        const Ref<ObjectContext> object = placed.Object;  // a copy, as the list may grow meanwhile
        const Schema& schema = object->GetSchema();
        mDepth = placed.Depth + 1;
        // The slots of nodes are the last ones of a schema. Each gets an entry, null if nothing is
        // held, so that an entry's place follows from its slot.
        for (int slot = schema.Begin(Kind::NODE); slot < schema.Count(); ++slot) {
            const auto* held = ObjectContext::At(object->mNodes, slot);
            Ref<ContextNode> node = held ? held->Entry.Node() : nullptr;
            // A node slot can also have a plain value. It is wrapped so that it can be written as
            // a class, and Fill takes it out again.
            if (held && !node) node = New<ValueContextNode>(held->Entry.Get());
            writer.SerializeClass(node);
        }
    }

    // Calls `call` for each value of this kind. `call` gets the value and its position in the pack's column. `pool` is
    // 0 for the values of definitions, and 1 for the values of costs.
    void ForValues(size_t pool, Kind kind, auto call) const {
        for (const Placed& placed : mPlaced[pool]) {
            const int begin = placed.Object->GetSchema().Begin(kind),
                      end = begin + placed.Object->GetSchema().Count(kind);
            // If the object's values start at 10 and the kind begins at slot 4, the value in slot
            // 6 goes to place 12.
            for (const auto& value : placed.Object->mValues)
                if (value.Slot >= begin && value.Slot < end) call(placed.At[At(kind)] + value.Slot - begin, value);
        }
    }

    template <class T> void WriteNumbers(Serializer& serializer, size_t pool, Kind kind) const {
        // Starts with 0 everywhere, and places without a value stay so. The reader skips 0, so a
        // number field that is 0 and one that is missing are the same after reading.
        std::vector<T> column(mCounts[pool][At(kind)]);
        ForValues(pool, kind, [&](int place, const ObjectContext::Value& value) {
            column[place] = std::same_as<T, float> ? static_cast<T>(value.Float) : static_cast<T>(value.Long);
        });
        const int count = static_cast<int>(column.size());
        if constexpr (std::same_as<T, int32_t>) serializer.SerializeArrayOfInt(column, count);
        else if constexpr (std::same_as<T, int64_t>) serializer.SerializeArrayOfLong(column, count);
        else serializer.SerializeArrayOfFloat(column, count);
    }

    // Writes a sorted table of all texts, whose first entry means "no text". Then writes, for each value, the index of
    // its text in this table.
    void WriteTexts(Serializer& serializer) const {
        std::vector<std::string_view> texts;
        ForValues(0, Kind::TEXT, [&](int, const ObjectContext::Value& value) { texts.push_back(value.GetText()); });
        std::ranges::sort(texts);
        texts.erase(std::unique(texts.begin(), texts.end()), texts.end());
        std::vector<std::optional<std::string>> table(1);
        table.insert(table.end(), texts.begin(), texts.end());
        serializer.SerializeArrayOfString(table);
        // Places that aren't filled keep 0, the index of "no text". The others are one higher than
        // in `texts`, as the table has that extra first entry: of "a" and "b", "b" gets 2. The
        // search finds each text, because the same values were collected above.
        std::vector<int32_t> column(mCounts[0][At(Kind::TEXT)]);
        ForValues(0, Kind::TEXT, [&](int place, const ObjectContext::Value& value) {
            column[place] = static_cast<int32_t>(std::ranges::lower_bound(texts, value.GetText()) - texts.begin()) + 1;
        });
        serializer.SerializeArrayOfInt(column, static_cast<int>(column.size()));
    }

    // `mPlaced[0]` has the definitions, `mPlaced[1]` the costs. The pack contains their values in this order.
    std::vector<Placed> mPlaced[2];
    Starts mCounts[2] = {};
    // The depth of the definitions found now: 0 in the tree itself, and one more than the holder
    // in its nodes.
    int mDepth = 0;
};

template <class T> static T NumberAt(const char* values, int place) {
    T value;
    // The columns are raw bytes of the pack, where a number may lie at an address that isn't a
    // multiple of its size. So it is copied, not read through a cast pointer.
    std::memcpy(&value, values + place * sizeof(T), sizeof value);
    return value;
}

// How many values of a pack are compared with 0 at once. Most values are 0, and are skipped quickly in this way.
constexpr int AT_ONCE = 32;

// Returns a mask with one bit for each value. The bit is set if the value isn't `none`.
template <class T> static uint32_t FindOthers(const char* values, int count, T none) {
    // A vector has room for 4 numbers of 4 bytes or 2 of 8 bytes. `count` must not exceed 32, the
    // number of bits in the result.
    constexpr int SIDE_BY_SIDE = 16 / sizeof(T);
    typedef T Some __attribute__((vector_size(16)));
    using Bits = decltype(Some() != Some());
    Bits bit{}, found{};
    for (int i = 0; i < SIDE_BY_SIDE; ++i) bit[i] = 1 << i;
    int done = 0;
    for (; done + SIDE_BY_SIDE <= count; done += SIDE_BY_SIDE, bit <<= SIDE_BY_SIDE) {
        Some some;
        std::memcpy(&some, values + done * sizeof(T), sizeof some);
        // The comparison gives all ones in a lane that differs, and `bit` leaves one of them,
        // which moves on with each step. For 0 7 0 0 and then 0 0 3 0, bits 1 and 6 are set, so
        // the result is 66.
        found |= (some != none) & bit;
    }
    uint32_t all = 0;
    for (int i = 0; i < SIDE_BY_SIDE; ++i) all |= static_cast<uint32_t>(found[i]);
    for (; done < count; ++done) all |= uint32_t{NumberAt<T>(values, done) != none} << done;
    return all;
}

// ---- Reading: the columns first; when the tree is there, its definitions take their values out of them ----

class DefinitionPack::Reading {
public:
    void Read(Serializer& serializer, DefinitionLists& lists, Ref<Context>& root) {
        lists.Serialize(serializer);
        ReadTexts(serializer);
        mPools[0].ReadColumn(serializer, Kind::INT, sizeof(int32_t));
        mPools[0].ReadColumn(serializer, Kind::LONG, sizeof(int64_t));
        mPools[0].ReadColumn(serializer, Kind::FLOAT, sizeof(float));
        ReadNodes(serializer, mPools[0]);
        serializer.SerializeArrayOfKeyValuePairs(Texts);
        mPools[1].ReadColumn(serializer, Kind::INT, sizeof(int32_t));
        ReadNodes(serializer, mPools[1]);
        // The definitions placed so far belong to nodes and are filled together with these. Only
        // the later ones, from the tree, are filled directly.
        const size_t first = mPlaced.size();
        serializer.SerializeClass(root);
        if (!root) serializer.Fail("the pack has no tree");
        FillAll(first, mPlaced.size(), 0, serializer);
    }

    void Place(ObjectContext& object, const Starts& starts) { mPlaced.push_back({&object, starts}); }

    std::vector<std::pair<std::string, std::string>> Texts;

private:
    struct Node {
        int Place;
        Ref<ContextNode> Held;
        size_t First, Last;  // the range of `mPlaced` with the definitions that were read together with `Held`
    };

    struct Pool {
        // The values aren't copied: `Columns` has pointers to their places in the pack.
        void ReadColumn(Serializer& serializer, Kind kind, size_t size) {
            Counts[At(kind)] = serializer.SerializeCount(0, size);
            Columns[At(kind)] = serializer.ReadRaw(Counts[At(kind)] * size).data();
        }

        Starts Counts{};
        const char* Columns[Schema::KINDS] = {};
        // In ascending order of `Place`, without the absent ones. Fill depends on this order for
        // its binary search.
        std::vector<Node> Nodes;
    };

    // Copies all texts at once, together with the bytes between them.
    void ReadTexts(Serializer& serializer) {
        mTexts.resize(serializer.SerializeCount(0, 1));
        std::string_view all;
        for (TextPlace& place : mTexts) {
            const std::string_view text = serializer.ReadString().value_or(std::string_view());
            if (!text.data()) {
                mNoText = static_cast<int32_t>(&place - mTexts.data());
                continue;
            }
            // Stretches `all` from the first text to the end of this one. Texts of 3 and 5 bytes
            // with 1 byte between them get the offsets 0 and 4, and 9 bytes are copied in one go
            // below.
            all = {all.data() ? all.data() : text.data(), text.data() + text.size()};
            place = {static_cast<uint32_t>(text.data() - all.data()), static_cast<uint32_t>(text.size())};
        }
        DefinitionStringPool::Current = New<DefinitionStringPool>();
        mAllTexts = DefinitionStringPool::Current->Keep(all).data();
        mPools[0].ReadColumn(serializer, Kind::TEXT, sizeof(int32_t));
    }

    void ReadNodes(Serializer& serializer, Pool& pool) {
        const int count = pool.Counts[At(Kind::NODE)] = serializer.SerializeCount(0, sizeof(int32_t));
        // Jumps over runs of absent nodes, while `place` still counts them, so that it stays the
        // position in the column.
        for (int place = 0; (place += serializer.SkipAbsent(count - place)) < count && !serializer.HasFailed();
            ++place) {
            const size_t first = mPlaced.size();
            Ref<ContextNode> node;
            serializer.SerializeClass(node);
            if (node) pool.Nodes.push_back({place, std::move(node), first, mPlaced.size()});
        }
    }

    void FillAll(size_t first, size_t last, int depth, Serializer& serializer) {
        if (depth > DEPTH_MAX && first < last)
            serializer.Fail("definitions hold each other more than " + ToText(DEPTH_MAX) + " deep");
        for (; first < last && !serializer.HasFailed(); ++first) Fill(mPlaced[first], depth, serializer);
    }

    // Each node is used only once, so the result is a tree even if the pack is damaged.
    void Fill(const Placed& placed, int depth, Serializer& serializer) {
        const Schema& schema = placed.Object->GetSchema();
        Pool& pool = mPools[schema.IsCost()];
        for (Kind kind : ALL_KINDS) {
            // ReadValues relies on this check, so it comes first. The 64 bits keep the sum from
            // overflowing if the start is huge. Kinds without fields are left out, such as the
            // texts of a cost, which have no column.
            const int64_t start = placed.At[At(kind)], end = start + schema.Count(kind);
            if (schema.Count(kind) > 0 && (start < 0 || end > pool.Counts[At(kind)]))
                return serializer.Fail(fmt::format(
                    "the values {} to {} of a {} aren't among {}", start, end, schema.Name(), pool.Counts[At(kind)]));
        }
        if (mFound.size() < static_cast<size_t>(schema.Count())) mFound.resize(schema.Count());
        mNext = mFound.data();
        ReadValues(pool, placed, Kind::TEXT, mNoText, [&](ObjectContext::Value& value, int32_t text) {
            if (text >= 0 && static_cast<size_t>(text) < mTexts.size())
                value.SetText({mAllTexts + mTexts[text].Offset, mTexts[text].Length});
            else serializer.Fail(fmt::format("the text {} isn't among {}", text, mTexts.size()));
        });
        ReadValues(pool, placed, Kind::INT, int32_t{},
            [](ObjectContext::Value& value, int32_t number) { value.Long = number; });
        ReadValues(pool, placed, Kind::LONG, int64_t{},
            [](ObjectContext::Value& value, int64_t number) { value.Long = number; });
        ReadValues(pool, placed, Kind::FLOAT, float{},
            [](ObjectContext::Value& value, float number) { value.Float = number; });
        // The values are copied out here, before nested definitions are filled at the end, since
        // these use `mFound` again.
        placed.Object->mValues.assign(mFound.data(), mNext);

        const int start = placed.At[At(Kind::NODE)];
        // With 5 node slots and the start 40, this selects the nodes at the places 40 to 44.
        const auto first = std::ranges::lower_bound(pool.Nodes, start, {}, &Node::Place);
        const auto last = std::ranges::lower_bound(
            first, pool.Nodes.end(), start + schema.Count(Kind::NODE), {}, &Node::Place);
        placed.Object->mNodes.reserve(last - first);
        for (auto node = first; node != last; ++node) {
            const Ref<ContextNode> held = std::exchange(node->Held, nullptr);
            if (!held) return serializer.Fail(fmt::format("two definitions hold the node {}", node->Place));
            const auto slot = static_cast<uint16_t>(schema.Begin(Kind::NODE) + node->Place - start);
            // A wrapped value is taken out of its node again, the reverse of what WriteNodes does.
            placed.Object->mNodes.push_back(
                {slot, ContextEntry(held->IsValue() ? held->GetValue() : ContextValue(held))});
        }
        for (auto node = first; node != last; ++node) FillAll(node->First, node->Last, depth + 1, serializer);
    }

    template <class T> void ReadValues(const Pool& pool, const Placed& placed, Kind kind, T none, auto set) {
        const Schema& schema = placed.Object->GetSchema();
        const char* column = pool.Columns[At(kind)] + placed.At[At(kind)] * sizeof(T);
        for (int i = 0, count = schema.Count(kind); i < count; i += AT_ONCE) {
            const char* values = column + i * sizeof(T);
            // Each round handles the lowest set bit and then clears it: the mask 66 gives the
            // places 1 and 6. Values equal to `none` are passed over, so they take no room in the
            // object.
            for (uint32_t found = FindOthers(values, std::min(AT_ONCE, count - i), none); found; found &= found - 1) {
                const int place = std::countr_zero(found);
                ObjectContext::Value& value = *mNext++;
                value.Slot = static_cast<uint16_t>(schema.Begin(kind) + i + place);
                set(value, NumberAt<T>(values, place));
            }
        }
    }

    struct TextPlace {
        uint32_t Offset = 0, Length = 0;
    };

    std::vector<TextPlace> mTexts;
    const char* mAllTexts = nullptr;
    int32_t mNoText = -1;  // the index that means "no text"
    Pool mPools[2];
    std::vector<Placed> mPlaced;
    std::vector<ObjectContext::Value> mFound;  // values of the definition that is being filled, up to `mNext`
    ObjectContext::Value* mNext = nullptr;
};

// ---- Reading and writing ----

void DefinitionPack::Serialize(Serializer& serializer, DefinitionLists& lists, Ref<Context>& root) {
    if (serializer.IsReader()) {
        Reading reading;
        const Current current(sReading, &reading);
        reading.Read(serializer, lists, root);
    } else {
        Writing writing;
        const Current current(sWriting, &writing);
        writing.Write(serializer, lists, root);
    }
}

void DefinitionPack::SerializeObject(ObjectContext& object, Serializer& serializer) {
    if (serializer.IsReader() ? !sReading : !sWriting) return serializer.Fail("a definition is only found in a pack");
    Starts starts{};
    // When writing, the starts come from Place and must be known before the fields are written.
    // When reading, they come out of the fields, and the object is noted afterwards. The values
    // themselves aren't handled here.
    if (!serializer.IsReader()) starts = sWriting->Place(object, serializer);
    auto& [texts, ints, longs, floats, nodes] = starts;
    if (object.GetSchema().IsCost()) serializer.SerializeFields(ints, nodes);
    else serializer.SerializeFields(texts, ints, longs, floats, nodes);
    if (serializer.IsReader()) sReading->Place(object, starts);
}

void DefinitionPack::SerializeTexts(StringsContext& texts, Serializer& serializer) {
    if (serializer.IsReader() ? !sReading : !sWriting)
        return serializer.Fail("the texts of a language are only found in a pack");
    // The texts have a place of their own in the pack: Read gets them before the tree, and Write
    // puts out what is collected here once the tree is walked.
    if (serializer.IsReader()) {
        for (const auto& [key, text] : sReading->Texts) texts.AddValue(ContextKey(key), text);
        return;
    }
    for (std::string_view key : texts.Keys()) sWriting->Texts.emplace_back(key, texts.Item(key).Text());
}

}  // namespace qd
