#pragma once

namespace qd {

class Context;

// Decides which research the player can do. `research` is the research's definition.
namespace ResearchRules {
// Whether the laboratory lists the research: it is available on this device, the server has released it, and its
// definition doesn't mark it as never available.
bool IsListed(const Context& research);
bool CanBegin(const Context& research);  // whether the research can begin as soon as the laboratory is free
}  // namespace ResearchRules

}  // namespace qd
