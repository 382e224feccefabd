#include "Game/UIControllers/Common/PlayerNameChange.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Doors/RootView.h"
#include "Game/UIControllers/Common/NameValidator.h"
#include "Game/Utils/PlayerNames.h"
#include "Game/Utils/ProfanityFilter.h"
#include "Platform/Widgets/InputField.h"

namespace qd {

static char32_t ValidateCharacter(std::string_view text, int, char32_t typed) {
    return ProfanityFilter::Inst().ValidateNameCharacter(text, typed);
}

static bool IsAcceptable(std::string_view name) { return ProfanityFilter::Inst().IsAcceptableBaseName(name); }

static void AskServer(std::string_view name) {
    if (const Ref<BaseGatewayConnection> comms = doors::RootView::BaseComms()) comms->ValidatePlayerName(name);
}

PlayerNameChange::PlayerNameChange(NameValidator& field) : mField(&field) {
    const ProfanityFilter& filter = ProfanityFilter::Inst();
    doors::RootView::OnNameValidate.Add<&NameValidator::ResponseOnChecked>(&field);
    doors::RootView::OnBaseChanged.Add<&PlayerNameChange::ResponseOnBase>(this);
    field.m_Field->Validate.SetFunction<&ValidateCharacter>();
    field.Begin(
        {filter.MinNameChar, filter.MaxNameChar, &IsAcceptable}, CallWith<std::string_view>::Make<&AskServer>(nullptr));
}

std::string PlayerNameChange::Current() {
    return PlayerNameForDisplay(Context::Root().GetValueOrElse("instances.base.PlayerInfo.name", ""));
}

void PlayerNameChange::Take(std::string_view name) {
    const Ref<BaseGatewayConnection> comms = doors::RootView::BaseComms();
    mBefore = Current();
    if (name == mBefore) return OnTaken.Raise();  // the server doesn't answer if the name hasn't changed
    if (!comms || !mOrder->Begin({}, Call::Make<&PlayerNameChange::ResponseOnEnd>(this))) return;
    mOrder->SetLossNotice(
        Context::Root().Process("[/s.coin_store_message_name_change_title]"), "[/instances.base.PlayerInfo.name]");
    comms->ChangePlayerName(name);
    mField->ShowOrder(true);
    OnWaiting.Raise();
}

void PlayerNameChange::ResponseOnEnd() {
    if (mField) mField->ShowOrder(false);
    OnWaiting.Raise();
}

// The player may also have changed their name on another device.
void PlayerNameChange::ResponseOnBase() {
    if (Current() == mBefore) return;
    mBefore = Current();
    mOrder->End();
    OnTaken.Raise();
}

}  // namespace qd
