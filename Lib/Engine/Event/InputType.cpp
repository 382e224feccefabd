#include "Lib/Engine/Event/InputType.h"
#include "Platform/Base/Text.h"

namespace qd {

void AppendText(std::string& text, InputCode code) {
    const std::string_view gesture = EnumName(static_cast<INPUT_TYPE>(code.Value()));
    if (gesture.empty()) AppendText(text, code.Value());
    else text += gesture;
}

}  // namespace qd
