#pragma once
#include "Lib/Engine/GameData/ContextPath.h"
#include <memory>
#include <optional>

namespace qd {

// A text with placeholders, parsed once: "[path]", "[path:format]", "[path@context:format]" and "[path:+?{path2}]". A
// placeholder may have others inside it. Then only the inner ones are expanded at first; their values complete the path
// of the outer one.
class ContextTemplate {
public:
    // the limit for one text, including placeholders in the values that it shows
    static constexpr int PLACEHOLDERS_MAX = 1000;
    struct Placeholder {
        std::string Before;  // the text in front of the placeholder
        ContextPath Path;
        std::optional<ContextPath> In;  // the container after an "@", in which `Inner` is expanded
        std::string Inner;
        std::optional<std::string> Format;
        std::string Operand;               // the "[path2]" of a sum
        std::vector<std::string> Choices;  // "[a]" and "[b]" of the format "s(!a,!b,)"
    };
    // Caches the result, unless the text is long.
    static std::shared_ptr<const ContextTemplate> Of(std::string_view text);
    static bool HasBrackets(std::string_view text) {
        const size_t open = text.find('[');
        return open != std::string_view::npos && text.find(']', open) != std::string_view::npos;
    }

    explicit ContextTemplate(std::string_view text);
    std::vector<Placeholder> Placeholders;
    std::string After;  // the text behind the last placeholder
};

}  // namespace qd
