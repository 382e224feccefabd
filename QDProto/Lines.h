// Replies as text: lines, and in each line tokens between commas. Nothing is quoted or escaped.
#pragma once
#include <map>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace qd {

// Calls `use` with each line that isn't empty. Carriage returns are no part of the text.
template <class Use> void ForEachLine(std::string_view text, Use use) {
    std::string clean;
    if (text.find('\r') != std::string_view::npos) text = clean = text, std::erase(clean, '\r'), text = clean;
    while (!text.empty()) {
        const std::string_view line = text.substr(0, text.find('\n'));
        text.remove_prefix(std::min(text.size(), line.size() + 1));
        if (!line.empty()) use(line);
    }
}

// For logs: a battle's address, "501|PASS", lets in whoever has it, so what stands behind the bar is left out.
std::string WithoutPasses(std::string_view text);

// Texts that a server sends once and names: "value~key" is a value that gets a name, "~key" stands for it from then on.
using StringTable = std::map<std::string, std::shared_ptr<const std::string>, std::less<>>;

// The tokens of one line. They point into the line, which has to last as long. One object takes one line after the
// other.
class LineTokens {
public:
    // Returns how many names the table doesn't know. Such a token has no text: its `data()` is null, unlike that of an
    // empty one.
    int Split(std::string_view line, StringTable* table = nullptr);
    operator std::span<const std::string_view>() const { return mTokens; }
    size_t size() const { return mTokens.size(); }
    std::string_view operator[](size_t index) const { return mTokens[index]; }
private:
    std::vector<std::string_view> mTokens;
    // Keeps the texts from the table alive, since it may get new ones while a line is handled.
    std::vector<std::shared_ptr<const std::string>> mRecalled;
};

}  // namespace qd
