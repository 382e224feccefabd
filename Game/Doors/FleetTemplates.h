#pragma once
#include "Platform/Base/Call.h"
#include "Platform/Base/Slot.h"
#include <string_view>

// Definitions of fleets that the server creates while it runs. `FleetTemplateManager` provides this function.
namespace qd::doors::FleetTemplates {

// Requests a definition by its name. The call gets this name once the definition is loaded. If there is no such
// definition, the call gets the name of the default one.
inline Slot<void(std::string_view name, Ref<CallWith<std::string_view>> onLoaded)> Request;

}  // namespace qd::doors::FleetTemplates
