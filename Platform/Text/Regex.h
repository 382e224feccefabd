#pragma once
#include <array>
#include <functional>
#include <memory>
#include <string>
#include <string_view>

namespace qd {

// A regular expression for UTF-8 texts, written as in Perl. "\w", "\d" and "\s" only match ASCII characters. A search
// that takes too many steps is logged and finds nothing, so patterns and texts can come from untrusted sources. Any
// thread can use it.
class Regex {
public:
    enum class Letters { EXACT, ANY_CASE };
    // The whole match, then its groups. Groups that weren't used are empty.
    using Match = std::array<std::string_view, 10>;

    // Throws an `Error` for an invalid pattern.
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
