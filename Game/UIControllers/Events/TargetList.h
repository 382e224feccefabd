#pragma once
#include <string>
#include <vector>

namespace qd {

class Context;
class DynamicZelTableComponent;

// Lists the fleets that count for an event or activity, in rows of `UIAssets/Event/EventTarget`.
namespace TargetList {
std::vector<std::string> Of(const Context& owner);
void TellOwner(const Context& owner);  // tells the rows whose fleets they show, so that they lead there
void Show(DynamicZelTableComponent& table, const Context& owner);
}  // namespace TargetList

}  // namespace qd
