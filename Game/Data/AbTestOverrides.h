#pragma once
#include "Game/Data/DefinitionParser.h"

namespace qd {

// Reads the calculations that an A/B test defines. Each has a name and multiplies a number by a factor; some also round
// the result. The test can name a calculation in place of a property's new value. Invalid entries are logged and
// ignored.
DefinitionParser::Modifiers ReadAbTestModifiers(std::string_view text);

}  // namespace qd
