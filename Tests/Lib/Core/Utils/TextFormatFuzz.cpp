#include "Lib/Core/Utils/TextFormat.h"
#include "Platform/Base/Console.h"
#include "Platform/Base/Text.h"
#include "Tests/Support/Fuzz.h"

namespace qd {

// The fuzzer's bytes consist of a text, a line break and a format.
FUZZ(TextFormat) {
    const std::string_view input(reinterpret_cast<const char*>(bytes.data()), bytes.size());
    const size_t end = std::min(input.find('\n'), input.size());
    const std::string_view format = input.substr(std::min(end + 1, input.size()));
    try {
        (void)StringUtil::ExtractDefaultValue(format);
    } catch (const Error&) {}
    try {
        (void)StringUtil::ProcessTextFormat(input.substr(0, end), format);
    } catch (const Error&) {}
}

}  // namespace qd
