#pragma once
#include "Lib/Engine/GameData/ContextMap.h"

namespace qd {

// The texts of the player's language, under "s" in the data tree: "[/s.base]". A value that isn't a text empties its
// key.
class StringsContext final : public ContextMap {
public:
    StringsContext() : ContextMap(Is::MAP) {}
    bool WriteKey(const ContextKey& key, ContextValue value) override;
    void TriggerRebind() override {}
    void Serialize(Serializer& serializer) override;  // only as part of a `DefinitionPack`, which keeps the texts
};

}  // namespace qd
