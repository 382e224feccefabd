/*
 * Checks which building, research or refit the agent advises and what reason it gives if nothing
 * can be upgraded. The buildings are made from small definitions, and their costs are compared
 * with stocks in the global context. Most tests change one condition at a time and ask again, so
 * later checks rely on what earlier ones left behind. Some answers are computed on request, while
 * others need an Update first.
 */
#include "Game/Controllers/Base/BaseQueueAgent.h"
#include "Game/Controllers/Base/Modules/ModuleController.h"
#include "Game/Controllers/Base/Ships/ComponentController.h"
#include "Game/Data/GameState.h"
#include "Game/Doors/RootView.h"
#include "Tests/Game/Controllers/BaseTest.h"

namespace qd {
namespace {

struct QueueAgentTest : BaseTest {
    QueueAgentTest() {
        Context::Root().SetItem("static.moduleState.tag", "NONE");
        Base->SetDefaultType<ModuleController>();
        // Both stocks are 500 of 1000, so a cost up to 500 can be paid, one up to 1000 has room in
        // the storage, and a higher one needs a larger storage.
        Resource("Ore", 500, 1000);
        Resource("Rads", 500, 1000);
    }

    static void Resource(const std::string& name, int cur, int max) {
        Context::Root().SetItem("instances.base." + name + ".cur", cur);
        Context::Root().SetItem("instances.base." + name + ".max", max);
    }

    // Adds a building. Its next level costs `cost` ore.
    ModuleController& Add(const std::string& id, const std::string& tag, int level, int cost,
        std::initializer_list<std::pair<std::string_view, ContextValue>> more = {}) {
        // The cost belongs to the next level, "Next" plus the id, to which the building's own type
        // links. Tests change objects.Next1.cost to make the upgrade of building 1 cheaper or
        // dearer.
        Define("Next" + id, {{"cost.Ore", cost}, {"cb", 1}});
        Define("Type" + id, {{"tag", tag}, {"level", level}, {"upgradesTo", ">!/objects.Next" + id}});
        // Merged last, so `more` can add keys or replace those above.
        Define("Type" + id, more);
        auto& module = Make<ModuleController>(id, "Type" + id, "Module");
        // Without power or full health, a building isn't advised as ready, so both are set here
        // and tests take them away.
        Set(id, "powered", 1);
        Set(id, "health", 1.0f);
        return module;
    }

    std::string Advice(bool onlyReady = true) const {
        const ModuleController* module = Agent->RecommendUpgradeTarget(onlyReady);
        return module ? module->Id() : "none";
    }

    // This agent has no game state. The test about dialogs makes its own, because it needs the
    // lists of items.
    const Ref<BaseQueueAgent> Agent = New<BaseQueueAgent>(*Base, nullptr);
};

}  // namespace

TEST_F(QueueAgentTest, AdvisesTheMostUsefulUpgrade) {
    // The cost of 5000 exceeds the storage of 1000, so the bridge is advised only as long as there
    // is nothing else. The same cost later makes the larger storage useful.
    Add("1", "Outpost", 3, 5000);
    EXPECT_EQ(Advice(), "1") << "the bridge must be advised even if the storage has no room for its cost";
    Add("2", "Minefield", 1, 100);
    EXPECT_EQ(Advice(), "2");
    Add("3", "Production", 4, 900, {{"produces", "Ore"}});
    Add("4", "Production", 4, 100, {{"produces", "Rads"}});
    EXPECT_EQ(Advice(), "4") << "of two buildings with the same level, the one that can be paid must be advised";
    Add("5", "Module", 6, 100, {{"filter", "Resource"}});
    EXPECT_EQ(Advice(), "5") << "a larger storage must be advised, since the ore for another building has no room";
    Add("6", "Research", 5, 100, {{"techType", "TAL"}});
    EXPECT_EQ(Advice(), "6") << "a laboratory with nothing left to research must be advised";
    // The factory wins with level 9 over buildings with lower levels, so the kind of building
    // comes before its level.
    Add("7", "ShipFactory", 9, 100);
    EXPECT_EQ(Advice(), "7");
    Set("7", "powered", 0);
    EXPECT_EQ(Advice(), "6");
    // Now 400 of the 500 ore pay for the bridge. Every cost has to be covered, so 600 rads against
    // a stock of 500 rule it out again.
    Context::Root().SetItem("objects.Next1.cost.Ore", 400);
    EXPECT_EQ(Advice(), "1") << "the bridge must be advised first if it can be paid";
    Context::Root().SetItem("objects.Next1.cost.Rads", 600);
    EXPECT_EQ(Advice(), "6") << "the bridge must not be advised while radium is missing";
    Context::Root().SetItem("objects.Next1.cost.Rads", 90);
    // The cost is covered again by now, so the damage alone keeps the bridge from being ready.
    Set("1", "health", 0.5f);
    EXPECT_EQ(Advice(), "6");
    EXPECT_EQ(Advice(false), "1") << "the bridge may be advised if the upgrade needn't be possible now";
}

TEST_F(QueueAgentTest, UpdatesItsAdviceWhenAnUpgradeBecomesAffordable) {
    struct Listener : ZelObject {
        int Told = 0;
        void Note() { ++Told; }
    };
    Define("TypeOre", {{"tag", "Resource"}});
    Make<BaseResourceController>("9", "TypeOre");
    Base->OnAllDataSent();
    const auto listener = New<Listener>();
    Agent->OnCTAUpdate.Add<&Listener::Note>(listener.Get());
    Agent->Update(0);
    // The second Update finds nothing new and must not tell the listener again.
    Agent->Update(0);
    EXPECT_EQ(listener->Told, 1);
    // There is no building in this test, so the changed stock itself leads to the notice.
    Set("9", "cur", 800);
    Agent->Update(0);
    EXPECT_EQ(listener->Told, 2);
}

TEST_F(QueueAgentTest, TellsWhyNothingCanBeUpgraded) {
    EXPECT_EQ(Agent->UpgradableModulesExist(), "none");
    // The buildings add up, and the answer names the one closest to an upgrade: damaged replaces
    // unpowered, busy replaces damaged, and "upgrade" replaces them all.
    Add("1", "Outpost", 1, 100);
    Set("1", "powered", 0);
    EXPECT_EQ(Agent->UpgradableModulesExist(), "unpowered");
    Add("2", "Module", 1, 100);
    Set("2", "health", 0.5f);
    EXPECT_EQ(Agent->UpgradableModulesExist(), "damaged");
    Add("3", "Module", 1, 100);
    // Starts an upgrade of building 3, which makes it busy.
    Tell("a,3,upgrade,0,100,0");
    EXPECT_EQ(Agent->UpgradableModulesExist(), "busy");
    Add("4", "Module", 1, 100);
    EXPECT_EQ(Agent->UpgradableModulesExist(), "upgrade");
    Context::Root().SetItem("objects.Next4.max", 0);
    EXPECT_EQ(Agent->UpgradableModulesExist(), "busy") << "a building that needs a larger bridge first must not count";
    // Allows the level again, so that the missing lab is the one reason left in the last check.
    Context::Root().SetItem("objects.Next4.max", 1);
    Context::Root().SetItem("objects.Next4.dependsOn", "objects.Lab");
    Context::Root().SetItem("objects.Lab.cur", 0);
    EXPECT_EQ(Agent->UpgradableModulesExist(), "busy");
}

// If a marker or the player's page recommends something, the window behind it must offer exactly that.
TEST_F(QueueAgentTest, AdvisesOnlyItemsThatDialogsOffer) {
    const Ref<GameState> state = New<GameState>();
    const auto agent = New<BaseQueueAgent>(*Base, state);
    Context::Root().SetItem("instances.base.GameFeatures.tech", 5);
    state->Lists().ModuleList = {"ITEM"};
    state->Lists().ResearchListWEL = {"ITEM"};
    // Each row changes one property of an item that would otherwise be offered. The game is at
    // tech 5, so version 5 is offered and 6 is not.
    const struct {
        const char *Name, *Tag, *Key;
        ContextValue Value;
        bool IsOffered;
    } ROWS[] = {
        {"a building, of which one more is allowed", "Module", "max", 1, true},
        {"a building that needs research", "Module", "cb", 0, false},
        {"a gold mine of the coin store", "GoldMine", "max", 1, false},
        {"the newest research", "Tech", "techVersion", 5, true},
        {"research of a later game", "Tech", "techVersion", 6, false},
        {"research for another device", "Tech", "platforms", "elsewhere", false},
        {"research that nobody gets", "Tech", "dependsOn", "Unobtainium", false},
    };
    Base->OnAllDataSent();
    for (const auto& row : ROWS) {
        SCOPED_TRACE(row.Name);
        // Define merges, so without this the property of the previous row would remain and could
        // hide the item in the next one.
        Context::Root().ClearData("objects.ITEM");
        Define("ITEM", {{"tag", row.Tag}, {"techType", "WEL"}, {"level", 1}, {"cb", 1}, {"cur", 0}, {"max", 1}});
        Define("ITEM", {{row.Key, row.Value}});
        // Tells the agent that something has changed, so that the following Update looks at the
        // new definition.
        Base->OnIngredientQuantityChanged.Raise();
        agent->Update(0);
        // ITEM is in the lists of buildings and of research, and its tag decides which of the two
        // questions can find it.
        EXPECT_EQ(agent->CanBuildModules() || agent->UnresearchedTechReadyForLabType("WEL"), row.IsOffered);
    }
}

TEST_F(QueueAgentTest, FindsTheAcademyAmongTheLabs) {
    Add("1", "Research", 1, 100, {{"techType", "WEL"}});
    // The academy has a tag of its own, so the search must go by techType. A type that no building
    // has gives null.
    auto& academy = Add("2", "Academy", 1, 100, {{"techType", "ACA"}});
    EXPECT_EQ(Agent->GetLabControllerWithTechType("ACA"), &academy);
    EXPECT_EQ(Agent->GetLabControllerWithTechType("NAL"), nullptr);
}

TEST_F(QueueAgentTest, AdvisesRefitsOnlyWhereMorePartsFit) {
    auto& bridge = Add("1", "Outpost", 1, 100, {{"type", "MOD_REB_POP_01"}, {"maxMass", 100}});
    EXPECT_EQ(Agent->RecommendOptimalRefitItem(), nullptr) << "a bridge without slots can't be refitted";
    Define("Type1", {{"slots", "HI_01"}});
    EXPECT_EQ(Agent->RecommendOptimalRefitItem(), &bridge);
    Set("1", "mass", 100);
    EXPECT_EQ(Agent->RecommendOptimalRefitItem(), nullptr) << "a building with its highest mass has no room for parts";
    // Lowers the mass below the limit of 100 first, so that the occupied slot is the only reason
    // left for no advice.
    Set("1", "mass", 60);
    Define("TypeShield", {{"tag", "Component"}});
    Make<ComponentController>("2", "TypeShield", "Component");
    ASSERT_TRUE(bridge.Dispatch(Split("e,1,HI_01,2", ',')));
    EXPECT_EQ(Agent->RecommendOptimalRefitItem(), nullptr) << "a building without a free slot has no room for parts";
}

}  // namespace qd
