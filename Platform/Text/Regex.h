#pragma once
#include <array>
#include <functional>
#include <memory>
#include <string>
#include <string_view>

namespace qd {

// A regular expression over UTF-8, in Perl's language; "\w", "\d" and "\s" know ASCII only. Any thread. A search that
// takes too many steps finds nothing and is logged, so patterns and texts may come from outside.
class Regex {
public:
    enum class Letters { EXACT, ANY_CASE };
    // The whole match and its groups, as parts of the text; empty where not used.
    using Match = std::array<std::string_view, 10>;

    // throws an `Error` for a broken pattern
    explicit Regex(std::string_view pattern, Letters letters = Letters::EXACT);
    bool IsMatch(std::string_view text) const {
        Match match;
        return Find(text, match);
    }
    bool Find(std::string_view text, Match& match, size_t from = 0) const;
    void ForEach(std::string_view text, const std::function<void(const Match& match)>& tell) const;
    std::string Replace(std::string_view text, const std::function<std::string(const Match& match)>& replacement) const;
private:
    std::shared_ptr<const void> mCode;
};

}  // namespace qd
