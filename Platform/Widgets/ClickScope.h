#pragma once

namespace qd {

// Exists while a click is handled, or a key that does the same. Everything that happens meanwhile is the result of the
// player's input. Main thread.
class ClickScope {
public:
    ClickScope() { ++sCount; }
    ~ClickScope() { --sCount; }
    ClickScope(const ClickScope&) = delete;
    static bool IsActive() { return sCount > 0; }
private:
    inline static int sCount = 0;
};

}  // namespace qd
