#pragma once
#include "Lib/Core/Singleton.h"
#include "Platform/Base/Text.h"
#include <map>
#include <span>

namespace qd {

// The options on the command line that begin with a plus sign: "+name" or "+name=value". Case makes no difference.
class CommandLineArgs : public Singleton<CommandLineArgs> {
public:
    void Init(std::span<const char* const> args);
    static std::string GetAlias(std::string_view command);
    bool HasOption(std::string_view opt) const { return Find(opt); }
    // False if the option is missing, or if its value can't be converted to `T`, which is logged.
    template <class T> [[nodiscard]] bool TryGetOption(std::string_view opt, T& result) const {
        const std::string* text = Find(opt);
        return text && (FromText(*text, result) || ReportBadValue(opt));
    }
    template <class T> T GetOption(std::string_view opt, T defaultResult) const {
        (void)TryGetOption(opt, defaultResult);
        return defaultResult;
    }
private:
    const std::string* Find(std::string_view opt) const;
    static bool ReportBadValue(std::string_view opt);
    std::map<std::string, std::string, std::less<>> mCommandLineArgs;
};

}  // namespace qd
