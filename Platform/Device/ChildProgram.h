#pragma once
#include <memory>
#include <string>
#include <vector>

namespace qd {

// Another program that this one needs. Its input ends with this object, or with this program, however that ends.
class ChildProgram {
public:
    // Null when there is none of that name. No shell reads the arguments.
    static std::unique_ptr<ChildProgram> Start(const std::vector<std::string>& arguments);
    ~ChildProgram();  // waits until it has ended
    ChildProgram(const ChildProgram&) = delete;

    std::string Read();  // waits for what it says next; empty once it has said all
    void Write(std::string_view text) const;
    bool HasEnded() const;
    void Stop();  // for one that doesn't look at its input. Any thread
private:
    ChildProgram(int program, int input, int output) : mProgram(program), mInput(input), mOutput(output) {}
    const int mProgram, mInput, mOutput;
};

}  // namespace qd
