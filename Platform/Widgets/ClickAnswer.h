#pragma once

namespace qd {

// While one lives, all that happens is what a click has asked for, or a key in its place. Main thread.
class ClickAnswer {
public:
    ClickAnswer() { ++sCount; }
    ~ClickAnswer() { --sCount; }
    ClickAnswer(const ClickAnswer&) = delete;
    static bool IsUnderWay() { return sCount > 0; }
private:
    inline static int sCount = 0;
};

}  // namespace qd
