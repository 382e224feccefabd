/*
 * Moves the definition lists and the root of the data tree into and out of a pack. The constructor
 * makes the object current and binds its cost functions to RootView. ReadPack compares the
 * schemas, then runs Serialize on a Reader.
 */
#include "Game/Data/GameState.h"
#include "Game/Data/DefinitionPack.h"
#include "Game/Doors/RootView.h"

namespace qd {

const DefinitionLists& GameState::CurrentLists() {
    // Static, so the returned reference stays valid without a session.
    static const DefinitionLists NONE;
    return sCurrent ? sCurrent->mLists : NONE;
}

GameState::GameState() {
    sCurrent = this;
    // Selects the overload with two floats; the bare name would be ambiguous as a template
    // argument.
    constexpr int (GameState::*INSTANT_COST)(float, float) = &GameState::CalculateInstantCost;
    doors::RootView::CalculateInstantCost.Set<INSTANT_COST>(this);
    doors::RootView::FreeTimeSeconds.Set<&GameState::FreeTimeSeconds>(this);
    doors::RootView::SetCostDiscountEnabled.Set<&GameState::SetCostDiscountEnabled>(this);
}

void GameState::Serialize(Serializer& serializer) {
    if (!serializer.IsReader()) {
        Ref<Context> root = &Context::Root();
        return DefinitionPack::Serialize(serializer, mLists, root);
    }
    // Reading fills local objects, so a failure halfway doesn't leave new lists beside the old
    // tree.
    DefinitionLists lists;
    Ref<Context> root;
    DefinitionPack::Serialize(serializer, lists, root);
    if (serializer.HasFailed()) return;
    mLists = std::move(lists);
    Context::SetRootContext(root);
}

bool GameState::ReadPack(std::string_view pack, std::string_view schemas) {
    // Compared before reading, so a pack made for other schemas changes nothing.
    if (const std::string expected = Schema::HashOfAll(); schemas != expected) {
        log.Error("The definition pack was made for the schemas ", schemas, ", this program has ", expected,
            ": build the content again");
        return false;
    }
    Reader reader(pack);
    Serialize(reader);
    if (!reader.HasFailed()) return true;
    log.Error("The definition pack can't be read: ", reader.Problem());
    return false;
}

void GameState::Reset() {
    ContextNode::ResetStaticDataNode();
    Context::ResetStaticDataContext();
    mLists = {};
}

static bool IsIn(std::string_view text, std::initializer_list<std::string_view> texts) {
    // The comparison is exact, including case: "Carrier" doesn't match "carrier".
    return std::ranges::find(texts, text) != texts.end();
}

bool GameState::IsHullCategory(std::string_view text) {
    return IsIn(text,
        {"battlecruiser", "battleship", "carrier", "corvette", "cruiser", "cutter", "defender", "destroyer",
            "dreadnought", "flagship", "frigate"});
}

bool GameState::IsHullRole(std::string_view text) {
    // "carrier" and "battleship" are hull categories too, so a text can pass both tests.
    return IsIn(text, {"fighter", "ranger", "spawnedship", "titan", "debuffer", "hunter", "carrier", "battleship"});
}

bool GameState::IsHUllFaction(std::string_view text) {
    return IsIn(text,
        {"Alien", "Altairian", "AXIS", "Marauder", "Merc", "Zovazuder", "Rebel", "Spectre", "Umbra", "IVRA", "IrMil",
            "IrSec", "IrSpec"});
}

}  // namespace qd
