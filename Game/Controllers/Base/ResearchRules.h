#pragma once

namespace qd {

class Context;

// Decides which research the player can do. `research` is its definition.
namespace ResearchRules {
// Whether the laboratory lists the research: it is meant for this device, the server has released it, and it isn't
// marked as unavailable for ever.
bool IsListed(const Context& research);
bool CanBegin(const Context& research);  // whether the research can begin once the laboratory is free
}  // namespace ResearchRules

}  // namespace qd
