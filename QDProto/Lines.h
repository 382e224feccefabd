// Answers as text: lines, each with tokens that are separated by commas. Nothing is quoted or escaped.
#pragma once
#include <map>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace qd {

// Calls `use` for each line that isn't empty, without carriage returns.
template <class Use> void ForEachLine(std::string_view text, Use use) {
    std::string clean;
    if (text.find('\r') != std::string_view::npos) text = clean = text, std::erase(clean, '\r'), text = clean;
    while (!text.empty()) {
        const std::string_view line = text.substr(0, text.find('\n'));
        text.remove_prefix(std::min(text.size(), line.size() + 1));
        if (!line.empty()) use(line);
    }
}

// For logs: removes the passes from battle addresses such as "501|PASS", since anybody with a pass can join the battle.
std::string WithoutPasses(std::string_view text);

// Texts to which a server has given a name. "value~key" names a value, and from then on "~key" stands for it.
using StringTable = std::map<std::string, std::shared_ptr<const std::string>, std::less<>>;

// The tokens of one line. They refer to the text of the line, which must exist as long as they are used. One object can
// be used for many lines.
class LineTokens {
public:
    // Returns how many names aren't in the table. The `data()` of such a token is null, while an empty token has a
    // pointer.
    int Split(std::string_view line, StringTable* table = nullptr);
    operator std::span<const std::string_view>() const { return mTokens; }
    size_t size() const { return mTokens.size(); }
    std::string_view operator[](size_t index) const { return mTokens[index]; }
private:
    std::vector<std::string_view> mTokens;
    // Keeps the texts from the table in memory, since the table may change while a line is handled.
    std::vector<std::shared_ptr<const std::string>> mRecalled;
};

}  // namespace qd
