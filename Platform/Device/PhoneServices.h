// Interfaces to the phone's store and to other companies' services. Their answers come on the main thread between
// frames, unless a comment says otherwise.
#pragma once
#include "Platform/Base/Call.h"
#include "Platform/Base/Event.h"
#include "Platform/Base/Value.h"
#include <optional>

namespace qd {

struct StoreProduct {
    std::string Id, Price, Currency;  // `Price` is a text for players, `Currency` a code such as "EUR"
    int64_t Micros = 0;               // the price in millionths of the currency
};
// Something that the player has bought. `Json` is exactly the text that the store has signed with `Signature`.
struct StorePurchase {
    std::string Json, Signature, ProductId, OrderId;
};

class Store : public ZelObject {
public:
    static constexpr bool ENDS_WITH_FRAME = true;
    virtual void Start(std::string_view storeKey) = 0;  // raises `OnSupported` or `OnNotSupported` later
    // Asks for the player's purchases and for the prices of products. Raises `OnInventory` or `OnInventoryFailed`
    // later.
    virtual void Query(const std::vector<std::string>& productIds) = 0;
    virtual void Purchase(std::string_view productId) = 0;
    // Marks a purchase as delivered. Until then, the player can't buy the product again.
    virtual void Consume(std::string_view productId) = 0;

    Event<> OnSupported;
    Event<std::string_view> OnNotSupported, OnInventoryFailed;
    Event<const std::vector<StorePurchase>&, const std::vector<StoreProduct>&> OnInventory;
    Event<const StorePurchase&> OnPurchased;
    Event<std::string_view, int> OnPurchaseFailed;
};

class SocialSdk : public ZelObject {
public:
    virtual void Initialise(std::string_view appId, std::string_view locale, Ref<Call> onDone) = 0;
    virtual bool IsInitialised() const = 0;
    virtual bool CanSignIn() const { return true; }
    virtual void SetDataOptions(const std::vector<std::string>& options, int country, int state) = 0;
    // `onDone` gets an error text. It is empty on success, and also if the player has cancelled.
    virtual void SignIn(const std::vector<std::string>& permissions, Ref<CallWith<std::string_view>> onDone) = 0;
    virtual void SignOut() = 0;
    virtual bool IsSignedIn() const = 0;
    virtual std::string AccessToken() const = 0;
    virtual std::string UserId() const = 0;
    virtual void LogEvent(std::string_view name, float value, const ValueMap* data) = 0;
    virtual void LogPurchase(double amount, std::string_view currency, const ValueMap& data) = 0;
};

class MetricsSdk : public ZelObject {
public:
    static constexpr bool ENDS_WITH_FRAME = true;
    // `onDone` gets "Available" or a text with the error, on any thread.
    virtual void CheckDependencies(Ref<CallWith<std::string_view>> onDone) = 0;
    // Asks the player to allow notifications. `onDone` gets an empty text if the player agrees, else "canceled" or an
    // error text. It can be called on any thread.
    virtual void RequestPermission(Ref<CallWith<std::string_view>> onDone) = 0;
    virtual void EnableCollection() = 0;
    virtual void SetSignUpMethod(std::string_view method) = 0;
    virtual void LogEvent(std::string_view name, const ValueMap* parameters) = 0;

    struct Message {
        std::string From, Title, Body;
        std::vector<std::pair<std::string, std::string>> Data;
    };
    Event<std::string_view> OnToken;
    Event<const Message&> OnMessage;
};

class SupportSdk : public ZelObject {
public:
    virtual void Install(std::string_view appId, std::string_view domain) = 0;
    virtual bool SignIn(std::string_view userId, std::string_view token) = 0;
    virtual void SignOut() = 0;
    virtual void SetLanguage(std::string_view language) = 0;
    // These functions return null if they have shown a screen of the support service. If the service has no screens,
    // they return the address of a web page, or an empty text if there is none.
    virtual std::optional<std::string> ShowQuestions() = 0;
    virtual std::optional<std::string> ShowConversation() = 0;
};

}  // namespace qd
