#include "Client/Options.h"
#include "Lib/Core/Utils/CommandLineArgs.h"
#include "Platform/Base/Console.h"
#include "Platform/Base/Text.h"
#include "Platform/Device/PhoneSimulationOptions.h"
#include <fmt/format.h>

namespace qd {
namespace {

struct Flag {
    // `Value` is what the help shows behind the flag, such as "FILE"; empty if the flag has no value
    std::string_view Name, Value, Help;
    bool (*Set)(Options& options, std::string_view value);
    std::string_view OrElse = {};  // the value that is used if the command line gives none
};

bool ReadSize(Options& options, std::string_view value) {
    const size_t cross = value.find('x');
    return cross != value.npos && FromText(value.substr(0, cross), options.Width)
        && FromText(value.substr(cross + 1), options.Height) && std::min(options.Width, options.Height) >= 64
        && std::max(options.Width, options.Height) <= 8192;
}

constexpr Flag FLAGS[] = {
    {"--help", "", "prints this", [](Options& options, std::string_view) { return options.WantsHelp = true; }},
    {"--version", "", "prints the version",
        [](Options& options, std::string_view) { return options.WantsVersion = true; }},
    {"--headless", "", "draws off screen and saves pictures and a log in a new folder below out/",
        [](Options& options, std::string_view) { return options.IsHeadless = true; }},
    {"--data-dir", "FOLDER", "takes the game's content from there",
        [](Options& options, std::string_view value) { return options.DataFolder = value, !value.empty(); }},
    {"--settings-dir", "FOLDER", "keeps the player's settings there",
        [](Options& options, std::string_view value) { return options.SettingsFolder = value, !value.empty(); }},
    {"--size", "WIDTHxHEIGHT", "opens a window of so many pixels, from 64 to 8192", &ReadSize},
    {"--scene", "NAME", "starts a developers' scene instead of the game: GfxScene, another one, or a file such as Ship",
        [](Options& options, std::string_view value) { return options.Scene = value, !value.empty(); }, "GfxScene"},
    {"--show", "TEMPLATE", "shows a part of the interface, such as Parts/Window",
        [](Options& options, std::string_view value) { return options.ShownTemplate = value, !value.empty(); }},
    {"--local", "", "plays with a local server, as ./run always does",
        [](Options& options, std::string_view) { return options.IsLocal = true; }},
    {"--servers", "FILE",
        "plays on the servers that this file names; without it, on those of servers.json among the settings",
        [](Options& options, std::string_view value) { return options.ServersFile = value, !value.empty(); }},
    {"--link", "COMMAND", "opens a link into the game, such as launch=itemmarket",
        [](Options& options, std::string_view value) { return options.Link = value, !value.empty(); }},
    {"--frames", "NUMBER", "ends after so many frames",
        [](Options& options, std::string_view value) { return FromText(value, options.Frames) && options.Frames > 0; }},
};

}  // namespace

std::string Options::Read(std::span<char*> arguments) {
    for (size_t i = 0; i < arguments.size(); ++i) {
        const std::string_view name = arguments[i];
        if (name.starts_with('+')) {
            const size_t sign = name.find('=');
            const std::string_view option = name.substr(1, std::min(sign, name.size()) - 1),
                                   value = sign == name.npos ? "" : name.substr(sign + 1);
            if (PhoneSimulationOptions::IsSwitch(option) && !PhoneSimulationOptions::Set(option, value))
                return fmt::format("\"{}\" is no value for +{}.", value, option);
            if (!PhoneSimulationOptions::IsSwitch(option)
                // An unknown option is only worth a warning, as a launcher may add its own.
                && CommandLineArgs::GetAlias(option) != "mockid")
                Console::Warning(fmt::format("There is no option +{}; --help lists all.", option));
            continue;
        }
        const Flag* flag = std::ranges::find(FLAGS, name, &Flag::Name);
        if (flag == std::end(FLAGS)) return fmt::format("There is no flag \"{}\"; --help shows them all.", name);
        std::string_view value = flag->OrElse;
        const bool isGiven = i + 1 < arguments.size()
            && (value.empty() || !std::string_view(arguments[i + 1]).starts_with("-"));
        if (!flag->Value.empty() && isGiven) {
            ++i;
            value = arguments[i];
        } else if (!flag->Value.empty() && value.empty())
            return fmt::format("{} needs a value: {} {}.", name, name, flag->Value);
        if (!flag->Set(*this, value)) return fmt::format("\"{}\" is no value for {} {}.", value, name, flag->Value);
    }
    return {};
}

std::string Options::Help() {
    std::string text = "Flags:\n";
    for (const Flag& flag : FLAGS)
        text += fmt::format("  {:<28}{}\n", fmt::format("{} {}", flag.Name, flag.Value), flag.Help);
    text += "How the phone's services and the local server behave. The first value is the default, * is any text:\n";
    for (const auto& one : PhoneSimulationOptions::Switches())
        text += fmt::format("  +{}={}\n{:30}{}\n", one.Name, one.Values, "", one.Help);
    return text;
}

}  // namespace qd
