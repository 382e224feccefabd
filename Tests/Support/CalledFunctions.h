#pragma once
#include <functional>
#include <string>
#include <vector>

namespace qd {

// A function or variable of this program. Its name looks like "qd::Scheduler::Update()".
struct ProgramSymbol {
    std::string Name;
    void* Address;
    size_t Size;
    bool IsFunction;
};
std::vector<ProgramSymbol> ListProgramSymbols(const std::function<bool(const ProgramSymbol& symbol)>& wants);

// Records which functions were called. Each function's first instruction is replaced by a trap until the first call.
// There can be only one such object at a time.
class CalledFunctions {
public:
    explicit CalledFunctions(std::vector<ProgramSymbol> functions);
    ~CalledFunctions();
    CalledFunctions(const CalledFunctions&) = delete;
    std::vector<std::string> NeverCalled() const;
    size_t Count() const { return mFunctions.size(); }
private:
    std::vector<ProgramSymbol> mFunctions;
};

}  // namespace qd
