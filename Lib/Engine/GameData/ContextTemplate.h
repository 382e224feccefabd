#pragma once
#include "Lib/Engine/GameData/ContextPath.h"
#include <memory>
#include <optional>

namespace qd {

// A text with placeholders, which is parsed only once. A placeholder stands for a value in the data tree:
// - "[path]" is the value at this path
// - "[path:format]" is the value in a certain format
// - "[path@container]" is the value at this path in another container
// - "[path:+?{path2}]" is the sum of two values
//
// In a nested placeholder, such as "[ships.[id].name]", the inner one is replaced first.
class ContextTemplate {
public:
    // The maximum for one text, including placeholders in its values.
    static constexpr int PLACEHOLDERS_MAX = 1000;
    struct Placeholder {
        std::string Before;  // the text between the previous placeholder and this one
        ContextPath Path;
        // Only for "[path@container]": `In` is the path of the container, and `Inner` is the rest, such as "[path]".
        std::optional<ContextPath> In;
        std::string Inner;
        std::optional<std::string> Format;
        std::string Operand;  // "[path2]" if two values are added
        // Only for the format "s(POSITIVE,ZERO,NEGATIVE)", which shows one of three texts, depending on the sign of the
        // value. Instead of a text, the format can contain a path to a text, such as "!path". This list contains these
        // paths as placeholders, such as "[path]".
        std::vector<std::string> Choices;
    };
    // Keeps the result for the next call, unless the text is long.
    static std::shared_ptr<const ContextTemplate> Of(std::string_view text);
    static bool HasBrackets(std::string_view text) {
        const size_t open = text.find('[');
        return open != std::string_view::npos && text.find(']', open) != std::string_view::npos;
    }

    explicit ContextTemplate(std::string_view text);
    std::vector<Placeholder> Placeholders;
    std::string After;  // the text after the last placeholder
};

}  // namespace qd
