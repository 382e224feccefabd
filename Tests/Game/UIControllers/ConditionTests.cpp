/*
 * Checks the named conditions of the user interface by filling a tree of values and asking whether
 * a condition holds on it. The fixture registers the conditions and empties the tree; a test then
 * calls Clear, Fill and Holds in this order, so that no case sees values of the case before.
 * Simple conditions get their cases from their own rules in CONDITION_TABLE, while the others have
 * hand-written rows. Further tests compare names with rules, check the names that the content
 * uses, and check which rules are rejected.
 */
#include "Game/Doors/RootView.h"
#include "Game/Doors/ViewType.h"
#include "Game/UIControllers/Conditions/Conditions.h"
#include "Lib/Core/Config.h"
#include "Lib/Engine/GameData/ConditionRule.h"
#include "Lib/Engine/GameData/ContextList.h"
#include "Lib/Engine/GameData/ExpressionManager.h"
#include "Platform/Base/Files.h"
#include "Platform/Base/Json.h"
#include "Platform/Device/Paths.h"
#include "Tests/Support/CapturedLog.h"
#include <filesystem>
#include <gtest/gtest.h>
#include <regex>

namespace qd {

// The expressions, the configuration and the value tree are shared by all tests in the process.
// The constructor and the destructor therefore both reset them, so that a test neither inherits
// state nor leaves some behind.
struct NamedConditionTest : testing::Test {
    NamedConditionTest() {
        ExpressionManager::Inst().UnRegisterAll();
        RegisterExpressions();
        // A rule may compare with the word player. ValueFor answers this word with 5000, so the
        // two numbers must stay the same.
        Config::Inst().USER_ID = "5000";
        Clear();
    }

    ~NamedConditionTest() override {
        ExpressionManager::Inst().UnRegisterAll();
        Config::RecreateSingleton();
        Context::Init();
    }

    // Node is fetched after Init, so that Fill and Holds work on the tree that was just set up and
    // not on an older one.
    void Clear() {
        Context::Init();
        Node = Context::Root().Get("node");
    }

    // Sets values from a text such as "a.b=1 c=text /d=0.5 x=[a,b]". `x` becomes a list.
    void Fill(std::string_view values) {
        // The text is cut at each space, so neither a path nor a value can contain one. A word
        // without an equals sign is skipped.
        for (std::string_view value : Split(values, ' ')) {
            const size_t equals = value.find('=');
            if (equals == value.npos) continue;
            const std::string path(value.substr(0, equals)), text(value.substr(equals + 1));
            // strtof leaves end at the first character that it couldn't read. For an empty text
            // this is the closing zero, just as after a complete number, so emptiness needs its
            // own test below.
            char* end;
            // The kind of a value follows from how far strtof gets: 60 is read to its end and
            // becomes an int, 0.5 has a point and stays a float, and f9 stops at once and becomes
            // a text. An int passes through a float here, so whole numbers are exact only up to
            // 16777216.
            const float number = std::strtof(text.c_str(), &end);
            // A list must be recognised first, since [a,b] would otherwise be stored as a text.
            // The brackets are cut off and each item is appended; [] adds nothing.
            if (text.starts_with('[')) {
                const Ref<ContextList> list = Node->Get<ContextList>(path);
                for (std::string_view item : Split(std::string_view(text).substr(1, text.size() - 2), ','))
                    if (!item.empty()) list->SetItem("NEW", item);
            } else if (text.empty() || *end) Node->SetItem(path, std::string_view(text));
            else if (text.find('.') != text.npos) Node->SetItem(path, number);
            else Node->SetItem(path, static_cast<int>(number));
        }
    }

    bool Holds(std::string_view name) const { return ExpressionManager::Inst().Lookup(name).Holds(*Node); }

    // Returns the name of the condition that begins with `start`.
    static std::string_view Named(std::string_view start) {
        // A complete name goes first, because it may also be the beginning of a longer one. In the
        // rows below, the comparison of playerId and allianceId is a condition of its own, and
        // other names continue it with health.cur or battle.state.
        if (ExpressionManager::Inst().IsRegistered(start)) return start;
        // The first match is returned, so a shortened name must be long enough to select the
        // intended condition. IsNotInWarpRange needs the start of its argument, as there is one
        // with [meta] and one with [/dialog.
        for (const ConditionRow& row : CONDITION_TABLE)
            if (row.Name.starts_with(start)) return row.Name;
        for (const ConditionFunction& function : CONDITION_FUNCTIONS)
            if (function.Name.starts_with(start)) return function.Name;
        return start;
    }

    CapturedLog Log;
    Ref<Context> Node;
};

// Returns a value for which the comparison just holds, or just doesn't hold.
static std::string ValueFor(std::string_view comparison, std::string_view right, bool holds) {
    const bool isText = right.front() == '\'';
    // These words stand for ids that the fixture and the test have set, so the same numbers must
    // be used here: 5000 for the user and 77 for the alliance.
    if (right == "player") right = "5000";
    else if (right == "alliance") right = "77";
    else if (isText) right = right.substr(1, right.size() - 2);
    // Says whether the result must equal the operand. A comparison that includes equality needs
    // this in order to hold, and the others need it in order to fail: < 10 fails at exactly 10,
    // while <= 10 holds there.
    const bool wantsEqual = (comparison == "==" || comparison == "<=" || comparison == ">=" || comparison == "has")
        == holds;
    if (isText || right == "5000" || right == "77") return std::string(wantsEqual ? right : "other");
    // The step stays close to the limit: 1 for whole operands and 0.01 for those with a point, so
    // 0.5 gets the neighbours 0.49 and 0.51.
    const double number = std::stod(std::string(right)), step = right.find('.') == right.npos ? 1 : 0.01;
    // Returns the operand itself for all comparisons but < and >, whose failing case at the limit
    // is handled further below.
    if (wantsEqual && (comparison == "==" || comparison == "!=" || holds)) return std::string(right);
    // To hold, < needs a smaller number and > a larger one; to fail, <= and >= need the opposite.
    // So <= 0.5 fails with 0.51, >= 3 fails with 2, and < 10 holds with 9. For == and !=, either
    // side would do.
    const bool isBelow = comparison.starts_with('<') == holds;
    if (!holds && (comparison == "<" || comparison == ">")) return std::string(right);
    return fmt::format("{}", isBelow ? number - step : number + step);
}

// Tests conditions whose terms are all joined by "and". First all terms hold. Then each term in turn fails, or its
// value is missing. The condition may only hold in the first case.
TEST_F(NamedConditionTest, EachConditionHoldsOnlyIfAllItsTermsHold) {
    int checked = 0;
    for (const ConditionRow& row : CONDITION_TABLE) {
        SCOPED_TRACE(row.Name);
        if (row.Rule.find_first_of("|?+") != row.Rule.npos || row.Rule.find("node:") != row.Rule.npos) continue;

        struct Term {
            std::string Path, Comparison, Right;
        };

        std::vector<Term> terms;
        // Counts how often each path occurs. If a rule limits the same path twice, such as > 30
        // and <= 60, its terms can't get separate values, so breaking one might break the other.
        // Such rules are left out.
        std::map<std::string, int> uses;
        const auto words = Split(row.Rule, ' ');
        // A term takes three words and the fourth joins it to the next, so a rule of seven words
        // has terms at 0 and 4. The limit i + 2 keeps the last term, which has no joining word.
        for (size_t i = 0; i + 2 < words.size(); i += 4) {
            terms.push_back({std::string(words[i].substr(words[i].find(':') + 1)), std::string(words[i + 1]),
                std::string(words[i + 2])});
            ++uses[terms.back().Path];
        }
        // A right side with a colon names another path instead of a fixed value, so ValueFor
        // couldn't derive a number from it.
        const bool isSimple = std::ranges::all_of(uses, [](const auto& use) { return use.second == 1; })
            && std::ranges::none_of(terms, [](const Term& term) { return term.Right.find(':') != term.Right.npos; });
        if (!isSimple) continue;  // the table below tests all others
        ++checked;

        enum Flaw { NONE, WRONG, MISSING };

        // Builds the values of one case from nothing and returns whether the condition holds. Each
        // term except the flawed one gets a value that fulfils it, so the flawed one decides the
        // result. With NONE, the index has no effect.
        const auto holds = [&](size_t flawed, Flaw flaw) {
            Clear();
            Context::Root().SetItem("instances.base.BaseAlliance.allianceId", "77");
            for (size_t i = 0; i < terms.size(); ++i) {
                if (i == flawed && flaw == MISSING) {
                    // The id was set above for each case, so a term that reads it would still find
                    // a value if it were only skipped.
                    Context::Root().ClearData("instances.base.BaseAlliance.allianceId");
                    continue;
                }
                const std::string value = ValueFor(terms[i].Comparison, terms[i].Right, i != flawed || flaw != WRONG);
                // Setting the id directly keeps it a text, as above. Fill would turn 77 into an
                // int.
                if (terms[i].Path == "/instances.base.BaseAlliance.allianceId")
                    Context::Root().SetItem(terms[i].Path, std::string_view(value));
                else Fill(terms[i].Path + "=" + value);
            }
            return Holds(row.Name);
        };
        EXPECT_TRUE(holds(0, NONE)) << row.Rule;
        // Each term is broken on its own, so a term that the condition ignored would be noticed
        // here, as the condition would still hold. A missing value must not pass for 0 either, as
        // in a term such as a == 0.
        for (size_t i = 0; i < terms.size(); ++i) {
            EXPECT_FALSE(holds(i, WRONG)) << row.Rule << " with a wrong " << terms[i].Path;
            EXPECT_FALSE(holds(i, MISSING)) << row.Rule << " without " << terms[i].Path;
        }
    }
    // Without a lower limit, the test would also pass if the filters above skipped nearly all
    // rows.
    EXPECT_GT(checked, 180);
    EXPECT_EQ(Log.Reports(), "");
}

// Each row is checked with Given plus Holds and with Given plus Fails. The two cases often differ
// in a single value right at a limit, which shows what decides: a timer of 60 lies in the range
// above 30 and up to 60, while 30 doesn't.
TEST_F(NamedConditionTest, OtherConditionsHoldInTheExpectedCases) {
    // The limit is 5. With completedItem.cur at 4, a quantity of 2 would make 6, so the condition
    // holds; a quantity of 1 makes 5, which is still allowed, so it fails.
    constexpr std::string_view MARKET =
        "type.tag=Part finalItemType.isPersistent=0 finalItemType.persistentItemReplacementRedirect.isPersistent=0 completedItem.max=5";
    constexpr std::string_view CRAFT =
        "productType.tag=Consumable finalItemType.isPersistent=1 finalItemType.tokenRedirect.softCap=3";
    // The player's own sectors have the slots 1 to 6, so the event's sector has the slot 7.
    constexpr std::string_view EVENT = "/global.vars.playerSectorCount=6 /meta.contextMenu.mapId=700 meta=700";
    // Only the first slot has a real hull. EmptyHull and the slot without a type must not count,
    // so a sector that allows cutter and frigate accepts this fleet. The sector 700 has the slot
    // 7, but its entry in nonResidentialSectorThemes is 6, because the entries count from 0.
    constexpr std::string_view FLEET =
        "/meta.contextMenu.currentSelectedWarpGateDestId=700 /global.vars.playerSectorCount=6 /meta.contextMenu.currentSelectedFleetID=f9 "
        "/instances.base.f9.slots.0.type=frigate /instances.base.f9.slots.1.type=EmptyHull /instances.base.f9.slots.2.x=1";
    constexpr std::string_view HELP =
        "/instances.base.BaseAlliance.allianceId=77 /instances.base.BaseAlliance.current.info.members=2 activeProcess.helped=-1 activeProcess.instCost=3";

    // Name may be just the beginning of a condition's name. The values have the form that Fill
    // reads, and a path with a leading slash starts at the root instead of at Node. The value x=1
    // is a filler for a case that needs nothing beyond Given. If Fails is empty, there is no
    // failing case to test.
    const struct {
        std::string_view Name, Given;
        std::string_view Holds, Fails;
    } ROWS[] = {
        // clang-format off
        {"", "", "x=1", {}},
        {"[timer.rem]<=['60']&[timer.rem]>['30']", "", "timer.rem=60", "timer.rem=30"},
        {"[timer.rem]<=['90']&[timer.rem]>['60']", "", "timer.rem=61", "timer.rem=91"},
        {"[repair.cost.Ore.cost]>[/instances.base.Ore.max]", "/instances.base.Ore.max=10", "repair.cost.Ore.cost=11", "repair.cost.Ore.cost=10"},
        {"[/instances.base.RepairYard.health]<[1]&[/inst", "/instances.base.RepairYard.health=0.5", "x=1", "/instances.base.GameFeatures.ignore_ry_damage=1"},
        {"[cargo]==[cargo_capacity]", "cargo=0", "cargo_capacity=0", "x=1"},
        {"[blackMarketDock]!=['0']&", "blackMarketDock=4 /contextMenu.target.type.type=a", "blackMarketType=b", "blackMarketType=a"},
        {"[mapId]==['']", "", "x=1", "mapId=4"},
        // clang-format on
        {"ShouldHideJump(",
            "/meta.contextMenu.selectedFleetOnMap=1 /meta.contextMenu.allowCrossSectorJump=0 /hud.selectedFleetAbilities.jumpBoost.hasAbility=1",
            "/meta.contextMenu.mapType=planet", "/meta.contextMenu.mapType=sector"},
        {"ShouldHideJump(",
            "/meta.contextMenu.selectedFleetOnMap=0 /meta.contextMenu.mapType=sector /hud.selectedFleetAbilities.jumpBoost.hasAbility=1",
            "/meta.contextMenu.allowCrossSectorJump=0", "x=1"},
        {"IsAtBaseGuardSlotLimit", "", "/global.vars.baseGuardFleetLimit=0", "/global.vars.baseGuardFleetLimit=2"},

        {"[playerId]!=[instances.base.PlayerInfo.playerId]&[allianceId]!=['0']&[allianceId]==[/instances.base.BaseAlliance.allianceId]",
            "allianceId=77 /instances.base.BaseAlliance.allianceId=77", "playerId=4999", "playerId=5000"},
        // clang-format off
        {"[playerId]<['1000']&[battle.state]==['none']&[health.cur]>[0]&[health.cur]<[1]", "playerId=999 battle.state=none", "health.cur=0.5", "health.cur=1.0"},
        {"[battle.state]!=['started']&&", "", "battle.state=none", "battle.state=starting"},
        {"[fleetTemplate.loot]==''", "fleetTemplate.rank=1", "x=1", "fleetTemplate.generalLoot=ore"},
        {"[fleetTemplate.loot]==''", "", "fleetTemplate.loot=", "x=1"},
        {"DoesFleetCommanderIDExist", "/instances.base.12.x=1", "commanderid=12", "commanderid=13"},
        {"!IsBaseSiegeTarget", "", "isBaseSiege=0", "x=1"},
        {"CoopAttackThresholdFailed", "/instances.base.GameFeatures.coop_pve_threshold=5", "_inherits.level=4", "_inherits.level=5"},
        // clang-format on
        {"CoopFreeSlots", "battle.state=started battle.battleInstance.totalSlotsAvailable=4",
            "battle.battleInstance.numParticipants=3", "battle.battleInstance.numParticipants=4"},

        {"IsNotInWarpRange([meta]", "/nonResidentialSectorThemes.warpPathLen=3", "/meta.contextMenu.jumpSectorRange=2",
            "/meta.contextMenu.jumpSectorRange=3"},
        {"IsSectorNonResidential", "/global.vars.playerSectorCount=6", "meta=700", "meta=600"},
        {"CannotAttackInNonPvPSector", EVENT,
            "/meta.contextMenu.isAIFleet=0 /meta.contextMenu.isCargoThief=0 /nonResidentialSectorThemes.6.allowPvP=0",
            "/meta.contextMenu.isAIFleet=1 /meta.contextMenu.isCargoThief=0 /nonResidentialSectorThemes.6.allowPvP=0"},
        // clang-format off
        {"CannotMoveToNonResidentialSector", "/meta.contextMenu.mapId=700 /nonResidentialSectorThemes.6.lockState=1", "meta=100", "meta=700"},
        {"CannotMoveToNonResidentialSector", "meta=100", "/meta.contextMenu.mapId=0", "/meta.contextMenu.mapId=200"},
        {"CannotAttackInNonResidentialSector", EVENT, "/nonResidentialSectorThemes.6.lockState=1", "/nonResidentialSectorThemes.6.lockState=0"},
        {"[SectorHasFactionLocks]", "", "masterSector.allowedFactions=[ivra]", "masterSector.allowedFactions=[]"},
        {"[!SectorHasHullRestrictions]", "", "x=1", "masterSector.allowedHulls=[frigate]"},
        // clang-format on
        {"[SelectedFleetMeetsSectorHullRequirements]", FLEET,
            "/nonResidentialSectorThemes.6.allowedHulls=[cutter,frigate]",
            "/nonResidentialSectorThemes.6.allowedHulls=[cutter]"},
        {"[!SelectedFleetMeetsSectorHullRequirements]", FLEET, "/nonResidentialSectorThemes.6.allowedHulls=[cutter]",
            "x=1"},
        {"[!SelectedFleetMeetsSectorFactionRequirements]",
            "/meta.contextMenu.currentSelectedFleetID=f9 /instances.base.f9.slots.0.type.faction=rebel /nonResidentialSectorThemes.6.allowedFactions=[ivra]",
            "/meta.contextMenu.currentSelectedWarpGateDestId=700", "x=1"},
        {"[SectorAllowsEscortFleets]", EVENT, "x=1", "/nonResidentialSectorThemes.6.escortMode=0"},

        // clang-format off
        {"[monitoring]", "/instances.base.BaseAlliance.allianceId=77", "currentAllianceInfo.id=0", "currentAllianceInfo.id=77"},
        {"[currentAllianceInfo.id]==PlayerAllianceId", "/instances.base.BaseAlliance.allianceId=77", "currentAllianceInfo.id=0", "currentAllianceInfo.id=78"},
        {"[/instances.base.BaseAlliance.allianceId]==['0']||", "", "/instances.base.BaseAlliance.allianceId=0", HELP},
        {"[/instances.base.BaseAlliance.allianceId]!=['0']&&", "", HELP, "/instances.base.BaseAlliance.allianceId=0"},
        {"[repairs]!=['']||", HELP, "repairs=f9", "repairs="},
        // clang-format on
        {"CannotAttackMiningOutpostAlliance",
            "tag=MiningOutpost currentAllianceInfo.id=5 previousAllianceInfo.id=77 /instances.base.BaseAlliance.allianceId=77",
            "recaptureTimer.rem=0", "recaptureTimer.rem=1"},
        {"MiningOutpostEnemyAttack(", "currentState=-1 battle.state=started /instances.base.BaseAlliance.allianceId=77",
            "currentAllianceInfo.id=5", "currentAllianceInfo.id=77"},
        {"MiningOutpostEnemyAttackChat", "currentState=1 battle.state=started currentAllianceInfo.id=5", "x=1",
            "defender.currentState=1 defender.battle.state=none defender.currentAllianceInfo.id=5"},
        {"MiningOutpostUnownedAttackChat", "defender.currentState=1 defender.battle.state=started",
            "defender.currentAllianceInfo.id=0", "defender.currentAllianceInfo.id=5"},
        {"MiningOutpostAllianceAttackChat", "defender.currentState=1 defender.battle.state=started",
            "defender.currentAllianceInfo.id=0", "defender.currentAllianceInfo.id=5"},

        {"[cur]<[max]-10", "max=100", "cur=89", "cur=90"},
        {"[completedItem.cur]+", "completedItem.cur=4 completedItem.max=5", "quantity=2", "quantity=1"},
        {"[completedItem.filter]", "", "completedItem.filter=HullUpgrade", "completedItem.filter=Hull"},
        {"BMMaxLimit", MARKET, "completedItem.cur=4 quantity=2", "completedItem.cur=4 quantity=1"},
        {"BMMaxLimit", "type.tag=Part finalItemType.isPersistent=1 completedItem.max=5 completedItem.cur=4 quantity=1",
            "finalItemType.persistentItemReplacementRedirect.curPersistent=0 finalItemType.persistentItemReplacementRedirect.consumableContext.type.softCap=0",
            "x=1"},
        {"CraftMAX(", CRAFT, "finalItemType.curPersistent=3", "finalItemType.curPersistent=2"},
        {"HasPassiveBoostStat", "", "passiveBoostStats.0.x=1", "x=1"},
        {"DoesNotHavePassiveBoostStat", "", "x=1", "passiveBoostStats.0.x=1"},
        {"HasShipUpgrade(", "hasUpgrade=1 hasUpgradeResearch=1 upgradeResearchType.techVersion=4",
            "/instances.base.GameFeatures.tech=4", "/instances.base.GameFeatures.tech=3"},
        // clang-format off
        {"HasShipUpgrade(", "hasUpgradeResearch=0", "hasUpgrade=1", "hasUpgrade=0"},
        {"ShouldShowItemInfoButton([type.", "", "x=1", "type.invCategory=Scrap"},
        {"InvCategoryHasStats([invCategory])", "", "invCategory=Coins", "invCategory=MysteryBox"},
        {"IsPersistentComponentWithToken", "", "tag=PersistentWeapon", "tag=Weapon"},
        {"HasFreePersistentWithToken", "tag=PersistentWeapon", "numFreeTotal=1", "isPersistent=1 consumableContext.displayCount=1"},
        {"NotHasFreePersistentWithToken", "isPersistent=1", "x=1", "consumableContext.displayCount=1"},
        // clang-format on
        {"ShouldShowVIPMark",
            "/instances.base.GameFeatures.vip=1 /instances.base.GameFeatures.vip_visibility_setting=1",
            "/instances.base.GameFeatures.vip_mark_display=0", "x=1"},
        // clang-format off
        {"RiotRewardAtMax", "reward.tag=Blueprint reward.pieces=4", "reward.instance.curPieces=4", "reward.cur=9 reward.instance.curPieces=3"},
        {"RiotNextRewardAtMax", "next.reward.tag=Hull next.reward.max=4", "next.reward.cur=4", "reward.cur=4"},
        {"TLCSpin", "/static.tlcStats.startingNew=0 /static.tlcStats.availableNew=1", "/dialog.tutorialState=Inactive", "/dialog.tutorialState=Active"},
        {"IsUpgradeModuleStoreItem([type.", "type.tag=Workshop", "type.level=2", "type.level=1"},
        {"IsUpgradeModuleStoreItem([tag]", "level=2", "tag=Academy", "tag=GoldMine"},
        {"IsMultiUpgradeModuleStoreItem([contents", "", "contents.0.type.tag=Academy", "contents.0.type.tag=Workshop"},
        {"HasRefitDiscountSimple", "fullCost.Time.cost=0", "cost.Time.cost=5", "cost.Time.cost=-5"},
        // both times are shown as "1d 1h"
        {"HasRefitDiscountMobile", "fullCost.Time.cost=90001", "cost.Time.cost=80000", "cost.Time.cost=90002"},
        {"IsAnymoduleType", "", "tag=Research", "tag=Ship"},
        // clang-format on
        {"[playerId]!=[instances.base.PlayerInfo.playerId]&[allianceId]!=['0']&[allianceId]==[/instances.base.BaseAlliance.allianceId]&[health.cur]<=[0]",
            "playerId=4999 allianceId=77 /instances.base.BaseAlliance.allianceId=77", "health.cur=0.0",
            "health.cur=0.1"},
        {"[playerId]!=[instances.base.PlayerInfo.playerId]&[allianceId]!=['0']&[allianceId]==[/instances.base.BaseAlliance.allianceId]&[battle.state]!=['none']",
            "playerId=4999 allianceId=77 /instances.base.BaseAlliance.allianceId=77", "battle.state=started",
            "battle.state=none"},
        {"[/contextMenu.target.battle.battleInstance.numParticipants]>=",
            "/contextMenu.target.battle.battleInstance.totalSlotsAvailable=4",
            "/contextMenu.target.battle.battleInstance.numParticipants=4",
            "/contextMenu.target.battle.battleInstance.numParticipants=3"},
        {"IsNotInWarpRange([/dialog", "/nonResidentialSectorThemes.warpPathLen=3",
            "/dialog.deepSpacePanel.selectedFleet.jumpSectorRange=2",
            "/dialog.deepSpacePanel.selectedFleet.jumpSectorRange=3"},
        {"[playerId]<'1000'&[shared]='0'&[fleetDestroyer.isLocalPlayer]=='0'&[/instances.base.GameFeatures.cargo_thief]=='1'&[fleetDestroyer",
            "playerId=999 shared=0 fleetDestroyer.isLocalPlayer=0 /instances.base.GameFeatures.cargo_thief=1 /instances.base.BaseAlliance.allianceId=77",
            "fleetDestroyer.allianceId=77", "fleetDestroyer.allianceId=5"},
        {"MiningOutpostEnemy(", "currentState=1 battle.state=none /instances.base.BaseAlliance.allianceId=77",
            "currentAllianceInfo.id=5", "currentAllianceInfo.id=0"},
        // clang-format off
        {"[repair.cost.Rads.cost]>[/instances.base.Rads.max]", "/instances.base.Rads.max=10", "repair.cost.Rads.cost=11", "repair.cost.Rads.cost=10"},
        {"[repair.cost.Zyn.cost]>[/instances.base.Zyn.max]", "/instances.base.Zyn.max=10", "repair.cost.Zyn.cost=11", "repair.cost.Zyn.cost=10"},
        {"[repair.cost.Void.cost]>[/instances.base.Void.max]", "/instances.base.Void.max=10", "repair.cost.Void.cost=11", "repair.cost.Void.cost=10"},
        {"[repair.cost.Rads.cost]>[/instances.base.Rads.cur]", "/instances.base.Rads.cur=10", "repair.cost.Rads.cost=11", "repair.cost.Rads.cost=10"},
        {"[repair.cost.Ore.cost]>[/instances.base.Ore.cur]", "/instances.base.Ore.cur=10", "repair.cost.Ore.cost=11", "repair.cost.Ore.cost=10"},
        {"[repair.cost.Zyn.cost]>[/instances.base.Zyn.cur]", "/instances.base.Zyn.cur=10", "repair.cost.Zyn.cost=11", "repair.cost.Zyn.cost=10"},
        {"[repair.cost.Void.cost]>[/instances.base.Void.cur]", "/instances.base.Void.cur=10", "repair.cost.Void.cost=11", "repair.cost.Void.cost=10"},
        {"BMBlueprintItemAtMax", "type.pieces=4", "type.instance.curPieces=4", "type.instance.curPieces=3"},
        {"BMInvalidFleetLevel", "market.docked=1", "dockedMin=2", "dockedMin=-1"},
        // clang-format on
        {"HasDiscoveredResearch",
            "hasUpgrade=1 hasUpgradeResearch=1 upgradeResearchType.techVersion=4 /instances.base.GameFeatures.tech=4",
            "upgradeResearchType.cur=0", "upgradeResearchType.cur=1"},
        // clang-format off
        {"IsPersistentComponent(", "", "tag=PersistentComponent", "isPersistent=1"},
        {"[!SectorHasFactionLocks]", "", "x=1", "masterSector.allowedFactions=[ivra]"},
        {"[SectorHasHullRestrictions]", "", "masterSector.allowedHulls=[frigate]", "x=1"},
        {"[!SectorAllowsEscortFleets]", "/meta.contextMenu.mapId=700", "/nonResidentialSectorThemes.6.escortMode=0", "x=1"},
        {"ShouldShowItemInfoButton([invCategory])", "", "invCategory=Hull", "invCategory=Ore"},
        {"InvCategoryHasStats([reward", "", "x=1", "reward.invCategory=Scrap"},
        {"IsUpgradeModuleStoreItem([contents", "contents.0.type.level=2", "contents.0.type.tag=Academy", "contents.0.type.tag=Ship"},
        {"IsMultiUpgradeModuleStoreItem([tag]", "", "tag=Minefield", "tag=GoldMine"},
        {"IsMultiUpgradeModuleStoreItem([type.", "", "type.tag=Production", "type.tag=Research"},
        {"HasRefitDiscount(", "fullCost.Time.cost=90001", "cost.Time.cost=90002", "cost.Time.cost=90001"},
        // clang-format on
        {"IsRewardFullRIInstances", "reward.tag=Consumable reward.softCap=3 reward.productType.curPersistent=2",
            "reward.replacedPersistentItemRedirect.cur=1", "x=1"},
    };

    for (const auto& row : ROWS) {
        const std::string_view name = Named(row.Name);
        for (const bool holds : {true, false}) {
            if (!holds && row.Fails.empty()) continue;
            // Fill only adds or replaces values, so without this the holding case would leave its
            // values to the failing one.
            Clear();
            Fill(row.Given);
            Fill(holds ? row.Holds : row.Fails);
            EXPECT_EQ(Holds(name), holds)
                << name << " with " << row.Given << " and " << (holds ? row.Holds : row.Fails);
        }
    }
    EXPECT_EQ(Log.Reports(), "");
}

// Calls `call` for each condition that the content names, in templates and in descriptions of objects.
static void ForEachConditionIn(const Json& json, const auto& call) {
    // Calling value on anything but an object throws, so is_object must come first. The default of
    // type Json allows any type in the field: a number is simply unequal to the text and doesn't
    // throw.
    if (json.is_object() && json.value("Condition", Json()) == "CompiledCondition")
        call(json.value("ContextValue1", ""));
    for (const auto& [key, item] : json.items()) {
        // Here the name is in Value and needs no CompiledCondition next to it, so it has its own
        // search. An entry that isn't an object contains nothing and is skipped.
        if (key == "UpdateStates" && item.is_array())
            for (const Json& state : item)
                if (state.contains("Value")) call(state.value("Value", ""));
        // Only objects and arrays are entered, which ends the recursion at plain values. This
        // includes UpdateStates, so a CompiledCondition inside it is found too.
        if (item.is_structured()) ForEachConditionIn(item, call);
    }
}

TEST_F(NamedConditionTest, ContentNamesOnlyKnownConditions) {
    int count = 0;
    for (const auto& file : std::filesystem::recursive_directory_iterator(Paths::Program() + "/Content")) {
        Json json;
        std::string text;
        // The order matters: the extension is checked before the file is read, and ParseJson needs
        // the text that ReadFile fills.
        if (file.path().extension() != ".template" || !ReadFile(file.path().string(), text) || !ParseJson(text, json))
            continue;
        ForEachConditionIn(json, [&](const std::string& name) {
            ++count;
            EXPECT_TRUE(ExpressionManager::Inst().IsRegistered(name))
                << file.path().filename() << " names an unknown condition: " << name;
        });
    }
    EXPECT_GT(count, 0);
}

// SetFunction takes the function as a template argument, so ShownView can't capture anything. The
// view that it returns is therefore kept in a static variable.
static ViewType sView;

static ViewType ShownView() { return sView; }

TEST_F(NamedConditionTest, TheEventSectorMenuIsOnlyInTheSectorView) {
    // ShownView answers for the root view until Clear removes it at the end, as the query is
    // shared with other tests.
    doors::RootView::CurrentViewType.SetFunction<&ShownView>();
    Fill("/meta.contextMenu.mapId=700");
    for (const ViewType view : {ViewType::Sector, ViewType::Planet}) {
        sView = view;
        EXPECT_EQ(Holds(Named("IsContextMenuInNonResidentialSector")), view == ViewType::Sector);
    }
    doors::RootView::CurrentViewType.Clear();
}

// Binds lists the paths that a condition reads, each in brackets and with nothing between them.
// Three terms give three paths, in the order of the terms.
TEST_F(NamedConditionTest, ConditionsListTheValuesThatTheyRead) {
    EXPECT_EQ(ExpressionManager::Inst().Lookup("[visstate]==['repairing']&[powered]==['0']&[health]<=['0.5']").Binds,
        "[visstate][powered][health]");
    EXPECT_EQ(ExpressionManager::Inst().Lookup("[/meta.contextMenu.allowCrossSectorJump==0").Binds,
        "[/meta.contextMenu.allowCrossSectorJump]")
        << "a name with a missing bracket must be read, too";
    EXPECT_EQ(ExpressionManager::Inst().Lookup("IsAnymoduleType()").Binds, "[tag]");
    // Each text breaks the syntax in its own way: no term at all, a single equals sign, a text for
    // an int, an unknown kind, two terms without a joining word, and a bare word on the right. The
    // constructor must throw, so that a bad rule is noticed when it's built.
    for (const char* wrong : {"", "int:a = 1", "int:a == 'x'", "real:a == 1", "int:a == 1 int:b == 2", "int:a == b"})
        EXPECT_THROW(ConditionRule{wrong}, Error) << wrong;
}

// A condition with a name such as "[launch]==['-5']" must compare with -5.
TEST_F(NamedConditionTest, SimpleComparisonsMatchTheirNames) {
    // NAME takes the path, the comparison and the number out of a name; the bracket and the
    // quotation marks around the number are optional. RULE does the same for a rule, with the kind
    // as an additional first group. For [launch]==['-5'], NAME yields launch, == and -5.
    static const std::regex NAME(R"(\[([^\]]+)\]([=!]=)\[?'?(-?[0-9.]+)'?\]?)"),
        RULE(R"((int|dec|text):(\S+) ([=!]=) '?(-?[0-9.]+)'?)");
    int count = 0;
    for (const ConditionRow& row : CONDITION_TABLE) {
        const std::string name(row.Name), rule(row.Rule);
        std::smatch said, asked;
        if (!std::regex_match(name, said, NAME) || !std::regex_match(rule, asked, RULE)) continue;
        ++count;
        // The groups of the rule are shifted by one because the kind comes first. Comparing the
        // numbers as double lets 1 and 1.0 count as equal.
        EXPECT_EQ(std::tuple(said.str(1), said.str(2), std::stod(said.str(3))),
            std::tuple(asked.str(2), asked.str(3), std::stod(asked.str(4))))
            << name << ": " << rule;
    }
    EXPECT_GT(count, 50);
}

}  // namespace qd
