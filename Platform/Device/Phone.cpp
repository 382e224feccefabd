#include "Platform/Device/Phone.h"
#include "Platform/Device/PhoneServices.h"
#include <map>
#include <mutex>

namespace qd {

static std::map<std::string, Phone::Method, std::less<>> sMethods;
static std::mutex sMessagesLock;
static std::vector<std::pair<std::string, std::string>> sMessages;

Ref<Store> Phone::Store;
Ref<SocialSdk> Phone::Social;
Ref<MetricsSdk> Phone::Metrics;
Ref<SupportSdk> Phone::Support;

static std::string MethodKey(std::string_view type, std::string_view name) {
    return std::string(type) + "." + std::string(name);
}

void Phone::Add(std::string_view type, std::string_view name, Method method) {
    sMethods[MethodKey(type, name)] = std::move(method);
}

bool Phone::Has(std::string_view type, std::string_view name) { return sMethods.contains(MethodKey(type, name)); }

Value Phone::Invoke(std::string_view type, std::string_view name, std::initializer_list<Value> arguments) {
    const auto found = sMethods.find(MethodKey(type, name));
    if (found == sMethods.end()) throw PhoneError("the phone has no " + MethodKey(type, name));
    const Method method = found->second;  // a copy, since the method may replace itself
    return method({arguments.begin(), arguments.size()});
}

void Phone::Post(std::string operation, std::string text) {
    std::lock_guard lock(sMessagesLock);
    sMessages.emplace_back(std::move(operation), std::move(text));
}

std::vector<std::pair<std::string, std::string>> Phone::TakeMessages() {
    std::lock_guard lock(sMessagesLock);
    return std::exchange(sMessages, {});
}

void Phone::Clear() {
    sMethods.clear();
    Store = nullptr;
    Social = nullptr;
    Metrics = nullptr;
    Support = nullptr;
    TakeMessages();
}

}  // namespace qd
