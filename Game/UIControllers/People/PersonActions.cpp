#include "Game/UIControllers/People/PersonActions.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Player/FriendsController.h"
#include "Game/Controllers/Meta/IShownMap.h"
#include "Game/Controllers/Meta/MapBookmarks.h"
#include "Game/Controllers/Meta/MetaController.h"
#include "Game/Controllers/Social/Friends/SocialFriendsController.h"
#include "Game/Controllers/Social/Friends/SocialFriendship.h"
#include "Game/Controllers/Social/Messages/PrivateConversation.h"
#include "Game/Controllers/Social/Messages/PrivateMessagingController.h"
#include "Game/Doors/Chat.h"
#include "Game/Doors/DialogStacking.h"
#include "Game/Doors/Maps.h"
#include "Game/Doors/PlayerDialogs.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/RelocationInitData.h"
#include "Game/Doors/RootView.h"
#include "Game/UIControllers/Common/DetailPane.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

DESCRIBE(PersonActions)

std::string PersonActions::Value(std::string_view name) const {
    const Context* person = Context::Root().Exists(m_Person->FullContextPath());
    return person ? person->GetValueOrElse(name, "") : std::string();
}

void PersonActions::NoteOrder() const {
    if (auto* pane = Object().Get<DetailPane>()) pane->NoteOrder();
}

void PersonActions::Ask(std::string_view what, std::string_view question, Ref<Call> onYes, ButtonType type) const {
    doors::Popups::Ask({.Tag = "deleteconvconfm",
                           .Title = std::string(what),
                           .Message = std::string(question),
                           .Buttons = {{std::string(what), "yes", type}, popups::CANCEL},
                           .ContextPath = m_Person->FullContextPath()},
        std::move(onYes));
}

// Blocked players can read a message, but not answer it. So this first asks whether to unblock the other player.
void PersonActions::OnWriteClick() {
    const std::string id = Id(), name = Value("name"), alliance = Value("allianceId");
    if (!doors::Chat::IsIgnored(id)) return Write(id, name, alliance);
    Ask("[/s.people_hear_again]", "[/s.people_write_blocked]",
        Call::Make<&PersonActions::StopIgnoringAndWrite>(nullptr, id, name, alliance), ButtonType::GenBlue);
}

void PersonActions::StopIgnoringAndWrite(
    std::string_view playerId, std::string_view name, std::string_view allianceId) {
    doors::Chat::SetIgnored(playerId, false);
    Write(playerId, name, allianceId);
}

// Opens the messages at once. A new conversation is selected when the server has created it.
void PersonActions::Write(std::string_view playerId, std::string_view name, std::string_view allianceId) {
    const std::string id(playerId);
    const Ref<PrivateMessagingController> messages = doors::RootView::Messages();
    if (id.empty() || !messages) return;
    const PrivateConversation* known = messages->FindByPlayer(id);
    // A player who has left or refused the conversation is invited again, since they may have changed their mind.
    if (!known || known->OtherPlayer().State < ConversationPlayInfo::PENDING) {
        const bool isSuspended = Context::Root().GetValueOrElse("instances.messaging.suspendTimer.rem", 0.f) > 0;
        if (isSuspended || (!known && messages->IsFull())) {
            doors::Popups::Add({.Tag = "privatemessagingpopup",
                .Title = "[/s.dialog_nesmiss_title]",
                .Message = isSuspended ? "[/s.private_msg_suspended_for]" : "[/s.private_msg_convo_limit]"});
            return;
        }
        messages->BeginConversation(id, name, allianceId);
    }
    UIManager::Inst().CloseDialogWithInitData<PlayerInfoInitData>();
    PeopleInitData::Open("messages", id);
}

void PersonActions::OnProfileClick() { OpenDialog<PlayerInfoInitData>(Id()); }

void PersonActions::OnLocateClick() {
    const std::string id = Id();
    if (id.empty()) return;
    doors::Maps::ShowBaseOf(id);
    UIManager::Inst().CloseAll(UIManager::IncludingHUD::NO);
}

// ---- Friends ----

// Updates the value "waits", which disables the buttons for friends until the server has answered.
void PersonActions::OnFrame() {
    const Ref<SocialFriendsController> friends = doors::RootView::Friends();
    Context* person = friends ? Context::Root().Exists(m_Person->FullContextPath()) : nullptr;
    const int waits = person && friends->IsAwaited(Id()) ? 1 : 0;
    if (person && person->GetValueOrElse("waits", 0) != waits) person->SetItem("waits", waits);
}

void PersonActions::OnBefriendClick() { doors::RootView::Friends()->RequstFriendshpByIdOnly(Id()); }

static Ref<SocialFriendship> FriendshipWith(std::string_view playerId) {
    return doors::RootView::Friends()->FindByPlayer(playerId);
}

void PersonActions::OnAcceptClick() {
    NoteOrder();
    FriendshipWith(Id())->Accept();
}

void PersonActions::OnUnfriendClick() {
    NoteOrder();
    const Ref<SocialFriendship> friendship = FriendshipWith(Id());
    if (friendship->IsAccepted())
        Ask("[/s.people_unfriend]", "[/s.people_unfriend_question]",
            Call::Make<&SocialFriendship::Delete>(friendship.Get()), ButtonType::Red);
    else friendship->Delete();
}

void PersonActions::OnBlockClick() {
    NoteOrder();
    OnIgnoreClick();
}

void PersonActions::OnStopIgnoringClick() { doors::Chat::SetIgnored(Id(), false); }

// ---- Lists of foes, ignored and trusted players ----

static Ref<FriendsController> Lists() { return doors::RootView::Base()->FindFirstObj<FriendsController>(); }

void PersonActions::AddFoe(std::string_view playerId) { Lists()->AddTo(FriendsController::List::FOES, playerId); }

void PersonActions::OnFoeClick() {
    Ask("[/s.people_foe]", "[/s.dialog_add_to_foes]", Call::Make<&PersonActions::AddFoe>(nullptr, Id()),
        ButtonType::Red);
}

void PersonActions::OnIgnoreClick() { doors::Chat::AskToIgnore(Id(), Value("name")); }

void PersonActions::OnRemoveFoeClick() {
    NoteOrder();
    Lists()->RemoveFrom(FriendsController::List::FOES, Id());
}

void PersonActions::OnTrustChange() {
    using enum FriendsController::List;
    const Ref<FriendsController> lists = Lists();
    if (Value("isTrusted") == "1") (void)lists->AddTo(WHITE, Id());
    else (void)lists->RemoveFrom(WHITE, Id());
    Context::Root().SetItem(m_Person->FullContextPath() + ".isTrusted", lists->Holds(WHITE, Id()) ? 1 : 0);
}

void PersonActions::OnDistrustClick() { Lists()->RemoveFrom(FriendsController::List::WHITE, Id()); }

// ---- The other player's base ----

MetaObjectController* PersonActions::FindBaseOnMap(std::string_view playerId) {
    const IShownMap* map = doors::Maps::Shown();
    return map ? map->ShownController().FindObj<MetaObjectController>([=](const MetaObjectController& object) {
        return object.Node().GetValueOrElse("playerId", "") == playerId
            && object.Node().GetValueOrElse("type.tag", "") == "Base";
    })
               : nullptr;
}

void PersonActions::OnBookmarkClick() {
    const MetaObjectController* home = FindBaseOnMap(Id());
    UIManager::Inst().CloseDialogWithInitData<PlayerInfoInitData>();
    if (home) MapBookmarks::Add(*home);
}

void PersonActions::OnMoveThereClick() {
    const MetaObjectController* home = FindBaseOnMap(Id());
    const auto relocation = New<RelocationInitData>(Id(), home ? home->MapId() : 0);
    UIManager::Inst().CloseDialogWithInitData<PlayerInfoInitData>();
    PutInFrontOfLarge(*relocation, 6, "Relocation");
    UIManager::Inst().QueueDialog(relocation);
}

}  // namespace qd
