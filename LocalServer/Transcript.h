#pragma once
#include <deque>
#include <mutex>
#include <string>
#include <string_view>

namespace qd::server {

// The messages between clients and the server, one in each line. Messages to the server begin with ">", messages to
// clients with "<". Secrets are left out. Any thread can use this class.
class Transcript {
public:
    void Add(std::string_view line);
    std::string Text() const;  // returns only the last thousands of lines
    bool Has(std::string_view part) const { return Text().find(part) != std::string::npos; }
private:
    static constexpr size_t MAX_LINES = 5000, MAX_LENGTH = 300;
    mutable std::mutex mLock;
    std::deque<std::string> mLines;
};

}  // namespace qd::server
