#pragma once
#include "Game/Data/ObjectContext.h"
#include "Platform/Base/JsonForward.h"

namespace qd {

// A new node for a record, with the values that its kind starts with; they count until the record names them. Without a
// schema, the record's "tag" says what it is; an unknown one gives a plain map.
Ref<Context> CreateDefinition(const Json& record, std::string_view id, std::string_view schema);

// What a definition derives from its own record, once all of that is written.
void DeriveFromRecord(ObjectContext& object, const Json& record);

// The tags of what stands in a player's base.
bool IsModuleTag(std::string_view tag);

}  // namespace qd
