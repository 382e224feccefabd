#pragma once
#include <string>
#include <vector>

namespace qd {

class Context;
class DynamicZelTableComponent;

// Lists the fleets that count for an event or activity. The template of the rows is `UIAssets/Event/EventTarget`.
namespace TargetList {
std::vector<std::string> Of(const Context& owner);
// call this before the list is shown: notes the event or activity, so that the rows can lead to its sector
void SetOwner(const Context& owner);
void Show(DynamicZelTableComponent& table, const Context& owner);
}  // namespace TargetList

}  // namespace qd
