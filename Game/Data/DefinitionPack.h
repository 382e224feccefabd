#pragma once
#include "Game/Data/ObjectContext.h"

namespace qd {

struct DefinitionLists;
class StringsContext;

// A file with all definitions. First come the `DefinitionLists`, then the values of all definitions, then the tree of
// definitions. The values are in columns, one column for each type of value. For each definition, the tree says where
// its values begin in each column.
//
// The file doesn't contain the keys of the values, so only a program with the same schemas can read it. Compare
// `Schema::HashOfAll` with the hash that was saved beside the file.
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
        Starts At;  // where the definition's values begin in each column
        int Depth = 0;
    };
    struct Columns;
    class Reading;
    class Writing;
    static inline Reading* sReading = nullptr;
    static inline Writing* sWriting = nullptr;
};

}  // namespace qd
