#pragma once
#include "Platform/Base/Call.h"
#include "Platform/Base/Slot.h"
#include <string_view>

// Definitions of fleets that the server creates while it runs. `FleetTemplateManager` requests them.
namespace qd::doors::FleetTemplates {

// Requests a definition by its name. Once it is loaded, `onLoaded` gets the name. If there is no such definition,
// `onLoaded` gets the name of the default one.
inline Slot<void(std::string_view name, Ref<CallWith<std::string_view>> onLoaded)> Request;

}  // namespace qd::doors::FleetTemplates
