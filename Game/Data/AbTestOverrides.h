#pragma once
#include "Game/Data/DefinitionParser.h"

namespace qd {

// Reads the operations that an A/B test defines. Each has a name and multiplies a number by a factor; some also round
// the result. If the test sets a property to the name of an operation, the property's present value is changed by the
// operation. Invalid entries are logged and ignored.
DefinitionParser::Modifiers ReadAbTestModifiers(std::string_view text);

}  // namespace qd
