#pragma once
#include "Game/Data/ObjectContext.h"
#include "Platform/Base/JsonForward.h"

namespace qd {

// Creates the node for a record, with the start values of its kind. If `schema` is empty, the record's "tag" decides
// the kind. An unknown tag gives a plain map.
Ref<Context> CreateDefinition(const Json& record, std::string_view id, std::string_view schema);

// Writes the values that follow from a definition's own record, once the whole record is written.
void DeriveFromRecord(ObjectContext& object, const Json& record);

// Whether objects with this tag are buildings of a player's base.
bool IsModuleTag(std::string_view tag);

}  // namespace qd
