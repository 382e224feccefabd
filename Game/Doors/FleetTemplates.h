#pragma once
#include "Platform/Base/Call.h"
#include "Platform/Base/Slot.h"
#include <string_view>

// Definitions of fleets that the server makes up while it runs. `FleetTemplateManager` opens this door.
namespace qd::doors::FleetTemplates {

// Requests a definition. The call gets the name once the definition is there, or the default in its place.
inline Slot<void(std::string_view name, Ref<CallWith<std::string_view>> onLoaded)> Request;

}  // namespace qd::doors::FleetTemplates
