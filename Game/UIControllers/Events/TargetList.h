#pragma once
#include <string>
#include <vector>

namespace qd {

class Context;
class DynamicZelTableComponent;

// The list of fleets that count for an event or activity. The rows use `UIAssets/Event/EventTarget`.
namespace TargetList {
std::vector<std::string> Of(const Context& owner);
void TellOwner(const Context& owner);  // writes down the event or activity, so that the rows can lead to its sector
void Show(DynamicZelTableComponent& table, const Context& owner);
}  // namespace TargetList

}  // namespace qd
