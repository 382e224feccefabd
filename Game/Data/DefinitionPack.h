#pragma once
#include "Game/Data/ObjectContext.h"

namespace qd {

struct DefinitionLists;
class StringsContext;

// A file with all definitions. First come the `DefinitionLists`, then a column for each kind of value with the values
// of all definitions, then the tree, in which a definition has only the place of its first value in each column. The
// file doesn't hold the keys of the values, so only a program with the same schemas can read it: compare
// `Schema::HashOfAll` with the hash that was saved beside the pack.
class DefinitionPack {
public:
    // Reads a pack into the lists and the root, or writes them. If the serializer has a `Problem` afterwards, the
    // result is of no use.
    static void Serialize(Serializer& serializer, DefinitionLists& lists, Ref<Context>& root);
    // The objects in the tree call these to read or write their values.
    static void SerializeObject(ObjectContext& object, Serializer& serializer);
    static void SerializeTexts(StringsContext& texts, Serializer& serializer);

private:
    static constexpr int DEPTH_MAX = 20;  // how deep definitions may lie inside each other
    using Starts = std::array<int32_t, Schema::KINDS>;
    struct Placed {
        Ref<ObjectContext> Object;
        Starts At;  // the places in the columns where the definition's values begin
        int Depth = 0;
    };
    struct Columns;
    class Reading;
    class Writing;
    static inline Reading* sReading = nullptr;
    static inline Writing* sWriting = nullptr;
};

}  // namespace qd
