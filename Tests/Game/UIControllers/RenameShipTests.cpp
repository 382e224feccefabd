// The code of the page `Docs/WriteADialog.md`, with the template that is shown there.
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Comms/GameServiceProvider.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/PendingOrder.h"
#include "Game/Doors/RootView.h"
#include "Lib/Engine/Components/Binding/ContextComponent.h"
#include "Lib/Engine/UIManagement/DialogRegistration.h"
#include "Platform/Base/Files.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Widgets/InputField.h"
#include "Tests/Support/DialogStage.h"

namespace qd {

struct RenameShipInitData : DialogInitProperties {
    explicit RenameShipInitData(std::string_view shipPath) : ShipPath(shipPath) {}
    const std::string ShipPath;  // such as "/instances.base.12"
};

class RenameShipDialog : public DialogController {
    DESCRIBED(RenameShipDialog, DialogController)
public:
    // REQUIRED: the build reports an error if the template doesn't set it
    REQUIRED_FIELD(WeakRef<InputField>, m_NameField);
    METHOD(OnSaveClick);  // the template's button calls it
    DESCRIBED_END
    void InitDialog(RenameShipInitData& record);  // called before the dialog is visible
    void OnSaveClick();
private:
    void OnRemoved(ObjectController& object);
    std::string mShipId;
};

DESCRIBE(RenameShipDialog)

void RenameShipDialog::InitDialog(RenameShipInitData& record) {
    Object().Get<ContextPathComponent>()->SetPath(record.ShipPath);  // everything in the dialog now shows this ship
    mShipId = record.ShipPath.substr(record.ShipPath.rfind('.') + 1);
    const Ref<BaseController> base = doors::RootView::Base();  // null between two sessions
    if (base) base->OnObjectRemoved.Add<&RenameShipDialog::OnRemoved>(this);
}

// Only one order is sent at a time. When the server has obeyed, the ship's name changes in the data tree. If it refuses
// or doesn't answer, a popup says so.
void RenameShipDialog::OnSaveClick() {
    PendingOrder::Send(
        "[" + Object().Get<ContextPathComponent>()->Path() + ".name]",
        [&] { doors::RootView::BaseComms()->Property(mShipId, "name", m_NameField->GetValue()); },
        Call::Make<&RenameShipDialog::Close>(this));
}

void RenameShipDialog::OnRemoved(ObjectController& object) {
    if (object.Id() == mShipId) Close();
}

TEST(RenameShipDialog, SendsTheNameOnceAndCanBeClosed) {
    constexpr std::string_view BEGINNING = "```json\n";
    std::string page;
    ASSERT_TRUE(ReadFile("Docs/WriteADialog.md", page));
    const size_t begin = page.find(BEGINNING) + BEGINNING.size();

    DialogStage stage(1280, 800);
    const auto provider = New<GameServiceProvider>();
    const auto comms = New<BaseGatewayConnection>(*provider);
    doors::RootView::BaseComms.SetObject(comms.Get());
    stage.Fill(R"({"instances.base.12": {"name": "Vanguard", "type": ">!/objects.HullA"}})");
    SceneObject& shown = stage.Stage.Load(page.substr(begin, page.find("```", begin) - begin));
    auto& dialog = *shown.Get<RenameShipDialog>();
    dialog.InitDialog(*New<RenameShipInitData>("/instances.base.12"));
    stage.Frames();
    EXPECT_TRUE(InterfaceStage::FindText("Change name"));
    dialog.m_NameField->SetValue("Old lamp");
    for (int i = 0; i < 2; ++i) stage.Press("Save");
    const std::string lines = stage.Log.Lines(), order = "c 12 v,name,Old_lamp";
    EXPECT_NE(lines.find(order), lines.npos) << lines;
    EXPECT_EQ(lines.find(order), lines.rfind(order)) << "the name must be sent only once";
    stage.Press("Cancel");
    EXPECT_TRUE(dialog.IsDisposed());
    doors::RootView::BaseComms.Clear();
    provider->Dispose();
}

}  // namespace qd
