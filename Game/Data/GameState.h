#pragma once
#include "Game/Data/DefinitionLists.h"
#include "Game/Data/StatsOverflowData.h"
#include "Lib/Core/Logger.h"
#include "Platform/Base/Event.h"

namespace qd {

class Context;
class MultiStageCallback;

// The definitions of the game: ships, modules, items, rules. They are in the data tree, most of them under "objects".
// This class reads and writes them as one pack, and has the lists that belong to them. Main thread.
class GameState : public ZelObject {
public:
    static constexpr Logger log = Log::GetLoggerForClass<GameState>();
    GameState();
    // the object of the present session; null if there is no session
    static GameState* Current() { return sCurrent.Get(); }
    static const DefinitionLists& CurrentLists();  // the lists of `Current()`; empty lists if that is null

    // Reads or writes all definitions as a pack. Reading replaces the root of the data tree; if the serializer has
    // failed, the tree stays as it is. Call it before anything else is written to the tree.
    void Serialize(Serializer& serializer);
    // Reads a pack. `schemas` is the text that was saved beside the pack: the `Schema::HashOfAll` of the program that
    // wrote it.
    [[nodiscard]] bool ReadPack(std::string_view pack, std::string_view schemas);
    void Reset();

    const DefinitionLists& Lists() const { return mLists; }
    DefinitionLists& Lists() { return mLists; }
    const StatsOverflowData& StatOverflowPopupData() const { return mStatsOverflowData; }

    // ---- What finishing at once costs ----

    // The price in coins for finishing work at once. `time` is how many seconds the work would still take. The price is
    // 0 if `time` isn't longer than `FreeTimeSeconds` plus `discount`.
    int CalculateInstantCost(float time, float discount = 0);
    int CalculateInstantCost(const Context& resources);      // `resources` has the time as "Time"
    void SetupAllStaticCosts();                              // writes "Coins" to the cost of every definition
    void SetupPostABStaticData() { SetupAllStaticCosts(); }  // called when test variants have changed the definitions
    void SetCostDiscountEnabled(bool enabled);
    int FreeTimeSeconds() const { return mFreeTimeSeconds; }
    void SetFreeTimeSeconds(int seconds);  // also writes "dialog.freeTimeSeconds"
    static inline Event<> OnInstantCosts;  // the prices for finishing at once have changed

    // Loads the documents of these A/B tests, and then changes the definitions in the order of `tests`. Each entry has
    // the name of a test and the player's variant. `onComplete` is processed at the end, even if a document couldn't be
    // loaded.
    void LoadABTestOverrides(
        std::vector<std::pair<std::string, std::string>> tests, Ref<MultiStageCallback> onComplete);

    // ---- Popups of stats: lists in the object that they show, each under the `ContextKey` of its group ----

    // Adds the lists of stats that popups show. Called for each object while definitions are built.
    void AddStatsPopupContextList(Context& object, std::vector<const StatsOverflowDataItem*> items) const;
    // Adds the list of one popup, `contextKey`, to a ship of the player. The ship needs a list of its own, because its
    // stats can differ from those in its definition.
    void AddStatsPopupContextListWithContextKey(Context* object, std::string_view contextKey) const;
    // The keys of the object's stats that belong to this group.
    std::vector<std::string> FindStatsOfGroup(const Context& object, std::string_view contextKey) const;
    void RemoveStatPopupContext(Context& object, std::string_view contextKey) const;  // has no effect on definitions

    static bool IsHullCategory(std::string_view text);
    static bool IsHullRole(std::string_view text);
    static bool IsHUllFaction(std::string_view text);

private:
    inline static WeakRef<GameState> sCurrent;
    DefinitionLists mLists;
    StatsOverflowData mStatsOverflowData;

    bool LoadCostData();
    struct {  // the values of the definition "objects.Time"
        double InitialDivisor = 0, PowerTerm = 0, FinalDivisor = 0;
        int DiscountAmount = 0;
    } mCost;
    bool mCostCalcLoaded = false, mCostDiscountEnabled = false;
    double mCoinScalar = 1;
    int mFreeTimeSeconds = 300;
};

}  // namespace qd
