#include "Game/Doors/Popups.h"
#include "Game/UIControllers/Common/Toasts/RewardToast.h"
#include "Lib/Engine/Script/ScriptIds.h"
#include "Tests/Support/DialogStage.h"
#include <random>

namespace qd {
namespace {

struct ToastTest : testing::Test, DialogStage {
    ToastTest() : DialogStage(1280, 800) {
        UIManager::Inst().QueueSimpleToast(
            {.Tag = "LEVEL UP", .ToastAnimation = "UIAssets/Toasts/ToastAnimations/LevelUpToast", .DisplayTime = 3});
        Wait(1.2);  // the manager waits for a second between two notices
    }

    void Wait(double seconds) {
        for (; seconds > 0; seconds -= 0.05) {
            Stage.Time.Advance(0.05);
            TimeManager::Update();
            Scheduler::Inst().Update();
            DataManager::Inst().Update();
            Workers::Finish();
            Stage.Frame(0);
        }
    }

    bool IsSeen() {
        const auto* toast = Stage.Root->GetInSubtree<ToastDialog>();
        return toast && !toast->Object().IsBeingDestroyed() && toast->Object().Get<Widget>()->Alpha() > 0.9f;
    }
};

TEST_F(ToastTest, IsVisibleForAFewSeconds) {
    EXPECT_FALSE(IsSeen());
    Wait(0.6);
    EXPECT_TRUE(IsSeen());
    EXPECT_GT(Stage.Root->GetInSubtree<ToastDialog>()->Object().LocalPosition().y, 0)
        << "the message must appear in the upper half";
    Wait(2.5);
    EXPECT_TRUE(IsSeen());
    Wait(1.2);
    EXPECT_FALSE(Stage.Root->GetInSubtree<ToastDialog>());
    EXPECT_FALSE(UIManager::Inst().CurrentToast());
}

TEST_F(ToastTest, WaitsIfADialogOpensBeforeItIsVisible) {
    ASSERT_TRUE(UIManager::Inst().CurrentToast());
    doors::Popups::Add({.Tag = "q", .Title = "?", .Buttons = {popups::OK}});
    Wait(0.3);
    EXPECT_FALSE(UIManager::Inst().CurrentToast());
    UIManager::Inst().CloseAll(UIManager::IncludingHUD::NO);
    Wait(2);
    EXPECT_TRUE(IsSeen());
}

TEST_F(ToastTest, ATapEndsItOnlyAfterAMoment) {
    const auto tap = [&] { Stage.Tap(Vector2(Stage.Root->GetInSubtree<ToastDialog>()->Object().Position())); };
    Wait(0.6);
    tap();
    Wait(0.1);
    EXPECT_TRUE(IsSeen()) << "a tap must not close a message that has just appeared";
    Wait(0.5);
    tap();
    Wait(0.8);
    EXPECT_FALSE(Stage.Root->GetInSubtree<ToastDialog>());
}

// A reward that comes while a dialog is open is shown when the dialog closes, unless that takes too long.
TEST_F(ToastTest, AnOldRewardIsNotShown) {
    Wait(5);
    for (const double reads : {2, 8}) {
        doors::Popups::Add({.Tag = "q", .Title = "?", .Buttons = {popups::OK}});
        Wait(0.3);
        ShowRewards("Cruisers", {{"Ore", 400}}, "burr", 5);
        Wait(reads);
        UIManager::Inst().CloseAll(UIManager::IncludingHUD::NO);
        Wait(2);
        EXPECT_EQ(IsSeen(), reads < 5) << reads << " seconds later";
        Wait(10);
    }
}

// At most three rewards are visible at once. Each must be shown exactly once, and equal ones must be added up.
TEST(RewardToast, ShowsEachRewardOnce) {
    for (unsigned seed = 1; seed <= 12; ++seed) {
        DialogStage stage(1280, 800, DialogStage::Texts::NONE);
        SceneObject& object = stage.Show("UIAssets/Toasts/RewardToast");
        const WeakRef<SceneObject> shown(&object);
        auto* toast = object.Get<RewardToastController>();
        toast->SetToastTime(4);
        toast->PlayToast({});
        std::mt19937 random(seed);
        std::map<std::string, int64_t> added, seen;
        std::map<const ToastReward*, std::pair<std::string, int64_t>> last;
        // keeps all rewards in memory, so that no new one gets the address of an old one
        std::vector<Ref<ToastReward>> kept;
        size_t left = seed % 9, most = 0;
        for (int step = 0; step < 400 && (left > 0 || step < 200); ++step) {
            if (left > 0 && random() % 12 == 0 && !object.IsBeingDestroyed()) {
                const std::string name = "Thing" + std::to_string(random() % 6);
                toast->AddGenericReward(name, 10, "");
                added[name] += 10;
                --left;
            }
            stage.Stage.Time.Advance(0.05);
            TimeManager::Update();
            stage.Stage.Frame(0);
            if (!shown || object.IsBeingDestroyed()) break;
            size_t visible = 0;
            for (ToastReward* row : object.GetAllInSubtree<ToastReward>()) {
                if (!last.contains(row)) kept.emplace_back(row);
                last[row] = {row->LootName(), row->LootCount()};
                visible += !row->Object().Get<AlphaTween>()->IsEnabled();  // the row isn't fading out
            }
            most = std::max(most, visible);
        }
        for (const auto& [row, reward] : last) seen[reward.first] += reward.second;
        EXPECT_EQ(seen, added) << seed;
        EXPECT_LE(most, RewardToastController::MAX_VISIBLE_REWARDS) << seed;
    }
}

// Items must fly to the inventory's button, and pieces of blueprints to the button for blueprints. Points stay where
// they are.
TEST(RewardToast, FliesToTheButtonThatOpensIt) {
    DialogStage stage(1280, 800, DialogStage::Texts::NONE);
    for (const auto& [name, x] : {std::pair("hud.Inventory", -500.0f), std::pair("hud.Blueprints", 500.0f)}) {
        SceneObject& place = *New<SceneObject>(name, stage.Stage.Root.Get());
        place.SetLocalPosition({x, 0, 0});
        ScriptIDRegistry::Inst().AddToRegistry(name, place);
    }
    for (const auto& [type, tag] : {std::pair("BLU_BAY", "Blueprint"), std::pair("BOX", "Consumable")}) {
        Context::Root().SetItem("objects." + std::string(type) + ".name", type);
        Context::Root().SetItem("objects." + std::string(type) + ".tag", tag);
    }
    SceneObject& object = stage.Show("UIAssets/Toasts/RewardToast");
    auto* toast = object.Get<RewardToastController>();
    const auto wait = [&](int frames) {
        for (; frames > 0; --frames) {
            stage.Stage.Time.Advance(0.05);
            TimeManager::Update();
            stage.Stage.Frame(0);
        }
    };
    toast->SetToastTime(9);
    toast->PlayToast({});
    toast->AddGenericTypeReward("BLU_BAY", 2);
    toast->AddGenericTypeReward("BOX", 1);
    toast->AddGenericReward("Hunt points", 250, "");
    wait(60);
    std::map<std::string, float> before, after;
    for (ToastReward* row : object.GetAllInSubtree<ToastReward>()) before[row->LootName()] = row->Object().Position().x;
    ASSERT_EQ(before.size(), 3u);
    toast->Close();
    wait(6);
    for (ToastReward* row : object.GetAllInSubtree<ToastReward>()) after[row->LootName()] = row->Object().Position().x;
    EXPECT_GT(after["BLU_BAY"], before["BLU_BAY"] + 50);
    EXPECT_LT(after["BOX"], before["BOX"] - 50);
    EXPECT_NEAR(after["Hunt points"], before["Hunt points"], 1);
}

}  // namespace
}  // namespace qd
