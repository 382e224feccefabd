// Tests how a building is fitted out: from the player's finger to the server, and back to the screen.
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Modules/EditModuleController.h"
#include "Game/Controllers/Base/Modules/ModuleController.h"
#include "Game/Controllers/Combat/CombatController.h"
#include "Game/Controllers/Combat/Modules/CombatModuleController.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/ItemDialogs.h"
#include "Game/Doors/RootView.h"
#include "Game/Entity/Combat/CombatModule.h"
#include "Game/Entity/ModuleComponent.h"
#include "Game/UIControllers/Outfit/ManageModuleV2Controller.h"
#include "Game/Views/Battle/CombatView.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Graphics/Camera.h"
#include "Platform/Input/Input.h"
#include "Platform/Widgets/InterfaceRoot.h"
#include "Tests/EndToEnd/GameRun.h"
#include "Tests/EndToEnd/PlayedSteps.h"
#include "Tests/LocalServer/Veteran.h"
#include "Tests/Support/InterfaceStage.h"
#include <gtest/gtest.h>

namespace qd {
namespace {

struct OutfitTest : testing::Test {
    void SetUp() override {
        ASSERT_EQ(Game.Run(), "live") << Game.Log.Lines();
        // the loading screen would receive the taps
        ASSERT_TRUE(Game.RunUntil([] { return !doors::Hud::IsLoadingScreenActive(); }));
    }

    static ManageModuleV2Controller* Dialog() {
        return InterfaceRoot::All().front()->Object().GetInSubtree<ManageModuleV2Controller>();
    }

    static bool CanBuild() {
        return InterfaceStage::Find("Buy/First")
            && InterfaceStage::Find("Buy/First")->Get<MultiStateButton>()->ButtonEnabled();
    }

    void Open(std::string_view moduleId) {
        doors::RootView::Base()->FindObj<ModuleController>(moduleId)->EditModule();
        ASSERT_TRUE(Game.RunUntil([] {
            return Dialog() && Dialog()->Design() && !Dialog()->m_Area->m_Slots->Slots().empty();
        })) << Game.Log.Lines();
        Game.RunFrames(3);
    }

    GameRun Game{[](server::ServerOptions&, server::World& world) { GiveSecondBridge(world.Starter()); }};
};

}  // namespace

TEST_F(OutfitTest, BuildingCanBeFittedOut) {
    Open(Id::BRIDGE);
    Game.Picture("manage-module");
    OutfitArea& area = *Dialog()->m_Area;
    const auto inSlot = [&](std::string_view id) {
        const auto& slots = area.m_Slots->Slots();
        const auto slot = std::ranges::find(slots, id, &FittedSlot::Id);
        return slot == slots.end() ? "no slot" : slot->Item;
    };
    EXPECT_FALSE(CanBuild()) << "an unchanged design must not be offered";
    area.Equip("ARM_REB_MOD_MET_01");
    ASSERT_TRUE(Game.RunUntil([&] { return inSlot("AM_01") == "ARM_REB_MOD_MET_01" && CanBuild(); }))
        << Game.Log.Lines();
    Game.Picture("manage-module-2");
    Dialog()->Object().GetInSubtree<DoubleiController>()->ShowDetails("ARM_REB_MOD_MET_03");
    Game.Picture("part-details");
    UIManager::Inst().CloseDialogWithInitData<ItemPopupInitData>();
    Game.RunFrames(2);
    Dialog()->m_Order->OnBeginClick();
    EXPECT_TRUE(Game.RunUntil([] {
        return !Dialog()
            && doors::RootView::Base()->FindObj<ModuleController>(Id::BRIDGE)->GetCurrentStateTag() == "concomp";
    })) << Game.Log.Lines();

    PlayedSteps player(Game);
    player.Play("finish; wait 1");
    Open(Id::BRIDGE);
    Dialog()->m_Area->Remove("AM_01");
    ASSERT_TRUE(Game.RunUntil(CanBuild)) << Game.Log.Lines();
    player.Play(
        "tap Buy/First; reads You'll lose; wait 1; key 13; still You'll lose;"
        "tap Refit it anyway; lacks You'll lose");
    EXPECT_TRUE(Game.RunUntil([] { return !Dialog(); })) << Game.Look();
}

// Fits a gun with a finger, by dragging it from the list to its slot. Then chooses another paint, which the building
// must show in the base.
TEST_F(OutfitTest, TurretCanBeArmedAndPainted) {
    const Ref<BaseController> base = doors::RootView::Base();
    Game.Server->Change([](server::ServerOptions&, server::World& world) {
        for (const auto& player : world.Players())
            for (server::BaseObject& object : player->Base.Objects)
                for (auto& [key, value] : object.Values)
                    if (key == "cur" && object.Id < 10) value = 20000;
    });
    Game.Server->ForPlayers([](server::GatewaySession& session) {
        session.SendLines("i,4,cur,20000\ni,5,cur,20000\ni,6,cur,20000\ni,9,cur,20000\n");
    });
    doors::RootView::BaseComms()->Build("MOD_REB_DEF_01", true);
    const auto turret = [&] {
        return base->FindObj<ModuleController>([](const ModuleController& module) {
            return !module.IsEditPreview() && module.Node().GetValueOrElse("type.type", "") == "MOD_REB_DEF_01";
        });
    };
    ASSERT_TRUE(Game.RunUntil([&] {
        return turret() && !turret()->IsPlacement() && turret()->GetCurrentStateTag() == "idle";
    })) << Game.Log.Lines();
    Open(turret()->Id().c_str());
    OutfitArea& area = *Dialog()->m_Area;
    const auto inSlot = [](std::string_view id) -> std::string {  // empty while the slots are created anew
        const auto* slot = Dialog() ? Dialog()->m_Area->m_Slots->FindSlot(id) : nullptr;
        return slot ? slot->Slot().Item : "";
    };
    const auto gun = [&] { return area.Object().GetInSubtree<DoubleiController>()->m_Items->GetVisualWithId(1); };
    ASSERT_TRUE(Game.RunUntil([&] { return gun() != nullptr; })) << Game.Log.Lines();
    Game.Wait(0.6);  // until the columns have stopped moving
    Game.RunFrames(40);
    Game.Picture("turret-1");
    const Vector2 row = GameRun::PixelOf(gun()->Object()),
                  slot = GameRun::PixelOf(area.m_Slots->FindSlot("DC_01")->Object());
    Input::Shared().PressFinger(1, row);
    for (float way = 0; way <= 1; way += 0.1f) {
        Game.RunFrames(2);
        Input::Shared().MoveFinger(1, glm::mix(row, slot, way));
    }
    Game.RunFrames(2);
    Game.Picture("turret-2");
    Input::Shared().ReleaseFinger(1, slot);
    ASSERT_TRUE(Game.RunUntil([&] { return inSlot("DC_01") != ""; })) << Game.Log.Lines();

    Game.TapPart("Skins");
    Game.Wait(0.6);
    Game.Picture("turret-3");
    Game.TapPart("Wear");
    ASSERT_TRUE(Game.RunUntil([&] { return inSlot("MS_01") == "SKN_REB_MOD_RED_01"; })) << Game.Log.Lines();
    Game.RunFrames(30);
    Game.Picture("turret-4");
    ASSERT_TRUE(Game.RunUntil([] { return CanBuild(); }));
    Game.TapPart("Buy/First");
    ASSERT_TRUE(Game.RunUntil([&] { return !Dialog() && turret()->GetCurrentStateTag() == "concomp"; }))
        << Game.Log.Lines();
    doors::RootView::BaseComms()->AccelProcess(turret()->Id(), "concomp");
    EXPECT_TRUE(Game.RunUntil([&] { return turret()->Node().GetValueOrElse("skin", "") == "SKN_REB_MOD_RED_01"; }))
        << Game.Log.Lines();
    Game.RunFrames(60);
    Game.Picture("turret-5");
    PlayedSteps(Game).Play("siege; battle");
    EXPECT_TRUE(std::ranges::any_of(doors::RootView::Combat()->Modules(), [](const auto& module) {
        return module->Node().GetValueOrElse("skin", "") == "SKN_REB_MOD_RED_01";
    })) << "the skin must be shown in battles, too";
    Game.RunFrames(60);  // until the gun is ready to fire
    int guns = 0;
    for (const auto& module : doors::RootView::Combat()->Modules()) {
        const auto* shown = dynamic_cast<const CombatModule*>(CombatView::Current()->GetEntityFromController(*module));
        if (!shown) continue;
        for (const Ref<Entity>& part : shown->Children()) {
            const auto* head = dynamic_cast<const ModuleComponent*>(part.Get());
            if (!head || !head->PictureArea()) continue;
            ++guns;
            EXPECT_TRUE(head->PictureArea()->Contains(Vector2(shown->GetWeaponSlotPosition("DC_01"))))
                << "shots must start inside the picture of the gun";
        }
    }
    EXPECT_EQ(guns, 1);
}

TEST_F(OutfitTest, ChangeIsShownAtOnceAndUndoneIfRefused) {
    Open(Id::BRIDGE);
    OutfitArea& area = *Dialog()->m_Area;
    const auto armour = [&] { return area.m_Slots->FindSlot("AM_01")->Slot().Item; };
    area.Equip("ARM_REB_MOD_MET_01");
    EXPECT_EQ(armour(), "ARM_REB_MOD_MET_01");
    ASSERT_TRUE(Game.RunUntil([] { return CanBuild(); })) << Game.Log.Lines();
    area.Equip("ARM_REB_MOD_MET_03");
    EXPECT_EQ(armour(), "ARM_REB_MOD_MET_01") << "a part that isn't researched must not be fitted";
    // makes the client believe that the part was researched
    Context::Root().SetItem("objects.ARM_REB_MOD_MET_03.cb", 1);
    area.m_Slots->SelectSlot("AM_01");
    area.Equip("ARM_REB_MOD_MET_03");
    EXPECT_EQ(armour(), "ARM_REB_MOD_MET_03");
    EXPECT_TRUE(Game.RunUntil([&] { return armour() == "ARM_REB_MOD_MET_01"; })) << armour() << Game.Log.Lines();
}

// Fits, removes and swaps parts at random; the server refuses some of them. Sometimes the design is opened anew. At the
// end, the player must see what the server has, and each design must have ended once.
TEST_F(OutfitTest, SlotsMatchTheServerAfterRandomChanges) {
    Game.Server->Change([](server::ServerOptions&, server::World& world) {
        for (const auto& player : world.Players())
            for (server::BaseObject& object : player->Base.Objects)
                if (object.Id == Start::BRIDGE) object.Type = "MOD_REB_POP_03";
    });
    Open(Id::BRIDGE);
    const char* const parts[] = {"ARM_REB_MOD_MET_01", "ARM_REB_MOD_MET_02", "TAC_REB_MOD_SPD_01",
        "SHI_REB_MOD_SPE_01_01", "SHI_REB_MOD_SPE_01_02", "WEA_REB_MOD_GRP_01_01"};
    const auto onServer = [&] {  // the server's parts, such as "AM_01:ARM… "
        std::string text;
        Game.Server->Change([&](server::ServerOptions&, server::World& world) {
            for (const auto& player : world.Players())
                for (const server::BaseObject& object : player->Base.Objects) {
                    if (object.Type != "EditModuleEquipment") continue;
                    for (size_t i = 0; i < object.Fitted.size(); ++i)
                        if (const server::BaseObject* part = player->Base.Find(object.Fitted[i]);
                            part && !part->Type.starts_with("Empty"))
                            text += object.Slots[i] + ":" + part->Type + " ";
                }
        });
        return text;
    };
    const auto onScreen = [&] {
        std::string text;
        for (const FittedSlot& slot : Dialog()->m_Area->m_Slots->Slots())
            if (!slot.Item.empty()) text += slot.Id + ":" + slot.Item + " ";
        return text;
    };
    uint32_t state = 7;
    size_t most = 0;
    const auto random = [&](size_t count) {
        return static_cast<size_t>(state = state * 1664525 + 1013904223) / 65536 % count;
    };
    // Closes what covers the dialog: messages about refusals, and details of a part that isn't researched.
    const auto readRefusals = [&] {
        UIManager::Inst().CloseDialogWithInitData<ItemPopupInitData>();
        for (int i = 0; i < 20 && !Dialog(); ++i) Game.Press("ok"), Game.RunFrames(5);
    };
    for (int step = 0; step < 40; ++step) {
        readRefusals();
        ASSERT_TRUE(Dialog()) << step << " is covered by " << Game.Look() << ": " << GameRun::Texts();
        OutfitArea& area = *Dialog()->m_Area;
        const auto& slots = area.m_Slots->Slots();
        const std::string slot = slots[random(slots.size())].Id;
        switch (random(5)) {
            case 0: area.Remove(slot); break;
            // The server often refuses this.
            case 1:
                doors::RootView::BaseComms()->Equip(Dialog()->Design()->Id(), slot, parts[random(std::size(parts))]);
                break;
            // opens a new design
            case 2:
                if (random(3) == 0) doors::RootView::Base()->FindObj<ModuleController>(Id::BRIDGE)->EditModule();
                break;
            default: area.Equip(parts[random(std::size(parts))]);
        }
        Game.RunFrames(static_cast<int>(random(4)));
        most = std::max(most, onServer().size());
        if (step % 8 != 7) continue;
        Game.Wait(0.5);
        readRefusals();
        EXPECT_TRUE(Game.RunUntil([&] { return Dialog() && Dialog()->Design() && onScreen() == onServer(); }))
            << step << ": " << onScreen() << "| " << onServer();
    }
    EXPECT_GT(most, 30u) << "some parts must have been fitted";
    readRefusals();
    Dialog()->Close();
    EXPECT_TRUE(Game.RunUntil([&] {
        return onServer().empty() && !doors::RootView::Base()->FindFirstObj<EditModuleController>();
    })) << onServer();
    EXPECT_EQ(doors::RootView::Base()->FindObj<ModuleController>(Id::BRIDGE)->CreateEquipmentTally().size(), 0u)
        << "the building must have no parts, since nothing was ordered";
}

TEST(ShipFactory, ShowsPartsAndPriceOnlyOnceTheShipIsKnown) {
    GameRun game;
    PlayedSteps player(game);
    player.Play("bridge 4; close; latency 3; tap Fleets; wait 1; tap Refit; wait 0.5");
    ASSERT_TRUE(InterfaceStage::FindText("Refit ship")) << GameRun::Texts();
    EXPECT_FALSE(InterfaceStage::FindText("Nothing fits here"));
    player.Play("reads Slug gun; close; tap Ships; wait 0.5");
    EXPECT_FALSE(InterfaceStage::Find("Buy/Cost")) << "no price may be shown before the ship's parts are known";
    player.Play("wait 4");
    EXPECT_TRUE(InterfaceStage::Find("Buy/Cost")) << GameRun::Texts();
}

TEST(ShipFactory, ShowsHowAShieldRecharges) {
    GameRun game;
    PlayedSteps player(game);
    player.Play("armada; reload; tap Fleets; wait 1; tap Refit; wait 2; tap Shield; reads 5.0 s; lacks +50%");
}

}  // namespace qd
