// The keys that each kind of definition may have. Main thread.
#pragma once
#include "Lib/Engine/GameData/ContextPath.h"
#include <array>
#include <span>

namespace qd {

// One kind of definition. Its keys are listed by the type of their values, with blanks between them.
struct SchemaDeclaration {
    std::string_view Name, ObjectType = {};
    // Whether this is the cost of something. A `DefinitionPack` stores costs apart from other definitions.
    bool IsCost = false;
    std::string_view Texts = {}, Ints = {}, Longs = {}, Floats = {}, Nodes = {};
};
extern const std::span<const SchemaDeclaration> SCHEMA_DECLARATIONS;  // defined in SchemaTable.cpp

// A `SchemaDeclaration` in a form in which keys are found quickly. Each key has a number, its slot. Keys whose values
// have the same type have slots that follow each other.
//
// The type NODE is for references, containers, and values that the game changes later. Only these have an entry of
// their own in the data tree.
class Schema {
public:
    enum class Kind : uint8_t { TEXT, INT, LONG, FLOAT, NODE };
    static constexpr int KINDS = 5;

    explicit Schema(const SchemaDeclaration& declaration);
    static const Schema* Find(std::string_view name);
    static const Schema& Get(std::string_view name);  // throws when there is none
    static std::span<const Schema> All();
    // A hash that changes whenever older packs can't be read any more.
    static const std::string& HashOfAll();

    std::string_view Name() const { return mDeclaration.Name; }
    std::string_view ObjectType() const { return mDeclaration.ObjectType; }
    bool IsCost() const { return mDeclaration.IsCost; }
    int SlotOf(const InternedKey* key) const {  // -1 if the schema has no such key
        return key ? mPlaces.Find(HashOf(key), [key](Place place) { return place.Key == key; }).Slot : -1;
    }
    int SlotOf(std::string_view key) const { return SlotOf(InternedKey::Find(key)); }
    int Begin(Kind kind) const { return mBegins[static_cast<size_t>(kind)]; }
    int Count(Kind kind) const { return mBegins[static_cast<size_t>(kind) + 1] - Begin(kind); }
    int Count() const { return mBegins.back(); }
    Kind KindOf(int slot) const { return mKinds[slot]; }
    const InternedKey& NameAt(int slot) const { return *mKeys[slot].Get(); }
    std::string_view KeyAt(int slot) const { return NameAt(slot).Text(); }
    // False if the schema lists the key twice and this is its second slot, which isn't used.
    bool IsFirst(int slot) const { return mUsed[slot]; }
    bool IsSlotOf(int slot, const InternedKey& key) const { return mUsed[slot] == &key; }
    // Whether the game has no use for this key. The values of such keys are dropped when definitions are read.
    static bool IsIgnored(std::string_view key);

private:
    struct Place {
        const InternedKey* Key = nullptr;
        int Slot = -1;
        explicit operator bool() const { return Key; }
    };
    static uint32_t HashOf(const InternedKey* key) {
        return static_cast<uint32_t>(reinterpret_cast<uintptr_t>(key) * 0x9E3779B97F4A7C15 >> 32);
    }
    const SchemaDeclaration& mDeclaration;
    std::array<int, KINDS + 1> mBegins{};
    std::vector<InternedKeyRef> mKeys;
    std::vector<const InternedKey*> mUsed;  // the keys in `mKeys`, with null for a key that was listed before
    std::vector<Kind> mKinds;
    ProbeTable<Place> mPlaces;
};

}  // namespace qd
