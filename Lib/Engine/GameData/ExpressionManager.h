#pragma once
#include "Lib/Core/Logger.h"
#include "Lib/Core/Singleton.h"
#include "Lib/Engine/GameData/Context.h"
#include <functional>
#include <unordered_map>

namespace qd {

// A condition of the interface: a test, and the values on which it depends.
struct Expression {
    std::function<bool(const Context& context)> Holds;  // must change nothing
    std::string Binds;                                  // "[cur][/hud.state]"
};

// All expressions, identified by their exact text: "[battle.state]==['none']". The text is only a name and isn't
// evaluated; the condition is a function.
class ExpressionManager : public Singleton<ExpressionManager> {
public:
    using Predicate = std::function<bool(const Context& context)>;
    // Throws when the name is taken. Without `binds`, the condition depends on the placeholders in its name.
    void Register(std::string_view name, Predicate holds, std::optional<std::string> binds = {});
    // The result is valid as long as the program runs, so look it up only once. An unknown name is reported, and gives
    // a condition that never holds.
    const Expression& Lookup(std::string_view name);
    bool IsRegistered(std::string_view name) const { return mExpressions.contains(std::string(name)); }
    void UnRegisterAll() { mExpressions.clear(); }  // expressions that were looked up stay valid
    static bool FailedLookupFunction(const Context&) { return false; }
private:
    static constexpr Logger log = Log::GetLoggerForClass<ExpressionManager>();
    std::unordered_map<std::string, const Expression*> mExpressions;
    std::vector<std::string> mErrorExpressions;
};

}  // namespace qd
