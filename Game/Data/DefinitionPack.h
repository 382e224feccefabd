#pragma once
#include "Game/Data/ObjectContext.h"

namespace qd {

struct DefinitionLists;
class StringsContext;

// The image of a whole store of definitions: the lists, then the values of all definitions as one column for each kind,
// then the tree, in which a definition only says where its values begin. A class's keys aren't in it, so only a program
// with the same schemas can read it: compare `Schema::HashOfAll` with the one that was saved beside the pack.
class DefinitionPack {
public:
    // Reads into the given lists and root, or writes them. Neither is of use if the serializer has a `Problem` then.
    static void Serialize(Serializer& serializer, DefinitionLists& lists, Ref<Context>& root);
    // For the records in the tree.
    static void SerializeObject(ObjectContext& object, Serializer& serializer);
    static void SerializeTexts(StringsContext& texts, Serializer& serializer);

private:
    static constexpr int DEPTH_MAX = 20;  // of definitions inside definitions
    using Starts = std::array<int32_t, Schema::KINDS>;
    struct Placed {
        Ref<ObjectContext> Object;
        Starts At;  // where its values begin in the columns
        int Depth = 0;
    };
    struct Columns;
    class Reading;
    class Writing;
    static inline Reading* sReading = nullptr;
    static inline Writing* sWriting = nullptr;
};

}  // namespace qd
