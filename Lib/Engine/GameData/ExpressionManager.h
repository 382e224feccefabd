#pragma once
#include "Lib/Core/Logger.h"
#include "Lib/Core/Singleton.h"
#include "Lib/Engine/GameData/Context.h"
#include <functional>
#include <unordered_map>

namespace qd {

// A condition of the interface.
struct Expression {
    std::function<bool(const Context& context)> Holds;  // must not change anything
    std::string Binds;  // the paths of the values that the condition reads, such as "[cur][/hud.state]"
};

// Conditions that template files use by name. A name looks like a formula, "[battle.state]==['none']", but isn't
// evaluated: a function in the code tests the condition. Main thread.
class ExpressionManager : public Singleton<ExpressionManager> {
public:
    using Predicate = std::function<bool(const Context& context)>;
    // Throws if the name is already registered. Without `binds`, the condition depends on the values in brackets in its
    // name.
    void Register(std::string_view name, Predicate holds, std::optional<std::string> binds = {});
    // The result stays valid until the client ends, so keep it. An unknown name is reported as an error and gives a
    // condition that is never met.
    const Expression& Lookup(std::string_view name);
    bool IsRegistered(std::string_view name) const { return mExpressions.contains(std::string(name)); }
    void UnRegisterAll() { mExpressions.clear(); }
    static bool FailedLookupFunction(const Context&) { return false; }
private:
    static constexpr Logger log = Log::GetLoggerForClass<ExpressionManager>();
    std::unordered_map<std::string, const Expression*> mExpressions;
    std::vector<std::string> mErrorExpressions;
};

}  // namespace qd
