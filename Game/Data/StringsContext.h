#pragma once
#include "Lib/Engine/GameData/ContextMap.h"

namespace qd {

// The texts of the player's language. They are under "s" in the data tree, and are used as in "[/s.base]". Writing a
// value that isn't a text clears the key.
class StringsContext final : public ContextMap {
public:
    StringsContext() : ContextMap(Is::MAP) {}
    bool WriteKey(const ContextKey& key, ContextValue value) override;
    void TriggerRebind() override {}
    // works only as part of a `DefinitionPack`, which holds the texts
    void Serialize(Serializer& serializer) override;
};

}  // namespace qd
