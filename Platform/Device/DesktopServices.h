// Imitations of the phone's store and of other companies' services. `PhoneSimulationOptions` says how they answer.
#pragma once
#include "Platform/Device/PhoneServices.h"

namespace qd {

// A store whose receipts only the local server accepts.
class DesktopStore : public Store {
public:
    void Start(std::string_view storeKey) override;
    void Query(const std::vector<std::string>& productIds) override;
    void Purchase(std::string_view productId) override;
    void Consume(std::string_view productId) override;
private:
    void AnswerStart();
    void AnswerQuery(const std::vector<std::string>& productIds);
    void AnswerPurchase(std::string_view productId);
    StorePurchase MakePurchase(std::string_view productId);
    std::vector<StorePurchase> mOwned;
    int mLastOrder = 0;
    bool mHasStarted = false;
};

class DesktopSocialSdk : public SocialSdk {
public:
    void Initialise(std::string_view appId, std::string_view locale, Ref<Call> onDone) override;
    bool IsInitialised() const override { return mIsInitialised; }
    bool CanSignIn() const override;
    void SetDataOptions(const std::vector<std::string>&, int, int) override {}
    void SignIn(const std::vector<std::string>& permissions, Ref<CallWith<std::string_view>> onDone) override;
    void SignOut() override { mIsSignedIn = false; }
    bool IsSignedIn() const override { return mIsSignedIn; }
    std::string AccessToken() const override { return mIsSignedIn ? "local-social" : ""; }
    std::string UserId() const override { return mIsSignedIn ? "1" : ""; }
    void LogEvent(std::string_view name, float value, const ValueMap* data) override;
    void LogPurchase(double amount, std::string_view currency, const ValueMap& data) override;
private:
    bool mIsInitialised = false, mIsSignedIn = false;
};

class DesktopMetricsSdk : public MetricsSdk {
public:
    void CheckDependencies(Ref<CallWith<std::string_view>> onDone) override;
    void RequestPermission(Ref<CallWith<std::string_view>> onDone) override;
    void EnableCollection() override {}
    void SetSignUpMethod(std::string_view) override {}
    void LogEvent(std::string_view name, const ValueMap* parameters) override;
};

class DesktopSupportSdk : public SupportSdk {
public:
    explicit DesktopSupportSdk(std::string address) : mAddress(std::move(address)) {}
    void Install(std::string_view appId, std::string_view domain) override;
    bool SignIn(std::string_view, std::string_view) override { return true; }
    void SignOut() override {}
    void SetLanguage(std::string_view) override {}
    std::optional<std::string> ShowQuestions() override { return mAddress; }
    std::optional<std::string> ShowConversation() override { return mAddress; }
private:
    std::string mAddress;
};

}  // namespace qd
