#pragma once

namespace qd {

// Exists while a click is handled, or a key with the same effect. Whatever happens in that time is the result of the
// player's input. Main thread only.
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
