#include "Game/Controllers/Base/Events/ScriptTriggerController.h"
#include "Game/Doors/ContextButton.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Widgets/InputLock.h"
#include "Tests/Game/Controllers/BaseTest.h"

namespace qd {
namespace {

TEST(TechDependsTest, NeedsAllItemsOfOneAlternative) {
    static constexpr struct {
        const char *Needs, *Owned;
        bool IsMet;
    } CASES[] = {{"", "", true}, {"|", "", true}, {" & ", "", true}, {"a", "", false}, {"a", "a", true},
        {"a&b", "a", false}, {"a & b", "ab", true}, {"a&b|c", "c", true}, {"a&b|c", "b", false}, {"a|", "a", true},
        {"a|", "", false}, {"a&", "a", true}};

    for (const auto& each : CASES) {
        Context::Init();
        const Ref<Context> objects = Context::Root().Get("objects");
        for (const char owned : std::string(each.Owned)) objects->SetItem(std::string(1, owned) + ".cur", 1);
        EXPECT_EQ(TechDepends(each.Needs).IsCompleted(*objects), each.IsMet) << each.Needs << ", owning " << each.Owned;
    }
}

struct ScriptTriggerTest : BaseTest {
    ScriptTriggerTest() {
        const auto trigger = [](const std::string& key,
                                 const std::vector<std::pair<std::string, ContextValue>>& values) {
            Context::Root().SetItem("scriptTriggers." + key + ".minVersion", 0);
            Context::Root().SetItem("scriptTriggers." + key + ".maxVersion", 9);
            for (const auto& [name, value] : values)
                Context::Root().SetItem("scriptTriggers." + key + "." + name, value);
        };
        trigger("SHIP", {{"triggerOnUIManagerLoad", "Ship Factory New"}, {"techDepends", "LabA"}});
        trigger("MINE",
            {{"triggerOnContextMenuClick", "Upgrade"}, {"contextMenuControllerTypes", "OreMineA,OreMineB"},
                {"breadcrumbContextMenuButton", "Upgrade"}, {"showBreadcrumbOnModule", 1}});
        trigger("ANY", {{"triggerOnContextMenuClick", "Upgrade"}, {"repeatable", 1}, {"visualDepends", "MINE"}});
        Context::Root().SetItem("objects.LabA.cur", 0);
        Define("OreMineA", {{"tag", "Production"}, {"type", "OreMineA"}, {"category", "Mines"}});
        Define("HallA", {{"tag", "Module"}, {"type", "HallA"}, {"category", "Halls"}});
        System = &Make<ScriptTriggerController>("13", "ScriptTriggerSystem", "ScriptTriggerSystem");
        Tell("v,-1,gettut,1");
        TakeOrders();
    }

    ~ScriptTriggerTest() override { InputLock::ClearAllLockData(); }

    void Open(std::string_view key) { Set("13", "triggers." + std::string(key) + ".state", 0); }

    ScriptTriggerController* System;
};

TEST_F(ScriptTriggerTest, LocksTheInterfaceFromTheOrderUntilTheScriptBegins) {
    EXPECT_FALSE(System->Trigger("SHIP")) << "a script must not start before the server has opened it";
    Open("SHIP");
    System->OnUIEvent("Ship Factory New");
    EXPECT_EQ(TakeOrders(), "") << "a script must not start while the player lacks the laboratory that it needs";
    Context::Root().SetItem("objects.LabA.cur", 1);
    EXPECT_EQ(Shown("[instances.base.13.triggers.SHIP.techComplete]"), "1");
    System->OnUIEvent("Ship Factory New");
    EXPECT_EQ(TakeOrders(), "c 13 t,SHIP\n");
    EXPECT_TRUE(InputLock::LockUIInput);
    System->OnUIEvent("Ship Factory New");
    EXPECT_EQ(TakeOrders(), "") << "the script must not be requested again if the dialog is opened again";
    Set("13", "activeId", "SHIP");
    EXPECT_FALSE(InputLock::LockUIInput) << "the interface must be unlocked once the script has begun";
    EXPECT_FALSE(System->Trigger("SHIP")) << "only one script may run at a time";
    Tell("v,13,stc,SHIP");
    Set("13", "activeId", "");
    EXPECT_TRUE(System->IsTriggerCompleted("SHIP"));
}

TEST_F(ScriptTriggerTest, UnlocksTheInterfaceIfNoScriptBegins) {
    Open("ANY");
    EXPECT_TRUE(System->Trigger("ANY"));
    Wait(1);
    EXPECT_TRUE(InputLock::LockUIInput);
    Wait(2);
    EXPECT_FALSE(InputLock::LockUIInput);
    EXPECT_TRUE(System->Trigger("ANY"));
    System->Dispose();
    EXPECT_FALSE(InputLock::LockUIInput);
}

TEST_F(ScriptTriggerTest, StartsFromContextMenusAndMarksTheirButtons) {
    const Ref mine(&Make("34", "OreMineA")), hall(&Make("35", "HallA"));
    Open("MINE");
    Open("ANY");
    EXPECT_FALSE(System->HasCompletedVisualDepends("ANY"));
    EXPECT_EQ(System->GetContextMenuBreadcrumbScriptCode(mine.Get(), "Upgrade"), "MINE");
    EXPECT_EQ(System->GetContextMenuBreadcrumbScriptCode(mine.Get(), "Repair"), "");
    EXPECT_EQ(System->GetContextMenuBreadcrumbScriptCode(hall.Get(), "Upgrade"), "");
    EXPECT_TRUE(System->HasActiveContextMenuBreadcrumb(mine.Get()));
    System->OnContextMenuClick(hall.Get(), ContextButton::Upgrade);
    EXPECT_EQ(TakeOrders(), "c 13 t,ANY\n") << "the first script that fits must start";
    InputLock::ClearAllLockData();
    System->OnContextMenuClick(mine.Get(), ContextButton::Upgrade);
    EXPECT_EQ(TakeOrders(), "c 13 t,MINE\n");
    Tell("v,13,stc,MINE");
    Tell("v,13,stc,ANY");
    EXPECT_TRUE(System->HasCompletedVisualDepends("ANY"));
    EXPECT_TRUE(System->IsTriggerPendingCompletion("ANY"))
        << "the script must wait for its completion again, since it can be repeated";
    System->Cancel("ANY");
    EXPECT_EQ(TakeOrders(), "c 13 c,ANY\n");
}

}  // namespace
}  // namespace qd
