#pragma once
#include <memory>
#include <string>
#include <vector>

namespace qd {

// A program that this one starts and talks to. Its input closes when this object is deleted, or when this program ends
// in any way.
class ChildProgram {
public:
    // Null when there is none of that name. No shell reads the arguments.
    static std::unique_ptr<ChildProgram> Start(const std::vector<std::string>& arguments);
    ~ChildProgram();  // waits until the program has ended
    ChildProgram(const ChildProgram&) = delete;

    std::string Read();  // waits for its next output; empty once there will be no more
    void Write(std::string_view text) const;
    bool HasEnded() const;
    void Stop();  // ends a program that doesn't look at its input. Any thread
private:
    ChildProgram(int program, int input, int output) : mProgram(program), mInput(input), mOutput(output) {}
    const int mProgram, mInput, mOutput;
};

}  // namespace qd
