#include "Platform/Device/Device.h"
#include <filesystem>
#include <fstream>
#include <ifaddrs.h>
#include <net/if.h>
#include <netinet/in.h>
#include <SDL2/SDL.h>
#include <sys/utsname.h>
#include <unistd.h>

namespace qd {
namespace {

std::atomic<const DeviceProfile*> sProfile = &PLAIN_TABLET;

// Returns the value of `name` in a file with lines such as "name=value". Quotes are removed.
std::string ValueInFile(const char* path, std::string_view name, char separator) {
    std::ifstream stream(path);
    std::string line;
    while (std::getline(stream, line)) {
        if (!line.starts_with(name)) continue;
        line.erase(0, line.find(separator) + 1);
        line.erase(0, line.find_first_not_of(" \t\""));
        return line.substr(0, line.find('"'));
    }
    return {};
}

std::string ReadOperatingSystem() {
    utsname system{};
    uname(&system);
    const std::string name = ValueInFile("/etc/os-release", "PRETTY_NAME", '=');
    return (name.empty() ? std::string() : name + ", ") + system.sysname + " " + system.release;
}

// Whether there is a working network connection of a certain kind, not counting the machine's connection to itself.
template <class F> bool HasInterface(F isWanted) {
    ifaddrs* first = nullptr;
    if (getifaddrs(&first) != 0) return false;
    bool found = false;
    for (const ifaddrs* one = first; one && !found; one = one->ifa_next)
        found = one->ifa_addr && (one->ifa_addr->sa_family == AF_INET || one->ifa_addr->sa_family == AF_INET6)
            && (one->ifa_flags & IFF_RUNNING) && !(one->ifa_flags & IFF_LOOPBACK)
            && isWanted(std::string(one->ifa_name));
    freeifaddrs(first);
    return found;
}

bool IsCarrierData(const std::string& name) { return name.starts_with("ww") || name.starts_with("ppp"); }

}  // namespace

const DeviceProfile& Device::Profile() { return *sProfile; }

void Device::SetProfile(const DeviceProfile& profile) { sProfile = &profile; }

const std::string& Device::OperatingSystem() {
    static const std::string text = ReadOperatingSystem();
    return text;
}

const std::string& Device::Processor() {
    static const std::string text = ValueInFile("/proc/cpuinfo", "model name", ':');
    return text;
}

int Device::ProcessorCount() { return static_cast<int>(sysconf(_SC_NPROCESSORS_ONLN)); }

int Device::MemoryMegabytes() {
    return static_cast<int>(sysconf(_SC_PHYS_PAGES) / 1024 * sysconf(_SC_PAGESIZE) / 1024);
}

std::string Device::Language() {
    constexpr std::string_view TRADITIONAL = "ChineseTraditional";
    static constexpr std::pair<std::string_view, std::string_view> NAMES[] = {{"zh_TW", TRADITIONAL},
        {"zh_HK", TRADITIONAL}, {"zh_MO", TRADITIONAL}, {"zh", "Chinese"}, {"en", "English"}, {"fr", "French"},
        {"de", "German"}, {"it", "Italian"}, {"ja", "Japanese"}, {"ko", "Korean"}, {"pt", "Portuguese"},
        {"ru", "Russian"}, {"es", "Spanish"}, {"tr", "Turkish"}};
    for (const char* variable : {"LC_ALL", "LC_MESSAGES", "LANG"}) {  // the first variable that is set is used
        const char* value = std::getenv(variable);
        if (!value || !*value) continue;
        for (const auto& [code, name] : NAMES)
            if (std::string_view(value).starts_with(code)) return std::string(name);
        break;
    }
    return "Unknown";
}

float Device::BatteryLevel() {
    int percent = -1;
    const bool isDraining = SDL_GetPowerInfo(nullptr, &percent) == SDL_POWERSTATE_ON_BATTERY;
    return !isDraining || percent < 0 ? 1.0f : static_cast<float>(percent) / 100;
}

NetworkReachability Device::Network() {
    if (HasInterface([](const std::string& name) { return !IsCarrierData(name); }))
        return NetworkReachability::LOCAL_NETWORK;
    return HasInterface(&IsCarrierData) ? NetworkReachability::CARRIER_DATA : NetworkReachability::NOT_REACHABLE;
}

bool Device::IsWifiUp() {
    return HasInterface(
        [](const std::string& name) { return std::filesystem::exists("/sys/class/net/" + name + "/wireless"); });
}

}  // namespace qd
