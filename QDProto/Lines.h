// Reads the text answers of servers: lines in which commas separate the values. Values can't be quoted or escaped.
#pragma once
#include <map>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace qd {

// Calls `use` for each line that isn't empty. Carriage returns are removed.
template <class Use> void ForEachLine(std::string_view text, Use use) {
    std::string clean;
    if (text.find('\r') != std::string_view::npos) text = clean = text, std::erase(clean, '\r'), text = clean;
    while (!text.empty()) {
        const std::string_view line = text.substr(0, text.find('\n'));
        text.remove_prefix(std::min(text.size(), line.size() + 1));
        if (!line.empty()) use(line);
    }
}

// Returns the text for logs: removes the passes from battle addresses such as "501|PASS", since anybody with a pass can
// join the battle.
std::string WithoutPasses(std::string_view text);

// Texts that a server sends only once. "value~key" gives a text a key. From then on, "~key" stands for the text.
using StringTable = std::map<std::string, std::shared_ptr<const std::string>, std::less<>>;

// The values of one line, which are called tokens. They refer to the text of the line, which must exist as long as they
// are used. One object can be used for many lines.
class LineTokens {
public:
    // Splits a line. If it contains a key that isn't in `table`, `data()` of this token is null. Returns the number of
    // such keys.
    int Split(std::string_view line, StringTable* table = nullptr);
    operator std::span<const std::string_view>() const { return mTokens; }
    size_t size() const { return mTokens.size(); }
    std::string_view operator[](size_t index) const { return mTokens[index]; }
private:
    std::vector<std::string_view> mTokens;
    // Keeps texts from the table in memory, since the table may change while the line is being handled.
    std::vector<std::shared_ptr<const std::string>> mRecalled;
};

}  // namespace qd
