#pragma once
#include "Lib/Engine/GameData/ContextPath.h"
#include <memory>
#include <optional>

namespace qd {

// A text with placeholders, which is parsed only once. Placeholders have the forms "[path]", "[path:format]",
// "[path@context:format]" and "[path:+?{path2}]", which adds two values. They can be nested, as in "[ships.[id].name]".
// The inner ones are then replaced first and complete the path of the outer one.
class ContextTemplate {
public:
    // The maximum for one text, including placeholders in its values.
    static constexpr int PLACEHOLDERS_MAX = 1000;
    struct Placeholder {
        std::string Before;  // the text between the previous placeholder and this one
        ContextPath Path;
        std::optional<ContextPath> In;  // the path after an "@"; `Inner` is evaluated in the container there
        std::string Inner;
        std::optional<std::string> Format;
        std::string Operand;  // "[path2]" if two values are added
        // the paths "a" and "b" if the format chooses between two values: "s(!a,!b,)"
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
