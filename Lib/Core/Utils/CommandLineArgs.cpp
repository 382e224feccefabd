/*
 * Reads the options into a map of texts, which are converted only when someone asks for a type.
 * `Init` and `Find` both pass names through `GetAlias`, so their keys match in any case. A further
 * `Init` drops the earlier options.
 */
#include "Lib/Core/Utils/CommandLineArgs.h"
#include "Lib/Core/Logger.h"
#include "Platform/Base/Culture.h"

namespace qd {

void CommandLineArgs::Init(std::span<const char* const> args) {
    mCommandLineArgs.clear();
    for (std::string_view arg : args) {
        if (!arg.starts_with('+')) continue;
        arg.remove_prefix(1);
        const size_t sign = arg.find('=');
        const std::string_view value = sign == arg.npos ? "" : arg.substr(sign + 1);
        // "+Speed=5" stores "5" for "speed", and "+fast" stores an empty text. An argument with a
        // second equals sign, such as "+a=b=c", is skipped. If an option is repeated, the last
        // value counts.
        if (value.find('=') == value.npos) mCommandLineArgs[GetAlias(arg.substr(0, sign))] = value;
    }
}

std::string CommandLineArgs::GetAlias(std::string_view command) {
    std::string name;
    AppendLower(name, command);
    // Both names share one key, so "+userid=7" also answers a request for "mockid".
    return name == "userid" ? "mockid" : name;
}

const std::string* CommandLineArgs::Find(std::string_view opt) const {
    const auto found = mCommandLineArgs.find(GetAlias(opt));
    return found == mCommandLineArgs.end() ? nullptr : &found->second;
}

bool CommandLineArgs::ReportBadValue(std::string_view opt) {
    Log::GetLoggerForClass<CommandLineArgs>().Error("Failed to convert command line opt ", opt);
    return false;
}

}  // namespace qd
