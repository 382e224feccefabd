#pragma once
#include <deque>
#include <mutex>
#include <string>
#include <string_view>

namespace qd::server {

// What clients and server have told each other, a line each: ">" to the server, "<" to the client. Any thread. No
// secret is in it: messages show what a log may show.
class Transcript {
public:
    void Add(std::string_view line);
    std::string Text() const;  // the last thousands of lines
    bool Has(std::string_view part) const { return Text().find(part) != std::string::npos; }
private:
    static constexpr size_t MAX_LINES = 5000, MAX_LENGTH = 300;
    mutable std::mutex mLock;
    std::deque<std::string> mLines;
};

}  // namespace qd::server
