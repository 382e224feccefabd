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
inline constexpr std::string_view SYSTEM = "system";  // what the engine asks of the phone itself
}  // namespace PhoneClass

struct PhoneError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

// The phone that the game was made for, as the game sees it: static methods of the app, messages back, a store and
// three services. `Desktop` stands in for it; a test replaces any part. Main thread, but `Post`.
class Phone {
public:
    using Method = std::function<Value(std::span<const Value> arguments)>;
    // Adds a method, in the place of an earlier one of that name.
    static void Add(std::string_view type, std::string_view name, Method method);
    static bool Has(std::string_view type, std::string_view name);
    // Throws a `PhoneError` when there is no such method, and what the method throws.
    static Value Invoke(std::string_view type, std::string_view name, std::initializer_list<Value> arguments = {});

    // A message to the game, by the name of the operation that takes it. It waits until the game asks.
    static void Post(std::string operation, std::string text = {});
    // All messages that wait, in order.
    static std::vector<std::pair<std::string, std::string>> TakeMessages();

    static Ref<qd::Store> Store;
    static Ref<qd::SocialSdk> Social;
    static Ref<qd::MetricsSdk> Metrics;
    static Ref<qd::SupportSdk> Support;
    static void Clear();  // forgets all methods, messages and services
};

}  // namespace qd
