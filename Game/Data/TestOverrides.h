#pragma once
#include "Game/Data/DefinitionParser.h"

namespace qd {

// Reads the "Ops" document of an A/B test. It defines named operations, which multiply a number by "arg1".
// "MultiplyAndRound" also rounds the result to a whole number. If the test sets a property to the name of an operation,
// the operation changes the property's present value instead. Invalid entries are logged and ignored.
DefinitionParser::Modifiers ReadModifiers(std::string_view text);

}  // namespace qd
