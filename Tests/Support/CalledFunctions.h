#pragma once
#include <functional>
#include <string>
#include <vector>

namespace qd {

// What this program consists of, by the names of its code: "qd::Scheduler::Update()".
struct ProgramSymbol {
    std::string Name;
    void* Address;
    size_t Size;
    bool IsFunction;
};
std::vector<ProgramSymbol> ListProgramSymbols(const std::function<bool(const ProgramSymbol& symbol)>& wants);

// Notes the first call of each function, by a trap at its first instruction that is gone after it. One at a time.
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
