/*
 * Turns the table of schema declarations into `Schema` objects, in which each key has a slot
 * number, and finds these objects by name. The constructor gives out the slots in the order of the
 * lists and then indexes the keys, so that a key leads to its slot without a search through the
 * lists. `All` builds the schemas once, at its first call, and `Find` and `Get` search in them.
 * `HashOfAll` reads the declarations themselves, so it needs no schema to be built.
 */
#include "Game/Data/Schema.h"
#include "Platform/Base/Object.h"
#include "Platform/Base/Text.h"

namespace qd {

// Slots are counted through all five lists without gaps, and `mBegins` keeps where each kind
// starts. For `CostContext`, with six Ints and two Nodes, `mBegins` becomes 0, 0, 6, 6, 6, 8:
// `Rads` has slot 0, `Scrap` 5, `Coins` 6 and `Time` 7. A kind without keys has the same begin as
// the next one, so its count is 0. Only a reference to the declaration is kept, so the declaration
// must outlive the schema.
Schema::Schema(const SchemaDeclaration& declaration) : mDeclaration(declaration) {
    // Must be in the order of the enum `Kind`, because the index in this array is cast to a `Kind`
    // below.
    const std::string_view lists[KINDS] = {
        declaration.Texts, declaration.Ints, declaration.Longs, declaration.Floats, declaration.Nodes};
    for (size_t kind = 0; kind < KINDS; ++kind) {
        // An empty part gets no slot. Otherwise two blanks in a row, or a blank at the end of a
        // list, would move all later slots by one.
        for (std::string_view key : Split(lists[kind], ' '))
            if (!key.empty()) mKeys.emplace_back(key);
        mBegins[kind + 1] = static_cast<int>(mKeys.size());
        // `resize` gives this kind only to the slots that were just added. The slots of earlier
        // kinds keep theirs.
        mKinds.resize(mKeys.size(), static_cast<Kind>(kind));
    }
    for (int slot = 0; slot < Count(); ++slot) {
        const InternedKey* key = mKeys[slot].Get();
        // `mPlaces` has only earlier slots at this point, so this must be asked before the key is
        // added. The first slot of a key wins, even across kinds: `TechObjectContext` lists
        // `level` in Texts and in Ints, so it's found at slot 7 as a TEXT, and the INT slot 22
        // stays unused.
        const bool isFirst = SlotOf(key) < 0;
        // A repeated key gets a null here instead of being left out, so that `mUsed` has the same
        // indices as `mKeys` and `mKinds`.
        mUsed.push_back(isFirst ? key : nullptr);
        // The hash must be the one that `SlotOf` uses, or keys that were added wouldn't be found.
        // It's made from the address of the key, not from its text.
        if (isFirst) mPlaces.Add({key, slot}, [](Place place) { return HashOf(place.Key); });
    }
}

// The schemas have the same order as the declarations. `MakeRecord` relies on this when it takes a
// schema by its index.
std::span<const Schema> Schema::All() {
    // never freed, as definitions point to them
    static const auto& schemas = *new std::vector<Schema>(SCHEMA_DECLARATIONS.begin(), SCHEMA_DECLARATIONS.end());
    return schemas;
}

// Goes through the schemas one by one and compares the exact name, including upper and lower case.
// Returns null if no schema has that name.
const Schema* Schema::Find(std::string_view name) {
    const auto found = std::ranges::find(All(), name, &Schema::Name);
    return found == All().end() ? nullptr : &*found;
}

// For names that must exist. Use `Find` where an unknown name is a normal case.
const Schema& Schema::Get(std::string_view name) {
    const Schema* found = Find(name);
    if (!found) throw std::logic_error("no kind of definition is called '" + std::string(name) + "'");
    return *found;
}

// Computed once, from the name and the five key lists of each declaration in table order. So a key
// that is added, renamed, or moved within its list changes the hash, as does a new order of the
// declarations.
const std::string& Schema::HashOfAll() {
    static const std::string known = [] {
        uint64_t hash = 0xCBF29CE484222325;
        // The cast keeps the result the same on platforms where `char` is signed and where it
        // isn't. The order of the letters matters, as each step multiplies the result of the one
        // before.
        const auto add = [&](char letter) { hash = (hash ^ static_cast<uint8_t>(letter)) * 0x100000001B3; };
        for (const SchemaDeclaration& declaration : SCHEMA_DECLARATIONS)
            for (std::string_view text : {declaration.Name, declaration.Texts, declaration.Ints, declaration.Longs,
                     declaration.Floats, declaration.Nodes}) {
                std::ranges::for_each(text, add);
                // Marks the end of each text. Without it, moving the last key of one list to the
                // start of the next could go unnoticed when only the border between the two
                // changes.
                add('\n');
            }
        // Padded with zeros, so the text always has 16 digits.
        return fmt::format("{:016x}", hash);
    }();
    return known;
}

// Takes no schema, so the answer is the same for every kind of definition. `repair`, for example,
// is ignored although several schemas list it as a NODE. The comparison is exact: `BR` is ignored,
// `br` isn't.
bool Schema::IsIgnored(std::string_view key) {
    static constexpr std::string_view KEYS[] = {"BR", "brag", "bragMessage", "cardpopupdialog", "cardpopupimage",
        "cardpopupslotmap", "FW", "groupCostWith", "HG", "HI", "includeInExport", "layout", "layoutimage",
        "layoutslotmap", "levelicon", "miniicon", "miniiconlocked", "repair", "serverOnly", "shipcard", "TU"};
    return std::ranges::find(KEYS, key) != std::end(KEYS);
}

}  // namespace qd
