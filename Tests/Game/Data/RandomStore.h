/*
 * Builds a random data tree and turns a game state into bytes, for tests that need varied but
 * repeatable data. `MakeRandomStore` resets the state, then lets `FillRandomly` fill one object
 * after another according to its schema, and `WritePack` serializes the result. All random choices
 * come from one generator in a fixed order, so an added or moved draw changes the data that a seed
 * stands for.
 */
#pragma once
#include "Game/Data/GameState.h"
#include "Game/Data/ObjectContext.h"
#include "Game/Data/StringsContext.h"
#include "Lib/Engine/GameData/ContextList.h"
#include "Platform/Base/Random.h"

namespace qd {

// Returns a random value of this type.
inline ContextValue RandomValue(Random& random, Schema::Kind kind, const std::string& text) {
    switch (kind) {
        case Schema::Kind::TEXT: return text;
        case Schema::Kind::INT: return random.Range(-1000, 1000);
        // The number is widened before the shift, so the result can exceed 32 bits.
        case Schema::Kind::LONG: return int64_t{random.Next()} << 20;
        case Schema::Kind::FLOAT: return random.Range(-10.0f, 10.0f);
        default: return ">!/objects." + text;
    }
}

// Returns any schema except that of `CostMulContext`, which has a class of its own.
inline const Schema& SchemaAt(int place) {
    const Schema& schema = Schema::All()[place % Schema::All().size()];
    return schema.Name() == "CostMulContext" ? Schema::Get("CostContext") : schema;
}

// Sets `values` random keys of an object. Keys for nodes get values, references or further objects.
inline void FillRandomly(Random& random, Context& object, const Schema& schema, int values, int depth = 0) {
    // `values` counts attempts, not keys: a plain key that is drawn twice is overwritten, and a
    // node key that has a value is skipped.
    for (int i = 0; i < values; ++i) {
        // The result is used as an index, so this relies on `Range` leaving out its upper bound.
        // The `switch` below does too: from depth 3 on it must draw only 0 to 3, the cases without
        // further objects, or the nesting would not be limited.
        const int slot = random.Range(0, schema.Count());
        const std::string key(schema.KeyAt(slot));
        const Schema::Kind kind = schema.KindOf(slot);
        const std::string text = random.Range(0, 8) == 0 ? "" : "text" + ToText(random.Range(0, 500));
        if (kind != Schema::Kind::NODE) object.SetItem(key, RandomValue(random, kind, text));
        else if (object.GetRawValue(key)) continue;  // the value must keep its type
        else switch (random.Range(0, depth > 2 ? 4 : 8)) {
                case 0: object.SetItem(key, random.Range(0, 9)); break;
                case 1: object.SetItem(key, text); break;
                // The target may be the object itself, one that is created later or one that
                // doesn't exist if there are fewer than nine objects.
                case 2: object.SetItem(key, ">!/objects.object" + ToText(random.Range(0, 9))); break;
                case 3: object.SetItem(key, ">/objects.object" + ToText(random.Range(0, 9)) + ".cost"); break;
                case 4:
                    FillRandomly(random, *object.Get<CostMulContext>(key, "/modifiers.craft"),
                        Schema::Get("CostMulContext"), 3, depth + 1);
                    break;
                case 5:
                    FillRandomly(random, *object.Get<ObjectContext>(key, "DamageTypeContext"),
                        Schema::Get("DamageTypeContext"), 5, depth + 1);
                    break;
                case 6:
                    // A draw of 3 sets the values 3, 2 and 1 in this order; a draw of 0 leaves the
                    // list empty.
                    if (const Ref<ContextList> list = object.Get<ContextList>(key))
                        for (int element = random.Range(0, 4); element > 0; --element) list->SetItem("NEW", element);
                    break;
                default: {
                    const Schema& inner = SchemaAt(random.Range(0, 1000));
                    if (const Ref<Context> map = object.Get(key))
                        FillRandomly(random, *map->Get<ObjectContext>("inner", inner), inner, 5, depth + 1);
                }
            }
    }
}

// Replaces the data tree by random definitions. `only` names the kind of definition; if it is empty, all kinds take
// turns.
inline void MakeRandomStore(GameState& store, uint64_t seed, int objects, int values, std::string_view only = {}) {
    Random random(seed);
    store.Reset();
    Context& root = Context::Root();
    Context::Scratch();  // creates a node that every data tree has
    for (int i = 0; i < objects; ++i) {
        const Schema& schema = only.empty() ? SchemaAt(i) : Schema::Get(only);
        FillRandomly(random, *root.Get<ObjectContext>("objects.object" + ToText(i), schema), schema, values);
        store.Lists().HullList.push_back("object" + ToText(i));
    }
    // A text may refer to itself or form a loop with others, as the number is drawn without regard
    // to `i`.
    const Ref<StringsContext> texts = root.Get<StringsContext>("s");
    for (int i = 0; i < 20; ++i)
        texts->SetItem("text" + ToText(i), "Text [/s.text" + ToText(random.Range(0, 20)) + ":U]");
    // The lists are set apart from the tree. They include an empty string and a number that needs
    // more than 32 bits.
    store.Lists().ABTestOverrideFiles["test"]["Ops"] = "ops.txt";
    store.Lists().CoreLookupDictionary["core"] = {"a", ""};
    store.Lists().FleetCommanderXpLevels = {0, int64_t{1} << 40};
    store.Lists().AttackableFleetLevels.push_back(New<FleetLevelRange>());
    store.Lists().AttackableFleetLevels[0]->targetMaxOffset = 5;
}

// Returns the serialized bytes, or a text with the reason if writing failed, so that a comparison
// of two packs shows the problem.
inline std::string WritePack(GameState& store) {
    Writer writer;
    store.Serialize(writer);
    return writer.HasFailed() ? "failed: " + writer.Problem() : writer.Bytes();
}

}  // namespace qd
