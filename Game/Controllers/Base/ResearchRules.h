#pragma once

namespace qd {

class Context;

// Which research there is for the player, by its definition: the one place for it.
namespace ResearchRules {
// Whether its laboratory lists it: it is meant for this device, released by now, and not marked as never to be had.
bool IsListed(const Context& research);
bool CanBegin(const Context& research);  // once its laboratory is free
}  // namespace ResearchRules

}  // namespace qd
