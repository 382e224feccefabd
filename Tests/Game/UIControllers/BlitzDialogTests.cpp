#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Comms/GameServiceProvider.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Doors/PlayerDialogs.h"
#include "Game/Doors/RootView.h"
#include "Tests/Support/DialogStage.h"

namespace qd {

// Who was beaten is known by their loot; events that count victories give their points for these, too.
TEST(BlitzDialog, SaysWhomItIsAboutAndWhatElseCounts) {
    DialogStage stage(1280, 800);
    const Ref<GameServiceProvider> provider = New<GameServiceProvider>();
    const Ref<BaseController> base = New<BaseController>(New<BaseGatewayConnection>(*provider));
    base->OnDataReady();
    doors::RootView::Base.SetObject(base.Get());
    base->Dispatch(Split("t,7,Blitz", ','));
    stage.Fill(R"({"instances.base.8.currencyData": {"pointsName": "Data cores"}})");
    const Ref<Context> blitz = Context::Root().Get("instances.base.7");
    for (const auto& [key, value] : {std::pair("loot.item.0.name", "LOOT_TOLL"), {"intel.item.0.name", "8"}})
        blitz->SetItem(key, std::string(value));
    for (const char* count : {"loot.count", "intel.count"}) blitz->SetItem(count, 1);
    base->SetObjectProperty("7", "remaining", 120);
    stage.Open(New<BlitzInitData>("7"));
    std::string texts;
    for (Label* label : InterfaceRoot::All().front()->Object().GetAllBelow<Label>())
        texts += label->ProcessedText() + "\n";
    for (const char* text : {"Toll crew\n", "Ore\n", "Data cores\nEach victory\n"})
        EXPECT_NE(texts.find(text), std::string::npos) << text << texts;
    stage.SavePicture("blitz-dialog");
    doors::RootView::Base.Clear();
    base->Dispose();
    provider->Dispose();
}

}  // namespace qd
