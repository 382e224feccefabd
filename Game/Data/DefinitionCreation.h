#pragma once
#include "Game/Data/ObjectContext.h"
#include "Platform/Base/JsonForward.h"

namespace qd {

// Creates the node of a definition in the data tree, with the start values of its kind. If `schema` is empty, the "tag"
// in `record` decides the kind. An unknown tag gives a plain map.
Ref<Context> CreateDefinition(const Json& record, std::string_view id, std::string_view schema);

// Writes the values that are derived from other values of the definition. Call this once the whole record is written to
// `object`.
void DeriveFromRecord(ObjectContext& object, const Json& record);

// Whether objects with this tag are buildings of a player's base.
bool IsModuleTag(std::string_view tag);

}  // namespace qd
