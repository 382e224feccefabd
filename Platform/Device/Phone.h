#pragma once
#include "Platform/Base/Value.h"
#include <functional>

namespace qd {

class Store;
class SocialSdk;
class MetricsSdk;
class SupportSdk;

// The classes of the phone's app that the game calls, by their full names there.
namespace PhoneClass {
inline constexpr std::string_view INTERFACE = "com.zelmora.android.ivrawar.QDAndroidStaticInterface";
inline constexpr std::string_view UTILITIES = "com.zelmora.android.lib.utils.ZelmoraAndroidUtils";
inline constexpr std::string_view ADVERTISING_ID = "com.zelmora.ivrawar.GoogleAdvertisingID.AdvertisingID";
inline constexpr std::string_view CLIPBOARD = "com.zelmora.ivrawar.google.qdapplication.QDUtils";
inline constexpr std::string_view AGE_VERIFICATION =
    "com.zelmora.ivrawar.google.ageverification.AgeVerificationManager";
inline constexpr std::string_view SYSTEM = "system";  // for functions of the phone itself that the engine uses
}  // namespace PhoneClass

struct PhoneError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

// The phone as the game sees it: static methods of the phone's app, messages to the game, a store and three services.
// `Desktop` imitates a phone, and tests can replace any part of it. Main thread, except `Post`.
class Phone {
public:
    using Method = std::function<Value(std::span<const Value> arguments)>;
    // Adds a method. It replaces an earlier one of the same name.
    static void Add(std::string_view type, std::string_view name, Method method);
    static bool Has(std::string_view type, std::string_view name);
    // Throws a `PhoneError` if there is no such method. Errors that the method throws reach the caller.
    static Value Invoke(std::string_view type, std::string_view name, std::initializer_list<Value> arguments = {});

    // Sends a message to the game. `operation` is the name of the game's function that receives it. The message waits
    // until the game asks for it.
    static void Post(std::string operation, std::string text = {});
    // Returns and removes all waiting messages, in order.
    static std::vector<std::pair<std::string, std::string>> TakeMessages();

    static Ref<qd::Store> Store;
    static Ref<qd::SocialSdk> Social;
    static Ref<qd::MetricsSdk> Metrics;
    static Ref<qd::SupportSdk> Support;
    static void Clear();  // removes all methods, messages and services
};

}  // namespace qd
