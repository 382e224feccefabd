#pragma once
#include "Game/Data/DefinitionParser.h"

namespace qd {

// The "Ops" document of a test: {"objects": [{"type": "Cheaper", "command": "Multiply", "arg1": "0.5"}]}. Where a
// variant's document gives a property the value "Cheaper", half of what stands there becomes the value.
// "MultiplyAndRound" gives whole numbers. What is wrong is logged and left out.
DefinitionParser::Modifiers ReadModifiers(std::string_view text);

}  // namespace qd
