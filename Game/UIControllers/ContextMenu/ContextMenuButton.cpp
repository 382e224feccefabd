#include "Game/UIControllers/ContextMenu/ContextMenuButton.h"
#include "Game/Controllers/ObjectController.h"
#include "Game/UIControllers/ContextMenu/ContextMenuController.h"
#include "Lib/Engine/GameData/DisabledReasons.h"
#include "Lib/Engine/Script/ScriptIds.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

DESCRIBE_RECORD(ContextMenuButton::Look)
DESCRIBE(ContextMenuButton)

void ContextMenuButton::OnCreated() {
    BindDispatchComponent->OnBindUpdate.Add<&ContextMenuButton::HandleOnBindUpdate>(this);
    mButton->OnClicked.Add<&ContextMenuButton::OnClick>(this);
}

void ContextMenuButton::Init(ContextMenuController& menu) { mController = &menu; }

void ContextMenuButton::OnClick() {
    if (mController) mController->TriggerContextMenuButton(*this);
}

std::string_view ContextMenuButton::GetSoundBankName(ContextButton type) {
    using enum ContextButton;
    switch (type) {
        case Research:
        case Research_Ship:
        case Research_Tech:
        case Research_Weapon:
        case Research_Base_Officer:
        case Manage_Fleet_Commander: return "uibuttonresearch";
        case Construct: return "uibuttonbuild";
        case Build: return "uibuttonshipyard";
        case Manage: return "uibuttonmodule";
        case Manage_Fleet:
        case Manage_Docked_Fleet: return "uibuttonbasefleet";
        case Join:
        case View: return "uibattlejoin";
        case Upgrade: return "uibuttonupgrade";
        case Craft: return "uibuttoncraft";
        default: return "uiselect";
    }
}

// Whether the menu stays open after this action. It may then show another button in the same place, so only the first
// of several quick taps counts.
bool ContextMenuButton::KeepsMenuOpen(ContextButton type) {
    using enum ContextButton;
    constexpr ContextButton KINDS[] = {Instant, Cancel, Repair, Escort, View_Blueprints, Alliance_Help, Monitor};
    return std::ranges::find(KINDS, type) != std::end(KINDS);
}

void ContextMenuButton::SetButtonType(ContextButton type) {
    mButtonType = type;
    if (auto* area = mButton->Object().Get<HitArea>())
        area->m_TapFilter = KeepsMenuOpen(type) ? HitArea::TapFilter::FIRST_TAP : HitArea::TapFilter::ANY;
    Object().SetName(EnumName(type));
    if (mSoundScript) mSoundScript->ClickBankName = GetSoundBankName(type);
    const bool isForResources = type == ContextButton::Bank_Ore || type == ContextButton::Bank_Helium3;
    SetScriptId(Object(), "contextMenu." + std::string(EnumName(isForResources ? ContextButton::Bank_All : type)));
}

// The menu's main button is larger than the others. It is also bright, unless it starts an attack that the selected
// fleet would probably lose.
void ContextMenuButton::SetLook(const Look& look, Rank rank) {
    const int size = rank == Rank::USUAL ? 72 : 96;
    const bool isDrawn = look.Icon.starts_with("icon.");
    const bool wasBright = std::exchange(mIsBright, rank == Rank::MAIN);
    auto* frame = mButton->Object().Get<Sprite>();
    // makes the area for presses larger, so that it also covers the label below the button
    if (auto* area = mButton->Object().Get<HitArea>()) {
        constexpr float MARGIN_X = 16, LABEL_HEIGHT = 28;
        area->SetCenter({0, -(size + LABEL_HEIGHT) / 2, 0});
        area->SetSize({std::max(size + MARGIN_X, LabelWidth()), size + LABEL_HEIGHT, 0});
    }
    if (!frame || (frame->Width() == size && mIcon->Name() == look.Icon && wasBright == mIsBright)) return;
    frame->SetSize(size, size);
    mButton->SetFrame(mIsBright ? std::string_view(m_MainFrame) : "round.large");
    mIcon->SetName(look.Icon);
    ColorPicture();
    mIcon->SetSize(isDrawn ? size * 5 / 12 : size, isDrawn ? size * 5 / 12 : size);
    mIcon->Object().SetLocalPosition({0, -size / 2, 0});
    mButtonLabel->Object().SetLocalPosition({0, -size - 16, 0});
}

float ContextMenuButton::LabelWidth() const {
    auto* label = mButtonLabel->Object().Get<Label>();
    return label
        ? std::min(label->WidthOf(Context::Root().Process(mButtonLabel->GetText())), static_cast<float>(label->Width()))
        : 0;
}

void ContextMenuButton::ShowButton(bool value, Owner owner) {
    if (owner != Owner::None && mPreviousOwner != Owner::None && owner != mPreviousOwner) return;
    mPreviousOwner = owner;
    Object().SetActive(value);
}

void ContextMenuButton::EnableButton(bool value) {
    if (mButtonDisabledThisFrame) return;
    mButtonDisabledThisFrame = !value;
    mButton->SetButtonEnabled(value);
    const bool asksWhom = mButtonType == ContextButton::Escort
        && Context::Root().GetValueOrElse("hud.hasPendingEscort", 0) != 0;
    // `m_Behind` takes the presses on a disabled button. But while the player chooses whom to escort, presses must
    // reach the fleets behind the button.
    if (m_Behind) m_Behind->SetActive(value || !asksWhom);
    if (mSoundScript) mSoundScript->SetEnabled(value);
    ColorPicture();
    if (auto* label = mButtonLabel->Object().Get<Label>()) label->SetColor(value ? Color::WHITE : Color(m_OffColor));
}

// Icons are drawn in the colour of the frame, but pictures keep their own. On a disabled button both are dark.
void ContextMenuButton::ColorPicture() {
    if (!IsEnabled()) return mIcon->SetColor(m_OffColor);
    const Color& frame = mIsBright ? m_MainColor : m_Color;
    mIcon->SetColor(mIcon->Name().starts_with("icon.") ? frame : Color::WHITE);
}

void ContextMenuButton::EnableBreadcrumb(bool value) {
    if (ScriptTriggerBreadcrumb) ScriptTriggerBreadcrumb->SetActive(value);
}

void ContextMenuButton::ShowPeakSpend(std::string_view path) {
    if (!m_PeakSpendPath) return;
    m_PeakSpendPath->SetPath(path);
    m_PeakSpendPath->Object().SetActive(!path.empty());
}

void ContextMenuButton::SetUpdateStates(const UpdateStates* states) {
    mCurrentButtonStates = nullptr;
    BindDispatchComponent->SetBindString({});
    ShowPeakSpend({});
    ShowButton(true, Owner::None);
    mButtonDisabledThisFrame = false;
    EnableButton(true);
    if (!states || states->empty()) return;
    mCurrentButtonStates = states;
    std::string binds;
    for (const auto& state : *states)
        DisabledReasons::AddBinds(binds, ExpressionManager::Inst().Lookup(state.Cause.Name()).Binds);
    BindDispatchComponent->SetBindString(binds);
}

void ContextMenuButton::HandleOnBindUpdate(Context& context) {
    if (!mCurrentButtonStates || !mController || !mController->TakesConditions()) return;
    const auto state = std::ranges::find_if(
        *mCurrentButtonStates, [&](const auto& each) { return each.Cause.Holds(context); });
    if (state == mCurrentButtonStates->end()) {
        ShowPeakSpend({});
        ShowButton(true, Owner::Button);
        return EnableButton(true);
    }
    if (state->Action == "hide") ShowButton(false, Owner::Button);
    else if (state->Action == "disable") EnableButton(false);
    else if (state->Action == "peakspend"
        && Context::Root().GetValueOrElse(state->Reason + ".modType", "") == "PeakSpend")
        ShowPeakSpend(state->Reason);
    if (!state->Reason.empty()) mController->AddLabelText(state->Reason, false, {}, true);
}

}  // namespace qd
