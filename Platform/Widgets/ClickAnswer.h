#pragma once

namespace qd {

// While one exists, whatever happens is the result of a click, or of a key that does the same. Main thread.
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
