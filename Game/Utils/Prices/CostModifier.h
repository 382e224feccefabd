#pragma once
#include "Lib/Core/Singleton.h"
#include "Lib/Engine/GameData/Context.h"
#include "Platform/Base/Event.h"
#include <map>

namespace qd {

// Remembers which amounts `CostModifier::ModifyCost` has changed in a node of the data tree. Restores the original
// amounts when it is disposed.
class ModifiedCostReference : public Disposable {
public:
    explicit ModifiedCostReference(Context& context) : mCurrentContext(&context) {}
    void SetRemovePath(std::string_view path);  // `path` leads to an amount that must be restored later
    void Dispose() override;
private:
    Ref<Context> mCurrentContext;
    std::vector<std::string> mRemovePaths;
};

// Applies discounts that are valid for a limited time. A discount is described by a node of the data tree with the
// values "cat", "subCat", "currency", "multiplier", "modType", and a factor for each currency. `AddActivityModifier`
// grants the discount. If there are several of the same kind, only the best one counts. Main thread.
class CostModifier : public Singleton<CostModifier> {
public:
    static constexpr Logger log = Log::GetLoggerForClass<CostModifier>();
    static constexpr std::string_view MOD_TIME = "time", MOD_COINS = "cost", EMPTY_SUB_CATEGORY = "NONE";
    struct CurrentModifier {
        std::string category = {}, subCategory = {}, currency = {};
        float multiplier = 1;
        int increment = 0;
        // the path of the discount's node in the data tree, and the name of the object that grants the discount
        std::string contextPath = {}, source = {};
    };

    // Reads a discount that a server has written to `path`, and adds the values that texts and costs need. `texts` is
    // the beginning of the names of the texts that describe discounts, such as "npidesc".
    static CurrentModifier ReadRecord(
        Context& record, const std::string& path, std::string_view source, std::string_view texts);

    CostModifier();
    // The values are the category, the sub-category and the currency.
    Event<std::string_view, std::string_view, std::string_view> OnModifierUpdated;
    void AddActivityModifier(const CurrentModifier& modifier);
    void OnModifierEnd(
        std::string_view category, std::string_view subCategory, std::string_view path, std::string_view currency);

    // Writes an amount with its discounts to `path`, and returns it. `value` is the amount without discounts, or -1 for
    // the amount that `currentContext` already has. Does nothing unless `currency` is `MOD_TIME` or `MOD_COINS`.
    int ModifyCost(ModifiedCostReference* modifyingObject, Context& currentContext, std::string_view currency,
        std::string_view category, std::string_view path, int value);
    static void RemoveModifiedCostInfo(Context& currentContext, std::string_view path);
    // The best discount of a type for each category, sub-category and currency.
    std::vector<CurrentModifier> GetModifierList(std::string_view costModifierType) const;

private:
    struct Key {
        std::string Category, SubCategory, Currency;
        auto operator<=>(const Key&) const = default;
    };
    static std::string Entry(const Key& key) { return key.Currency == MOD_TIME ? "value" : key.Currency; }
    void LinkBest(const Key& key);
    std::map<Key, std::vector<std::string>> mActive;  // the paths of the discounts, beginning with the best one
};

}  // namespace qd
