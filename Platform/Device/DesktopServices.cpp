#include "Platform/Device/DesktopServices.h"
#include "Platform/Base/Clock.h"
#include "Platform/Base/Console.h"
#include "Platform/Base/Json.h"
#include "Platform/Base/MainThread.h"
#include "Platform/Device/PhoneSimulationOptions.h"
#include <fmt/format.h>

namespace qd {

// As on a phone, the answer comes before the next frame, not during the call.
static void AnswerLater(Ref<Call> call) {
    MainThread::Post([call] { call->Process(); });
}

static void AnswerLater(Ref<CallWith<std::string_view>> call, std::string text) {
    MainThread::Post([=] { call->Process(text); });
}

// ---- The store ----

void DesktopStore::Start(std::string_view) {
    if (!std::exchange(mHasStarted, true))
        for (std::string_view id : Split(PhoneSimulationOptions::Get("billing.owned"), ','))
            if (!id.empty()) mOwned.push_back(MakePurchase(id));
    AnswerLater(Call::Make<&DesktopStore::AnswerStart>(this));
}

void DesktopStore::AnswerStart() {
    if (PhoneSimulationOptions::Get("billing") == "none") OnNotSupported.Raise("there is no store on this device");
    else OnSupported.Raise();
}

void DesktopStore::Query(const std::vector<std::string>& productIds) {
    MainThread::Post([self = Ref(this), productIds] { self->AnswerQuery(productIds); });
}

void DesktopStore::AnswerQuery(const std::vector<std::string>& productIds) {
    if (PhoneSimulationOptions::Get("billing") == "queryfail")
        return OnInventoryFailed.Raise("the store can't be reached");
    std::vector<StoreProduct> products;
    for (const std::string& id : productIds) products.push_back({id, "Free: play money", "", 0});
    OnInventory.Raise(mOwned, products);
}

void DesktopStore::Purchase(std::string_view productId) {
    AnswerLater(Call::Make<&DesktopStore::AnswerPurchase>(this, productId));
}

void DesktopStore::AnswerPurchase(std::string_view productId) {
    static constexpr int CANCELLED = 1;
    if (PhoneSimulationOptions::Get("billing") == "silent") return;
    if (PhoneSimulationOptions::Get("billing") != "ok")
        return OnPurchaseFailed.Raise("the player has cancelled", CANCELLED);
    // An earlier purchase is delivered again if the game hasn't called `Consume` for it.
    auto bought = std::ranges::find(mOwned, productId, &StorePurchase::ProductId);
    if (bought == mOwned.end()) bought = mOwned.insert(bought, MakePurchase(productId));
    OnPurchased.Raise(StorePurchase(*bought));
}

void DesktopStore::Consume(std::string_view productId) {
    const auto found = std::ranges::find(mOwned, productId, &StorePurchase::ProductId);
    if (found != mOwned.end()) mOwned.erase(found);
}

StorePurchase DesktopStore::MakePurchase(std::string_view productId) {
    // The date makes the number unique over all runs: a server delivers the goods of an order number only once.
    const std::string order = fmt::format("LOCAL-{}-{}", Clock::UnixMilliseconds(), ++mLastOrder);
    return {WriteJson({{"orderId", order}, {"productId", productId}}), "local", std::string(productId), order};
}

// ---- The social network ----

void DesktopSocialSdk::Initialise(std::string_view, std::string_view, Ref<Call> onDone) {
    mIsInitialised = PhoneSimulationOptions::Get("signin.social") != "off";
    AnswerLater(std::move(onDone));
}

bool DesktopSocialSdk::CanSignIn() const { return PhoneSimulationOptions::Get("signin.social") != "off"; }

void DesktopSocialSdk::SignIn(const std::vector<std::string>&, Ref<CallWith<std::string_view>> onDone) {
    const std::string_view outcome = PhoneSimulationOptions::Get("signin.social");
    mIsSignedIn = outcome == "ok";
    AnswerLater(std::move(onDone), outcome == "error" || outcome == "off" ? "the social network can't be reached" : "");
}

void DesktopSocialSdk::LogEvent(std::string_view name, float, const ValueMap*) {
    Console::Info(fmt::format("Told the social network: {}", name));
}

void DesktopSocialSdk::LogPurchase(double, std::string_view, const ValueMap&) {
    Console::Info("Told the social network of a purchase");
}

// ---- Metrics and support ----

void DesktopMetricsSdk::CheckDependencies(Ref<CallWith<std::string_view>> onDone) {
    AnswerLater(std::move(onDone), "Available");
}

void DesktopMetricsSdk::RequestPermission(Ref<CallWith<std::string_view>> onDone) {
    AnswerLater(std::move(onDone), "");
}

void DesktopMetricsSdk::LogEvent(std::string_view name, const ValueMap*) {
    Console::Info(fmt::format("Told the metrics service: {}", name));
}

void DesktopSupportSdk::Install(std::string_view, std::string_view domain) {
    if (mAddress.empty() && !domain.empty()) mAddress = "https://" + std::string(domain);
}

}  // namespace qd
