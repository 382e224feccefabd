#pragma once
#include "Lib/Core/Singleton.h"
#include "Lib/Engine/GameData/Context.h"
#include "Platform/Base/Event.h"
#include <map>

namespace qd {

// Holds amounts that were changed by `CostModifier::ModifyCost` in one container, and gives them back when it is
// disposed.
class ModifiedCostReference : public Disposable {
public:
    explicit ModifiedCostReference(Context& context) : mCurrentContext(&context) {}
    void SetRemovePath(std::string_view path);  // one more amount to give back
    void Dispose() override;
private:
    Ref<Context> mCurrentContext;
    std::vector<std::string> mRemovePaths;
};

// The one place where discounts that hold for a time are put on what things cost. Whoever grants one writes a record of
// it into the tree ("cat", "subCat", "currency", "multiplier", "modType" and what each currency is multiplied by) and
// names it here. The best one of each kind is linked under "modifiers", where texts and costs find it. Main thread.
class CostModifier : public Singleton<CostModifier> {
public:
    static constexpr Logger log = Log::GetLoggerForClass<CostModifier>();
    static constexpr std::string_view MOD_TIME = "time", MOD_COINS = "cost", EMPTY_SUB_CATEGORY = "NONE";
    struct CurrentModifier {
        std::string category = {}, subCategory = {}, currency = {};
        float multiplier = 1;
        int increment = 0;
        std::string contextPath = {}, source = {};  // the path of its record from the root, and who grants it
    };

    // The record at `path` as a server has filled it: here it gets what texts and costs read, too. Its description is
    // the text "[TEXTS]_CATEGORY_CURRENCY", or "[TEXTS]_other".
    static CurrentModifier ReadRecord(
        Context& record, const std::string& path, std::string_view source, std::string_view texts);

    CostModifier();
    // category, sub-category, currency
    Event<std::string_view, std::string_view, std::string_view> OnModifierUpdated;
    void AddActivityModifier(const CurrentModifier& modifier);
    void OnModifierEnd(
        std::string_view category, std::string_view subCategory, std::string_view path, std::string_view currency);

    // Writes the changed amount of "time" or "cost" to the path and returns it, and keeps the full amount under
    // "baseCost". A `value` of -1 stands for that full amount. Other currencies stay as they are.
    int ModifyCost(ModifiedCostReference* modifyingObject, Context& currentContext, std::string_view currency,
        std::string_view category, std::string_view path, int value);
    static void RemoveModifiedCostInfo(Context& currentContext, std::string_view path);
    // The best one of a type for each category, sub-category and currency.
    std::vector<CurrentModifier> GetModifierList(std::string_view costModifierType) const;

private:
    struct Key {
        std::string Category, SubCategory, Currency;
        auto operator<=>(const Key&) const = default;
    };
    static std::string Entry(const Key& key) { return key.Currency == MOD_TIME ? "value" : key.Currency; }
    void LinkBest(const Key& key);
    std::map<Key, std::vector<std::string>> mActive;  // paths of records, the best one first
};

}  // namespace qd
