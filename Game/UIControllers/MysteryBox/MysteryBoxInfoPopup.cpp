#include "Game/UIControllers/MysteryBox/MysteryBoxInfoPopup.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/BaseRequests.h"
#include "Game/Doors/RootView.h"
#include "Game/UIControllers/Common/ItemActions.h"
#include "Game/UIControllers/Dialogs/RegisteredDialogs.h"
#include "Lib/Core/Utils/TextFormat.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

DESCRIBE(MysteryBoxInfoLoader)
DESCRIBE(MysteryBoxContentsLine)
DESCRIBE(MysteryBoxInfoPopup)

// ---- The possible contents ----

void MysteryBoxInfoLoader::Init(std::string_view mysteryBoxId) {
    mMysteryBoxId = mysteryBoxId;
    MysteryBoxUtils::OnMysteryBoxInfo.Add<&MysteryBoxInfoLoader::ResponseOnMysteryBoxInfo>(this);
    MysteryBoxUtils::OnMysteryBoxUnknown.Add<&MysteryBoxInfoLoader::ResponseOnUnknownBox>(this);
    m_Waiting->Ask(Call::Make<&MysteryBoxInfoLoader::Request>(this));
}

void MysteryBoxInfoLoader::Request() {
    if (const Ref<BaseController> base = doors::RootView::Base()) base->Requests().RequestMysteryBoxInfo(mMysteryBoxId);
}

void MysteryBoxInfoLoader::ResponseOnMysteryBoxInfo(const MysteryBoxData& data) {
    if (data.Name != mMysteryBoxId) return;
    MysteryBoxUtils::OnMysteryBoxInfo.Remove<&MysteryBoxInfoLoader::ResponseOnMysteryBoxInfo>(this);
    m_Waiting->Finish();
    MysteryBoxUtils::PopulateItemsTable(data, *m_ZelTable, m_OptionalContentsTitle.Get());
}

void MysteryBoxInfoLoader::ResponseOnUnknownBox(std::string_view type) {
    if (type == mMysteryBoxId) m_Waiting->GiveUp();
}

void MysteryBoxContentsLine::OnCreate() {
    const MysteryBoxItemData& item = Data().Object<MysteryBoxTableItem>()->Item;
    PathComponent()->SetPath(item.ContextPath.starts_with('/') ? item.ContextPath : "/" + item.ContextPath);
    const auto amount = [](int number) { return StringUtil::ProcessTextFormat(std::to_string(number), ","); };
    if (item.Max <= 1) m_Count->SetText("");
    else if (item.Min == item.Max) m_Count->SetText(amount(item.Max));
    else m_Count->SetText(amount(item.Min) + " – " + amount(item.Max));
}

void MysteryBoxContentsLine::OnInfoClick() {
    if (const Context* item = Context::Root().Exists(PathComponent()->Path())) ItemActions::ShowInfo(*item);
}

// ---- The dialog ----

void MysteryBoxInfoPopup::InitDialog(MysteryBoxInfoInitData& record) {
    const std::string path = "/objects." + record.BoxType;
    Object().Get<ContextPathComponent>()->SetPath(path);
    const Ref<MysteryBoxController> box = ItemActions::BoxOf(path);
    mController = box.Get();
    m_OpenBoxButton->SetActive(box != nullptr);
    if (box) {
        m_Quantity->SetMost(box->Count());
        box->OnDisposed.Add<&MysteryBoxInfoPopup::Close>(this);
        box->OnBoxCountUpdate.Add<&MysteryBoxInfoPopup::RefreshSelectingMysteryBox>(this);
    }
    m_InfoLoader->Init(record.BoxType);
}

void MysteryBoxInfoPopup::OnOpenMysteryBoxButton() {
    const Ref<MysteryBoxController> box = mController.Hold();
    if (!box || box->IsDisposed()) return;
    ItemActions::OpenBoxes(*box, m_Quantity->Quantity());
    Close();
}

void MysteryBoxInfoPopup::OnOpenAllBoxesButtonPressed() {
    ItemActions::OpenAllBoxes();
    Close();
}

static const RegisteredDialog BOX_INFO_DIALOGS[] = {
    {"MysteryBoxInfo", 45, 0, "UIAssets/MysteryBox/MysteryBoxInfoDialog.template",
        &RegisteredDialogs::Add<MysteryBoxInfoPopup, MysteryBoxInfoInitData>},
};
static const RegisteredDialogs BOX_INFO(BOX_INFO_DIALOGS);

}  // namespace qd
