#pragma once
#include <string>
#include <vector>

namespace qd {

class Context;
class DynamicZelTableComponent;

// The fleets that count for an event or activity, as its container has them: rows are `UIAssets/Event/EventTarget`.
namespace TargetList {
std::vector<std::string> Of(const Context& owner);
void TellOwner(const Context& owner);  // to the rows, so that they lead to its fleets; `Show` calls it
void Show(DynamicZelTableComponent& table, const Context& owner);
}  // namespace TargetList

}  // namespace qd
