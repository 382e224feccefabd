#pragma once
#include "Platform/Base/Value.h"
#include <functional>

namespace qd {

class Store;
class SocialSdk;
class MetricsSdk;
class SupportSdk;

// Names of classes in the phone's app whose methods the game calls.
namespace PhoneClass {
inline constexpr std::string_view INTERFACE = "com.zelmora.android.ivrawar.QDAndroidStaticInterface";
inline constexpr std::string_view UTILITIES = "com.zelmora.android.lib.utils.ZelmoraAndroidUtils";
inline constexpr std::string_view ADVERTISING_ID = "com.zelmora.ivrawar.GoogleAdvertisingID.AdvertisingID";
inline constexpr std::string_view CLIPBOARD = "com.zelmora.ivrawar.google.qdapplication.QDUtils";
inline constexpr std::string_view AGE_VERIFICATION =
    "com.zelmora.ivrawar.google.ageverification.AgeVerificationManager";
inline constexpr std::string_view SYSTEM = "system";  // functions of the phone's system
}  // namespace PhoneClass

struct PhoneError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

// The phone's side of the game: methods of the phone's app, messages from the app to the game, the store and three
// other services. On a desktop, `Desktop` imitates all of it. Main thread only, except `Post`.
class Phone {
public:
    using Method = std::function<Value(std::span<const Value> arguments)>;
    // Adds a method of the phone's app, or replaces it.
    static void Add(std::string_view type, std::string_view name, Method method);
    static bool Has(std::string_view type, std::string_view name);
    // Calls a method of the phone's app. Throws a `PhoneError` if there is no such method. Exceptions of the method
    // reach the caller.
    static Value Invoke(std::string_view type, std::string_view name, std::initializer_list<Value> arguments = {});

    // Sends a message to the game's function `operation`. The message waits until the game calls `TakeMessages`.
    static void Post(std::string operation, std::string text = {});
    static std::vector<std::pair<std::string, std::string>> TakeMessages();

    static Ref<qd::Store> Store;
    static Ref<qd::SocialSdk> Social;
    static Ref<qd::MetricsSdk> Metrics;
    static Ref<qd::SupportSdk> Support;
    static void Clear();
};

}  // namespace qd
