#pragma once
#include <string>
#include <vector>

namespace qd {

class Context;
class DynamicZelTableComponent;

// Lists the fleets that count for an event or activity. The template of the rows is `UIAssets/Event/EventTarget`.
namespace TargetList {
std::vector<std::string> Of(const Context& owner);
// Call this before the list is shown. It sets the sector to which the buttons in the list lead.
void SetOwner(const Context& owner);
void Show(DynamicZelTableComponent& table, const Context& owner);
}  // namespace TargetList

}  // namespace qd
