#include "Game/UIControllers/Outfit/SkinPreviewDialog.h"
#include "Game/Doors/RootView.h"
#include "Game/UIControllers/Dialogs/RegisteredDialogs.h"
#include "Game/Utils/GameContextUtils.h"
#include "Game/Utils/Needs/RecipeCheck.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

DESCRIBE(SkinPreviewDialog)

static constexpr std::string_view MARKS = "dialog.skins.versions.";

static void Write(std::string_view key, int value) {
    Context::Root().SetItem("dialog.skins." + std::string(key), value);
}

void SkinPreviewDialog::InitDialog(SkinPreviewInitData& record) {
    const Context* skin = Context::Root().Exists(record.SkinPath);
    std::vector<Choice> choices;
    if (skin)
        for (std::vector<std::string>& hulls : SkinRules::HullsOf(*skin))
            choices.push_back({"/objects." + hulls.front(), skin->GetValueOrElse("type", ""), std::move(hulls)});
    Write("isWorn", 0);
    ShowChoices(std::move(choices), 0);
}

void SkinPreviewDialog::InitDialog(SkinPickerInitData& record) {
    const Context* wearer = Context::Root().Exists(record.ItemPath);
    Write("isWorn", 1);
    mOnWear = record.OnWear;
    mFitted = record.FittedSkin;
    mSpare = record.Spare;
    mHull = wearer ? wearer->GetValueOrElse("type", "") : "";
    std::vector<Choice> choices;
    size_t first = 0;
    if (wearer)
        for (SkinRules::FittingSkin& fitting : SkinRules::SkinsFor(*wearer)) {
            if (fitting.Skin == mFitted) first = choices.size();
            choices.push_back({"/objects." + fitting.Skin, fitting.Skin, std::move(fitting.Wearers)});
        }
    ShowChoices(std::move(choices), first);
}

void SkinPreviewDialog::ShowChoices(std::vector<Choice> choices, size_t first) {
    mChoices = std::move(choices);
    m_Rows->OnItemSelected.Add<&SkinPreviewDialog::ResponseOnRow>(this);
    m_VersionTabs->OnTabSelectedEvent.Add<&SkinPreviewDialog::ResponseOnVersions>(this);
    doors::RootView::OnBaseChanged.Add<&SkinPreviewDialog::ShowOrder>(this);
    for (const Choice& choice : mChoices) m_Rows->AddItem(choice.Path);
    m_Rows->OnDataUpdated();
    for (const char* key : {"canWear", "looks", "isBuilding"}) Write(key, 0);
    if (mChoices.empty()) return;
    m_Rows->Choose(mChoices[first].Path);  // also scrolls to the row
}

// Updates the button for the selected skin. Also called when the base has changed, since the player may have got the
// skin.
void SkinPreviewDialog::ShowOrder() {
    const Context* skin = mChosen < mChoices.size() ? DefinitionOf(mChoices[mChosen].Skin) : nullptr;
    if (!skin) return;
    const std::string& type = mChoices[mChosen].Skin;
    const bool isFitted = type == mFitted, isOwned = CanEquip(*skin) || std::ranges::find(mSpare, type) != mSpare.end();
    Write("canWear", !isFitted && isOwned ? 1 : 0);
    const char* order = isOwned ? "[/s.skin_preview_wear]" : "[/s.skin_preview_missing]";
    Context::Root().SetItem("dialog.skins.wear", Context::Root().Process(isFitted ? "[/s.outfit_fitted]" : order));
}

void SkinPreviewDialog::ResponseOnRow(const Value& item, std::string_view /*path*/) {
    const auto choice = std::ranges::find(
        mChoices, item.Text(), [](const Choice& one) { return std::string_view(one.Path); });
    const Context* skin = choice == mChoices.end() ? nullptr : DefinitionOf(choice->Skin);
    if (!skin) return;
    mChosen = static_cast<size_t>(choice - mChoices.begin());
    m_Skin->SetPath("/objects." + choice->Skin);
    ShowOrder();
    mVersions = SkinRules::VersionGroupsOf(*skin, choice->Wearers);
    Write("isBuilding", mVersions.empty() ? 1 : 0);
    Write("looks", static_cast<int>(mVersions.size()));
    std::vector<std::string> tabs;
    for (size_t i = 0; i < mVersions.size(); ++i) {
        const std::string place = std::string(MARKS) + ToText(i);
        Context::Root().SetItem(place + ".name", mVersions[i].Name());
        tabs.push_back("/" + place);
        if (std::ranges::find(mVersions[i].Hulls, mHull) != mVersions[i].Hulls.end())
            m_VersionTabs->SetStartTab(ToText(i));
    }
    if (mVersions.empty()) {
        m_Preview->Unload();
        const std::string look = "objects." + choice->Wearers.front() + ".skins." + choice->Skin;
        m_SkinOfWearer->SetPath("/" + look);
        if (const Context* found = Context::Root().Exists(look)) m_Building->SetName(SkinRules::PictureOf(*found));
    } else
        m_VersionTabs->ReloadTabs(tabs);  // selects the tab with the version of the player's own ship, or the first tab
}

const SkinRules::VersionGroup* SkinPreviewDialog::ShownVersions() const {
    const Tab* tab = m_VersionTabs->GetSelectedTab();
    return tab && static_cast<size_t>(tab->Index()) < mVersions.size() ? &mVersions[static_cast<size_t>(tab->Index())]
                                                                       : nullptr;
}

void SkinPreviewDialog::ResponseOnVersions() {
    const SkinRules::VersionGroup* versions = ShownVersions();
    if (!versions) return;
    m_SkinOfWearer->SetPath("/objects." + versions->Hulls.front() + ".skins." + mChoices[mChosen].Skin);
    m_Preview->Load(versions->Template, versions->Skin);
}

void SkinPreviewDialog::EquipSkin() {
    const std::string skin = mChosen < mChoices.size() ? mChoices[mChosen].Skin : "";
    const Ref<CallWith<std::string_view>> onWear = std::exchange(mOnWear, nullptr);
    Close();
    if (onWear && !skin.empty()) onWear->Process(skin);
}

static const RegisteredDialog SKIN_DIALOGS[] = {
    {"SkinPreview", 45, 0, "UIAssets/UI/Popups/SkinPopup.template",
        &RegisteredDialogs::Add<SkinPreviewDialog, SkinPreviewInitData>},
    {"SkinPreviewSF", 50, 0, "UIAssets/UI/Popups/SkinPopup.template",
        &RegisteredDialogs::Add<SkinPreviewDialog, SkinPickerInitData>},
};
static const RegisteredDialogs SKINS(SKIN_DIALOGS);

}  // namespace qd
