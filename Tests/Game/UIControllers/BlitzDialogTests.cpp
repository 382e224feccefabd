#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Comms/GameServiceProvider.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Doors/PlayerDialogs.h"
#include "Game/Doors/RootView.h"
#include "Tests/Support/DialogStage.h"

namespace qd {

// The dialog offers to beat the same fleet again for coins. It knows that fleet by its loot. If an event counts
// victories, these count, too, and the dialog must say so.
TEST(BlitzDialog, NamesTheFleetAndTheEventThatCountsVictories) {
    DialogStage stage(1280, 800);
    const Ref<GameServiceProvider> provider = New<GameServiceProvider>();
    const Ref<BaseController> base = New<BaseController>(New<BaseGatewayConnection>(*provider));
    base->OnDataReady();
    doors::RootView::Base.SetObject(base.Get());
    base->Dispatch(Split("t,7,Blitz", ','));
    stage.Fill(R"({"instances.base.8.currencyData": {"pointsName": "Data cores"}})");
    const Ref<Context> blitz = Context::Root().Get("instances.base.7");
    for (const auto& [key, value] : {std::pair("loot.item.0.name", "LOOT_TOLL"),
             {"loot.item.1.name", "LOOT_BLUEPRINTS"}, {"intel.item.0.name", "8"}})
        blitz->SetItem(key, std::string(value));
    blitz->SetItem("loot.count", 2);
    blitz->SetItem("intel.count", 1);
    Context::Root().SetItem("objects.BLU_TAC_REB_HUL_SPD_01.cur", 1);
    base->SetObjectProperty("7", "remaining", 120);
    stage.Open(New<InstantVictoryInitData>("7"));
    const auto texts = [] {
        std::string all;
        for (Label* label : InterfaceRoot::All().front()->Object().GetAllInSubtree<Label>())
            all += label->ProcessedText() + "\n";
        return all;
    };
    for (const char* text : {"Toll crew\n", "Ore\n", "Data cores\nPer victory\n", "Arc beam blueprint\n"})
        EXPECT_NE(texts().find(text), std::string::npos) << text << texts();
    EXPECT_EQ(texts().find("Afterburner"), std::string::npos)
        << "a blueprint that the player has already must not be shown as loot";
    stage.SavePicture("blitz-dialog");
    Context::Root().SetItem("objects.BLU_WEA_REB_HUL_SPE_20_01.cur", 1);
    base->SetObjectProperty("7", "hits", 1);
    doors::RootView::OnBaseChanged.Raise();
    stage.Frames();
    EXPECT_EQ(texts().find("Arc beam"), std::string::npos)
        << "a blueprint that the last victory has completed must not be shown as loot";
    doors::RootView::Base.Clear();
    base->Dispose();
    provider->Dispose();
}

}  // namespace qd
