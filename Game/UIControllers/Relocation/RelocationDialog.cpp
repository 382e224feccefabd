#include "Game/UIControllers/Relocation/RelocationDialog.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Comms/Framework/FrameworkGatewayConnection.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/GameFeatureController.h"
#include "Game/Controllers/Base/Ships/BaseFleetController.h"
#include "Game/Controllers/Base/Ships/FleetStatus.h"
#include "Game/Controllers/Meta/MapNames.h"
#include "Game/Controllers/Queries/GameInfoRequestManager.h"
#include "Game/Controllers/Social/Alliance/AllianceController.h"
#include "Game/Controllers/Social/Alliance/AllianceMemberController.h"
#include "Game/Controllers/Social/Friends/SocialFriendsController.h"
#include "Game/Controllers/Social/Friends/SocialFriendship.h"
#include "Game/Doors/Accounts.h"
#include "Game/Doors/DialogScheduler.h"
#include "Game/Doors/Maps.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/Session.h"
#include "Game/UIControllers/Common/BaseAttack.h"
#include "Game/UIControllers/Common/SpendConfirmation.h"
#include "Game/UIControllers/Dialogs/RegisteredDialogs.h"
#include "Game/Utils/PlayerNames.h"
#include "Game/Views/Base/DoInBase.h"
#include "Lib/Core/Config.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/GameData/Context.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/Json.h"
#include "Platform/Base/TypeInfo.h"
#include "QDProto/Enumerations.h"
#include <fmt/ranges.h>

namespace qd {

DESCRIBE(RelocationController)

static constexpr std::string_view RELOCATION_PLACE = "dialog.relocate", NEW_NEIGHBOURS = "dialog.relocate.friendsList",
                                  ASKED = "dialog.relocate.asked", NO_NEIGHBOUR = "-1", ANYWHERE = "random";

static void WriteRelocationValue(std::string_view key, const ContextValue& value) {
    Context::Root().SetItem(std::string(RELOCATION_PLACE) + "." + std::string(key), value);
}

static float RemainingRelocationTime(std::string_view timer) {
    return Context::Root().GetValueOrElse(std::string(RELOCATION_PLACE) + "." + std::string(timer) + ".rem", 0.f);
}

static RunningTimer StartMoveTimer(std::string_view key, double seconds) {
    const Ref<Context> place = Context::Root().Get(std::string(RELOCATION_PLACE) + "." + std::string(key));
    if (seconds <= 0) return ProgressProcess::WriteDefaultData(*place), nullptr;
    const auto timer = New<ProgressProcess>();
    timer->Init(nullptr, seconds, 0, place);
    return timer;
}

static Context* FindNeighbour(std::string_view id) {
    return id.empty() ? nullptr : Context::Root().Exists(std::string(NEW_NEIGHBOURS) + "." + std::string(id));
}

// ---- The dialog ----

static void OpenRelocation(std::string_view playerId, int planet) { OpenDialog<RelocationInitData>(playerId, planet); }

static PopupMessage RelocationRefusal(std::string_view reason) {
    static constexpr std::pair<std::string_view, std::string_view> TEXTS[] = {
        {"inprogress", "[/s.relocation_fail_inProgress]"},
        {"event", "[/s.relocation_fail_event]"},
        {"fleetout", "[/s.relocation_fail_fleet]"},
    };
    const auto* text = std::ranges::find(TEXTS, reason, [](const auto& row) { return row.first; });
    return {.Tag = "relocateinitfail",
        .Title = "[/s.relocation_fail_title]",
        .Message = std::string(text == std::end(TEXTS) ? "[/s.relocation_fail_unavailable]" : text->second),
        .IsError = true};
}

static bool IsAnyFleetOut() {
    return FindInBase<BaseFleetController>([](const BaseFleetController& fleet) {
        const FleetStatus status = StatusOf(&fleet);
        return status == FleetStatus::AWAY || status == FleetStatus::FIGHTING;
    });
}

bool RelocationController::CanOpen(RelocationInitData& record) {
    if (!BaseAttack::AllowsDialog()) return false;
    if (doors::RootView::IsInBase()) return true;
    // the base can't be moved while fleets are away
    if (IsAnyFleetOut()) return doors::Popups::Show(RelocationRefusal("fleetout")), false;
    DoInBase(Call::Make<&OpenRelocation>(nullptr, record.PlayerId, record.Planet));
    return false;
}

void RelocationController::InitDialog(RelocationInitData& record) {
    Context::Root().ClearData(RELOCATION_PLACE);
    for (const char* key : {"mode", "work", "target.id", "target.name"}) WriteRelocationValue(key, "");
    for (const char* flag : {"isReady", "isFull", "isStranger"}) WriteRelocationValue(flag, 0);
    for (const char* timer : {"freeTimeRemaining", "instTimeRemaining"}) StartMoveTimer(timer, 0);
    Context::Root().Get(NEW_NEIGHBOURS);
    mWanted = record.PlayerId;
    mWantedPlanet = record.Planet;
    m_Target->OnChosen.Add<&RelocationController::OnTargetChosen>(this);
    m_Tabs->OnTabSelectedEvent.Add<&RelocationController::OnTabEnabled>(this);
    const Ref<SocialFriendsController> friends = doors::RootView::Friends();
    const bool hasFriends = friends && doors::RootView::FeatureState(GameFeatureController::FLAG_SOCIAL_FRIENDS) != 0;
    const auto isAccepted = [](const SocialFriendship& friendship) { return friendship.IsAccepted(); };
    std::string_view first = ANYWHERE;
    if (!mWanted.empty()) first = hasFriends && friends->IsFriend(mWanted) ? "friends" : "alliance";
    else if (hasFriends && friends->FindObj<SocialFriendship>(isAccepted)) first = "friends";
    mWantedTab = first;
    // The tab "alliance" also lists the player for whom the dialog was opened, even if they aren't in the alliance.
    const Ref<AllianceController> alliance = doors::RootView::Alliance();
    const bool isMember = alliance && alliance->Roster().FindMember(mWanted);
    WriteRelocationValue("isStranger", first == "alliance" && !isMember ? 1 : 0);
    m_Tabs->SetStartTab(first);
    m_Wait->Ask(Call::Make<&RelocationController::AskServer>(this));
}

void RelocationController::AskServer() { doors::RootView::BaseComms()->QueryRelocate(); }

// ---- Choosing a neighbour ----

void RelocationController::OnTabEnabled(const Tab& tab) {
    if (std::exchange(mTab, tab.mTabId) == tab.mTabId) return;
    WriteRelocationValue("mode", mTab);
    Context::Root().ClearData(NEW_NEIGHBOURS);
    Context::Root().Get(NEW_NEIGHBOURS);
    OnTargetChosen();
    if (mTab != ANYWHERE) m_WaitForPeople->Ask(Call::Make<&RelocationController::AskForPeople>(this));
}

void RelocationController::AskForPeople() {
    mPeople.clear();
    const Ref<SocialFriendsController> friends = doors::RootView::Friends();
    const Ref<AllianceController> alliance = doors::RootView::Alliance();
    if (mTab == "friends" && friends) {
        for (const auto& friendship : friends->FindAllObjectsOf<SocialFriendship>())
            if (friendship->IsAccepted()) mPeople.push_back(friendship->OtherPlayer().Id);
    } else if (mTab == "alliance" && alliance) {
        for (const auto& member : alliance->FindAllObjectsOf<AllianceMemberController>())
            if (member->PlayerId() != Config::Inst().USER_ID) mPeople.push_back(member->PlayerId());
    }
    // The player for whom the dialog was opened is added to the list, even if they are neither a friend nor in the
    // alliance.
    if (mTab == mWantedTab && !mWanted.empty() && !std::ranges::count(mPeople, mWanted)) mPeople.push_back(mWanted);
    if (const bool mayBeMore = mTab == "friends" && AskNetworkForFriends(); !mayBeMore || !mPeople.empty())
        RequestPeople();
}

// Requests friends from the service with which the player has signed in, such as Google. Returns false if that service
// has no list of friends.
bool RelocationController::AskNetworkForFriends() {
    const proto::AuthPlatform network = doors::Accounts::PrimaryLoginType();
    FrameworkGatewayConnection* framework = doors::Session::FrameworkComms();
    if (!framework || network == proto::AuthPlatform::guest || network == proto::AuthPlatform::gpl) return false;
    framework->GetFriendsData(FrameworkCall::Make<&RelocationController::ResponseOnNetworkFriends>(this));
    return true;
}

void RelocationController::ResponseOnNetworkFriends(const FrameworkResponse& response) {
    if (mTab != "friends") return;
    const size_t known = mPeople.size();
    Json answer;
    if (response.Successful && ParseJson(response.Data, answer) && answer.is_object())
        for (const Json& person : answer["friends"]) {
            const Json id = person.is_object() ? person.value("userid", Json()) : Json();
            int number = 0;
            if (!id.is_primitive() || id.is_null() || !FromText(ToText(ToValue(id)), number)) continue;
            if (!std::ranges::count(mPeople, ToText(number))) mPeople.push_back(ToText(number));
        }
    if (mPeople.size() > known || mPeople.empty()) RequestPeople();
}

void RelocationController::RequestPeople() {
    const Ref<GameInfoRequestManager> service = doors::RootView::GameInfo();
    if (mPeople.empty() || !service) return m_WaitForPeople->Finish();
    service->RequestGameInfo(fmt::format("{}", fmt::join(mPeople, ",")), "playerName,metaId,playerLevel",
        GameInfoRequestManager::Query::Callback::Make<&RelocationController::ResponseOnPeople>(this, mTab));
}

void RelocationController::ResponseOnPeople(const GameInfoResponse* response, std::string_view tab) {
    if (tab != mTab) return;
    if (!response) return m_WaitForPeople->GiveUp();
    std::string planets;
    for (const auto& [id, info] : response->Players) {
        const int planet = id == mWanted && mWantedPlanet > 0 ? mWantedPlanet : info.Number("metaId");
        if (planet < 1) continue;
        const bool isNew = !FindNeighbour(id);
        const Ref<Context> person = Context::Root().Get(std::string(NEW_NEIGHBOURS) + "." + id);
        if (isNew) person->SetItem("hasRoom", 0);
        // the dialog was opened for this player, who is selected and comes first in the list
        person->SetItem("isWanted", id == mWanted ? 1 : 0);
        person->SetPlainText("playerId", id);
        person->SetItem("person", ">/people." + id);  // the path of the values for the player's portrait
        const std::string name = PlayerNameForDisplay(info.Text("playerName"));
        person->SetPlainText("name", name.empty() ? person->Process("[/s.people_nameless]") : name);
        person->SetItem("location", planet);
        person->SetItem("playerLevel", info.Number("playerLevel"));
        person->SetPlainText("place",
            planet == doors::Maps::HomePlanet() ? Context::Root().Process("[/s.relocation_same_planet]")
                                                : MapNames::Of(planet));
        planets += (planets.empty() ? "" : ",") + ToText(planet);
    }
    if (planets.empty()) return m_WaitForPeople->Finish();
    doors::RootView::BaseComms()->FilterFriendsPlanetsListForRelocation(planets);
}

void RelocationController::ShowPlanets(std::span<const std::string_view> planets) {
    if (std::ranges::none_of(mPeople, &FindNeighbour)) return;  // the answer was for a previous list
    for (const std::string& id : mPeople)
        if (Context* person = FindNeighbour(id))
            person->SetItem("hasRoom", std::ranges::count(planets, person->GetValueOrElse("location", "")) ? 1 : 0);
    // If there is no room on the planet of the player for whom the dialog was opened, no other player is selected
    // instead.
    const Context* wanted = FindNeighbour(mWanted);
    const bool isFull = !mWanted.empty() && mTab == mWantedTab && !(wanted && wanted->GetValueOrElse("hasRoom", 0));
    m_Target->m_ChoosesFirst = !isFull;
    WriteRelocationValue("isFull", isFull ? 1 : 0);
    m_WaitForPeople->Finish();
    OnTargetChosen();  // called even if the same player is selected as before, since their values may be different
}

void RelocationController::OnTargetChosen() {
    const std::string id = m_Target->ChosenId();
    const Context* person = mTab == ANYWHERE ? nullptr : FindNeighbour(id);
    const Ref<Context> target = Context::Root().Get(std::string(RELOCATION_PLACE) + ".target");
    target->SetItem("id", person ? id : NO_NEIGHBOUR);
    target->SetPlainText("name", person ? person->GetValueOrElse("name", "") : "");
    target->SetItem("location", person ? person->GetValueOrElse("location", "") : "");
    WriteRelocationValue("isReady", person || mTab == ANYWHERE ? 1 : 0);
}

// ---- The time and the price of the move ----

RelocationController* RelocationController::Shown() {
    return UIManager::Inst().GetOpenDialogOfType<RelocationController>();
}

void RelocationController::ShowTimes(double paidIn, double freeIn) {
    mFreeTimer = StartMoveTimer("freeTimeRemaining", freeIn);
    mPaidTimer = StartMoveTimer("instTimeRemaining", paidIn);
    m_Wait->Finish();
}

void RelocationController::Begin(Work work) {
    constexpr float MAX_WAIT[] = {0, 10, 305};
    static constexpr std::string_view TEXTS[] = {"", "[/s.relocation_stage2]", "[/s.relocation_stage3]"};
    mWork = work;
    mIsNoAnswerShown = false;
    mWorkLeft = MAX_WAIT[static_cast<size_t>(work)];
    WriteRelocationValue("work", TEXTS[static_cast<size_t>(work)]);
}

void RelocationController::EndWork() { Begin(Work::NONE); }

void RelocationController::OnFrame() {
    const float dt = TimeManager::GetDtAwake();
    if (mWork == Work::NONE || (mWorkLeft -= dt) > 0) return;
    if (mIsNoAnswerShown) return EndWork();
    if (mWork == Work::PURCHASE)
        // The player was told that the server hasn't answered. But the answer may still come, so the dialog goes on
        // waiting.
        mWorkLeft = PendingOrder::MAX_WAIT - PendingOrder::TIMEOUT;
    else EndWork();
    mIsNoAnswerShown = true;
    PendingOrder::ShowNoAnswer();
}

void RelocationController::OnMoveClick() {
    if (mWork != Work::NONE || !Context::Root().GetValueOrElse(std::string(RELOCATION_PLACE) + ".isReady", 0)) return;
    // Copies the selected player's values, since another player may be selected before the move is confirmed.
    for (const std::string key : {".id", ".name", ".location"})
        Context::Root().SetPlainText(std::string(ASKED) + key,
            Context::Root().GetValueOrElse(std::string(RELOCATION_PLACE) + ".target" + key, ""));
    Begin(Work::PURCHASE);
    doors::RootView::BaseComms()->PurchaseRelocate();
}

// Called when the server has allowed the move. Asks the player to confirm it.
void RelocationController::Confirm() {
    if (mWork != Work::PURCHASE) return;
    if (mIsNoAnswerShown) PendingOrder::HideNoAnswer();
    EndWork();
    const bool isRandom = mTab == ANYWHERE;
    const auto move = Call::Make<&RelocationController::Move>(this);
    if (RemainingRelocationTime("freeTimeRemaining") > 0 && RemainingRelocationTime("instTimeRemaining") <= 0) {
        constexpr std::string_view PRICE = "instances.base.PlayerInfo.relocateCost";
        const int cost = Context::Root().GetValueOrElse(PRICE, 0);
        const auto question = New<SpendConfirmInitData>(cost, move, &Object(), "relocate");
        question->At(PRICE);
        question->SetText("title", "[/s.relocation_confirm_title]");
        question->SetText("text",
            isRandom ? "[/s.relocation_are_you_sure_random_coins]" : "[/s.relocation_are_you_sure_friend_coins]");
        question->SetHideDisableCheckbox(true);
        question->AlwaysShow = true;
        UIManager::Inst().QueueDialog(question);
        return;
    }
    doors::Popups::Ask(
        {.Tag = "relocateconfirm",
            .Title = "[/s.relocation_confirm_title]",
            .Message = isRandom ? "[/s.relocation_are_you_sure_random]" : "[/s.relocation_are_you_sure_friend]",
            .Buttons = {{.Label = "[/s.relocation_go]", .Id = "yes"}, popups::CANCEL},
            .ContextPath = "/" + std::string(ASKED)},
        move);
}

void RelocationController::Move() {
    if (mWork != Work::NONE) return;
    Begin(Work::MOVE);
    const Ref<BaseGatewayConnection> comms = doors::RootView::BaseComms();
    const Ref<Context> asked = Context::Root().Get(ASKED);
    if (mTab == ANYWHERE) comms->RelocateRandom();
    else comms->Relocate(asked->GetValueOrElse("id", ""), asked->GetValueOrElse("location", ""));
    // If the connection breaks now, the next session will say whether the base was moved.
    const auto order = New<PendingOrder>(PendingOrder::From::ELSEWHERE);
    if (order->BeginWithAck(""))
        order->SetLossNotice(
            Context::Root().Process("[/s.npidesc_relocate_time]"), "[/hud.homePlanet][/hud.homePlace]");
}

// ---- The end of the move ----

void RelocationController::Refuse(std::string_view reason) {
    UIManager::Inst().CloseDialogWithTag("Relocation");
    doors::Popups::ShowOutcome(RelocationRefusal(reason));
}

static void ShowRelocationToast() {
    UIManager::Inst().QueueSimpleToast(
        {.Tag = "RelocationVid", .ToastAnimation = "UIAssets/Templates/Toasts/ToastAnimations/RelocationToast"});
}

// Opens the base again, since it is now in another place.
static void GoToNewHome() {
    UIManager::Inst().CloseAll(UIManager::IncludingHUD::NO);
    ShowBaseAndCall(Call::Make<&ShowRelocationToast>(nullptr));
}

void RelocationController::Complete() { OpenWhenPossible("relocation", Call::Make<&GoToNewHome>(nullptr)); }

static const RegisteredDialog RELOCATION_DIALOGS[] = {
    {"Relocation", 50, 6, "UIAssets/Relocation/RelocationDialog.template",
        &RegisteredDialogs::Add<RelocationController, RelocationInitData>},
};
static const RegisteredDialogs RELOCATION(RELOCATION_DIALOGS);

}  // namespace qd
