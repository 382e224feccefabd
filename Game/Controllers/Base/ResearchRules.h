#pragma once

namespace qd {

class Context;

// Decides which research the player can do. `research` is its definition.
namespace ResearchRules {
// Whether the laboratory lists it: it is meant for this device, released by now, and not marked as unavailable for
// ever.
bool IsListed(const Context& research);
bool CanBegin(const Context& research);  // whether it can begin once the laboratory is free
}  // namespace ResearchRules

}  // namespace qd
