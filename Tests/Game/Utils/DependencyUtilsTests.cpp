/*
 * Checks how the requirements of an item are found, named and summed up in a state. Each test
 * writes small definitions into the shared context tree, linked by comma-separated dependsOn lists
 * and by references that begin with ">", and then asks DependencyUtils or BlueprintHelper about
 * them. The tests change single values between the questions, so later expectations rest on
 * everything written before them in the same test.
 */
#include "Game/Utils/Needs/DependencyUtils.h"
#include "Tests/Support/CapturedLog.h"
#include <gtest/gtest.h>

namespace qd {

using enum DependencyObjectState;

struct DependencyUtilsTest : testing::Test {
    DependencyUtilsTest() {
        Context::Init();
        // The log is emptied after Init so that Lines() holds only what the test itself causes.
        Log.Clear();
    }

    ~DependencyUtilsTest() override { Context::Init(); }

    // Calling this again for the same type replaces its tag and dependsOn but keeps other values
    // such as name, cur or level.
    static Context& Define(const std::string& type, std::string_view tag, std::string_view dependsOn = "") {
        Context& object = *Context::Root().Get("objects." + type);
        object.SetItem("type", type);
        object.SetItem("tag", tag);
        object.SetItem("dependsOn", dependsOn);
        return object;
    }

    // returns "State primary: tag path details, ..."
    static std::string Told(std::string_view type) {
        const DependencyData data = DependencyUtils::GetDependencies(type);
        std::string text = ToText(data.State) + " " + data.PrimaryRequirementContextString + ":";
        for (const RequirementData& one : data.RequirementsData)
            text += " " + one.Tag + "|" + one.Context + "|" + one.Details;
        return text;
    }

    CapturedLog Log;
};

TEST_F(DependencyUtilsTest, FindsTheResearchThatAnItemNeeds) {
    // Empty entries in the list are skipped. GunTech researches Gun, so it becomes the primary
    // requirement instead of a listed one, and Yard is listed once although both Gun and GunTech
    // need it.
    Define("Gun", "Weapon", ",,GunTech,,Yard");
    // GunTech researches Gun and not Ram, so here it is listed too, with "researchItem" as the
    // detail. The unknown Gone is left out without a warning.
    Define("Ram", "Weapon", "GunTech,Gone,/objects.Yard");
    Define("Yard", "RepairYard");
    Context& research = Define("GunTech", "Tech", "objects.Yard");
    research.SetItem("researchItem", ">/objects.Gun");
    // The bare type, the path and the absolute path must all lead to the same object.
    for (const char* name : {"Gun", "objects.Gun", "/objects.Gun"})
        EXPECT_EQ(Told(name), "Default /objects.GunTech: RepairYard|/objects.Yard|");
    EXPECT_EQ(Told("Ram"), "Default /objects.GunTech: Tech|/objects.GunTech|researchItem RepairYard|/objects.Yard|")
        << "research for another item must be listed as a requirement";
    EXPECT_EQ(Told("GunTech"), "Default : RepairYard|/objects.Yard|");
    research.SetItem("cur", 1);
    EXPECT_EQ(Told("Gun"), "Researched /objects.GunTech: RepairYard|/objects.Yard|");
    // cur is still 1 here, so cb takes precedence over it: the state goes from Researched to
    // Researchable.
    research.SetItem("cb", 1);
    EXPECT_EQ(Told("Gun"), "Researchable /objects.GunTech: RepairYard|/objects.Yard|");
    EXPECT_TRUE(DependencyUtils::GetDependencies("GunTech").CanBuild);
    EXPECT_EQ(Log.Lines(), "");
    // Only a direct question about an unknown type logs a warning, and the lookup must not create
    // the object.
    EXPECT_EQ(Told("Gone"), "Default :");
    EXPECT_EQ(Log.Lines(), "[WARN] [DependencyUtils] Unable to find context: Gone\n");
    EXPECT_FALSE(Context::Root().Exists("objects.Gone"));
}

TEST_F(DependencyUtilsTest, NamesTheFirstMissingRequirement) {
    Context &research = Define("GunTech", "Tech", "Yard"), &yard = Define("Yard", "RepairYard"),
            &mine = Define("Mine", "Production");
    Define("Gun", "Weapon", "GunTech");
    research.SetItem("researchItem", ">/objects.Gun");
    research.SetItem("name", "<b>Better</b> guns");
    yard.SetItem("name", "Repair yard");
    yard.SetItem("level", 2);
    // The search goes down the chain: Gun needs GunTech, which needs Yard, and Yard is what the
    // player lacks first. Its level follows the name.
    EXPECT_EQ(DependencyUtils::GetFirstMissing("Gun"), "Repair yard 2");
    yard.SetItem("cur", 1);
    // With the yard built, the research is next, and the markup in its name is removed.
    EXPECT_EQ(DependencyUtils::GetFirstMissing("Gun"), "Better guns") << "research that can begin now must be named";
    research.SetItem("cur", 1);
    EXPECT_EQ(DependencyUtils::GetFirstMissing("Gun"), "");
    Define("Dock", "RepairYard").SetItem("name", "Dock");
    Define("Gun", "Weapon", "GunTech,Dock");
    EXPECT_EQ(DependencyUtils::GetFirstMissing("Gun"), "Dock")
        << "a requirement that the research doesn't have must be named, too";

    // The base has Bridge1, which can be upgraded to Bridge2. max1 and max2 tell how many mines
    // each bridge level allows, so with one mine built and 1 and 3 allowed, Bridge2 is what
    // permits another.
    for (const int level : {1, 2}) Define("Bridge" + ToText(level), "Outpost").SetItem("level", level);
    Context::Root().SetItem("objects.Bridge1.upgradesTo", ">/objects.Bridge2");
    Context::Root().SetItem("instances.base.Outpost.type", ">/objects.Bridge1");
    mine.SetItem("max1", 1);
    mine.SetItem("max2", 3);
    mine.SetItem("cur", 1);
    EXPECT_EQ(DependencyUtils::GetBridgeFor(mine), "/objects.Bridge2");
    mine.SetItem("max1", 3);
    EXPECT_EQ(DependencyUtils::GetBridgeFor(mine), "")
        << "a larger bridge must not be named if it allows no more buildings of this type";
    mine.SetItem("max1", 1);
    mine.SetItem("dependsOn", "Unobtainium");
    Define("Unobtainium", "Dependency").SetItem("name", "Unobtainium");
    // [level] is filled in from the bridge that is needed, here Bridge2 with level 2.
    Context::Root().SetItem("s.hud_build_needs_bridge", "bridge level [level]");
    EXPECT_EQ(DependencyUtils::GetNeedOfBuilding(mine), "bridge level 2")
        << "the larger bridge must be named before other requirements";
    mine.SetItem("max", 2);
    EXPECT_EQ(DependencyUtils::GetNeedOfBuilding(mine), "Unobtainium")
        << "the bridge must not be named if there may be another building of this type now";
    // Bridge2 allows one of itself at level 2 and none is built, which would otherwise make it the
    // answer to its own question.
    Context& next = *Context::Root().Get("objects.Bridge2");
    next.SetItem("max2", 1);
    EXPECT_EQ(DependencyUtils::GetBridgeFor(next), "") << "a bridge must not be its own requirement";
}

TEST_F(DependencyUtilsTest, KnowsWhetherABlueprintIsComplete) {
    Define("Hull", "Hull", "HullPlan");
    Define("Skin", "HullSkin", "HullPlan").SetItem("creatorType", ">/objects.HullPlan");
    Context& plan = Define("HullPlan", "Blueprint");
    plan.SetItem("completedItem", ">/objects.Hull");
    plan.SetItem("pieces", 3);
    // Of 3 pieces, 0 held means undiscovered, 2 unfinished, and 3 or more complete; a surplus
    // piece changes nothing.
    for (const auto& [held, state] : {std::pair(0, UndiscoveredBlueprint), {2, UnfinishedBlueprint},
             {3, CompletedBlueprint}, {4, CompletedBlueprint}}) {
        plan.SetItem("instance.curPieces", held);
        EXPECT_EQ(BlueprintHelper::GetNumPieces("HullPlan"), held);
        EXPECT_EQ(DependencyUtils::GetBlueprintState("Hull"), state);
        EXPECT_EQ(DependencyUtils::GetDependencies("Hull").State, state);
    }
    // Hull is the item that the plan completes, and Skin only names the plan as its creatorType.
    // Both get the state of the plan, but for Skin the tag of the requirement stays empty.
    EXPECT_EQ(Told("Hull"), "CompletedBlueprint /objects.HullPlan: Blueprint|/objects.HullPlan|");
    EXPECT_EQ(Told("Skin"), "CompletedBlueprint /objects.HullPlan: |/objects.HullPlan|");
    EXPECT_EQ(DependencyUtils::GetBlueprintState("HullPlan"), Default);
    // Skin counts because of its creatorType. Hull has none, so it doesn't count although HullPlan
    // completes it.
    for (const auto& [name, is] :
        {std::pair("HullPlan", true), {"/objects.Skin", true}, {"Hull", false}, {"", false}, {"Gone", false}})
        EXPECT_EQ(BlueprintHelper::IsBlueprintOrCreatedByBlueprint(std::string_view(name)), is) << name;
}

}  // namespace qd
