#pragma once
#include "Game/Data/DefinitionParser.h"

namespace qd {

// Reads the "Ops" document of an A/B test: {"objects": [{"type": "Cheaper", "command": "Multiply", "arg1": "0.5"}]}. If
// the document of a variant gives a property the value "Cheaper", the property's present value is halved.
// "MultiplyAndRound" also rounds the result to a whole number. Invalid entries are logged and ignored.
DefinitionParser::Modifiers ReadModifiers(std::string_view text);

}  // namespace qd
