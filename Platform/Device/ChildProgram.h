#pragma once
#include <memory>
#include <string>
#include <vector>

namespace qd {

// Starts another program and exchanges text with it. The other program's input is closed when this object is deleted,
// or when this program ends in any way.
class ChildProgram {
public:
    // Returns null if there is no such program. `arguments` begins with its name. No shell is involved.
    static std::unique_ptr<ChildProgram> Start(const std::vector<std::string>& arguments);
    ~ChildProgram();  // waits until the other program has ended
    ChildProgram(const ChildProgram&) = delete;

    std::string Read();
    void Write(std::string_view text) const;
    bool HasEnded() const;
    void Stop();  // ends the program at once; any thread can call this
private:
    ChildProgram(int program, int input, int output) : mProgram(program), mInput(input), mOutput(output) {}
    const int mProgram, mInput, mOutput;
};

}  // namespace qd
