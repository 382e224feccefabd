#pragma once
#include "Lib/Core/Logger.h"
#include "Lib/Core/Singleton.h"
#include "Lib/Engine/GameData/Context.h"
#include <unordered_map>

namespace qd {

// The conditions of the interface, by their exact text: "[battle.state]==['none']". The text is only a name; the
// predicate is code. Look one up once and keep it.
class ExpressionManager : public Singleton<ExpressionManager> {
public:
    using Predicate = std::function<bool(const Context& context)>;
    void Register(std::string_view expression, Predicate predicate);        // throws when there is one already
    // One that is always false, and a report, when there is none.
    Predicate Lookup(std::string_view expression);
    void UnRegisterAll() { mExpressions.clear(); }
    static bool FailedLookupFunction(const Context&) { return false; }
private:
    static constexpr Logger log = Log::GetLoggerForClass<ExpressionManager>();
    std::unordered_map<std::string, Predicate> mExpressions;
    std::vector<std::string> mErrorExpressions;
};

}  // namespace qd
