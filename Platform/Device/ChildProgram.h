#pragma once
#include <memory>
#include <string>
#include <vector>

namespace qd {

// Starts another program and exchanges text with it. The other program's input is closed when this object is deleted,
// or when this program ends in any way.
class ChildProgram {
public:
    // Returns null if there is no program of that name. The arguments aren't passed through a shell.
    static std::unique_ptr<ChildProgram> Start(const std::vector<std::string>& arguments);
    ~ChildProgram();  // waits until the program has ended
    ChildProgram(const ChildProgram&) = delete;

    std::string Read();  // waits for the next output; empty: there won't be any more
    void Write(std::string_view text) const;
    bool HasEnded() const;
    void Stop();  // ends a program that doesn't notice that its input is closed. Any thread
private:
    ChildProgram(int program, int input, int output) : mProgram(program), mInput(input), mOutput(output) {}
    const int mProgram, mInput, mOutput;
};

}  // namespace qd
