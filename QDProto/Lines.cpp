/*
 * Shortens passes for logs and splits answer lines into tokens. Split first cuts at the commas,
 * then, if it has a table, resolves the tokens with a tilde from left to right, so a key defined
 * early in a line can be used later in the same line.
 */
#include "QDProto/Lines.h"

namespace qd {

std::string WithoutPasses(std::string_view text) {
    constexpr size_t SHORTEST = 16;
    std::string shown;
    for (size_t bar = text.find('|'); bar != text.npos; bar = text.find('|')) {
        const size_t end = std::min(text.find_first_not_of("0123456789abcdef-", bar + 1), text.size());
        shown += text.substr(0, bar + 1);
        // The distance includes the bar, so only a run of 16 or more characters after it is
        // replaced.
        if (end - bar > SHORTEST) {
            shown += "...";
            text.remove_prefix(end);
        } else text.remove_prefix(bar + 1);
    }
    return shown += text;
}

int LineTokens::Split(std::string_view line, StringTable* table) {
    mTokens.clear();
    mRecalled.clear();
    for (size_t comma; (comma = line.find(',')) != std::string_view::npos; line.remove_prefix(comma + 1))
        mTokens.push_back(line.substr(0, comma));
    mTokens.push_back(line);
    if (!table) return 0;

    int unexplained = 0;
    for (std::string_view& token : mTokens) {
        const size_t tilde = token.find('~');
        if (tilde == std::string_view::npos) continue;
        const std::string_view name = token.substr(tilde + 1);
        if (tilde == 0) {
            const auto found = table->find(name);
            unexplained += found == table->end();
            // Sharing ownership of the text keeps this token valid even if a later token gives the
            // key a new text.
            token = found == table->end() ? std::string_view() : *mRecalled.emplace_back(found->second);
        } else if (name.find('~') == std::string_view::npos) {
            token = token.substr(0, tilde);
            table->insert_or_assign(std::string(name), std::make_shared<const std::string>(token));
        }
    }
    return unexplained;
}

}  // namespace qd
