#include "Game/Controllers/PlayerRelations.h"
#include "Game/Controllers/Queries/GameInfoRequestManager.h"
#include "Game/Controllers/Social/Friends/SocialFriendsController.h"
#include "Game/Controllers/Social/Friends/SocialFriendship.h"
#include "Game/Doors/Chat.h"
#include "Game/Doors/PlayerDialogs.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/RootView.h"
#include "Game/UIControllers/Common/TabGroupManager.h"
#include "Game/UIControllers/Common/WaitForAnswer.h"
#include "Game/Utils/AllianceInfo.h"
#include "Game/Utils/PlayerNames.h"
#include "Lib/Core/Config.h"
#include "Lib/Core/Utils/NumberText.h"
#include "Lib/Core/Utils/OSTime.h"
#include "Lib/Engine/Components/Table/DynamicZelTableComponent.h"
#include "Lib/Engine/GameData/Context.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Device/Application.h"
#include "Platform/Widgets/InputField.h"

namespace qd {

// Finds players by their numbers, and lists all that were found. Their values are in the data tree, below
// "dialog.people.found".
class FindPlayerPage : public TabContent {
    DESCRIBED(FindPlayerPage, TabContent)
    REQUIRED_FIELD(WeakRef<InputField>, m_Number);
    REQUIRED_FIELD(WeakRef<WaitForAnswer>, m_Wait);
    REQUIRED_FIELD(WeakRef<SceneObject>, m_NotFound);
    REQUIRED_FIELD(WeakRef<DynamicZelTableComponent>, m_List);
    METHOD(OnFindClick);
    METHOD(OnCopyClick);
    DESCRIBED_END
public:
    void OnCopyClick() {
        Application::SetClipboard(Config::Inst().USER_ID);
        Context::Root().SetItem("dialog.people.isCopied", 1);
    }

    void OnFindClick() {
        int number = 0;
        const std::string typed(Trimmed(m_Number->GetValue()));
        if (!CanFind()) return;
        mSought = typed;
        const bool isNumber = FromText(typed, number) && number > 0;
        m_NotFound->SetActive(!isNumber);
        if (isNumber) m_Wait->Ask(Call::Make<&FindPlayerPage::Find>(this, typed));
    }
protected:
    void OnCreated() override {
        // Removes the players that were found when the dialog was last open. This can't be done when it closes, since
        // the next dialog may already be open by then.
        const Ref<Context> found = Context::Root().Get("dialog.people.found");
        for (const std::string_view id : found->Keys()) found->ClearData(id);
        Context::Root().SetItem("dialog.people.isCopied", 0);
        m_NotFound->SetActive(false);
        m_Number->Validate.Set<&FindPlayerPage::ValidateDigit>(this);
        m_Number->OnValueChanged.Add<&FindPlayerPage::ResponseOnTyped>(this);
        ResponseOnTyped();
        if (const Ref<SocialFriendsController> friends = doors::RootView::Friends())
            friends->OnFriendshipChanged.Add<&FindPlayerPage::ResponseOnFriendship>(this);
        if (const Ref<PlayerRelations> relations = doors::RootView::Relations())
            relations->OnPlayerChanged.Add<&FindPlayerPage::ShowStandings>(this);
        doors::Chat::OnIgnoredChanged.Add<&FindPlayerPage::ShowStandings>(this);
    }
private:
    bool CanFind() const {  // false if it is the player's own number
        const std::string_view typed = Trimmed(m_Number->GetValue());
        return !typed.empty() && typed != Config::Inst().USER_ID;
    }

    void ResponseOnTyped() {
        Context::Root().SetItem("dialog.people.canFind", CanFind() ? 1 : 0);
        Context::Root().SetItem("dialog.people.isOwn", Trimmed(m_Number->GetValue()) == Config::Inst().USER_ID ? 1 : 0);
        m_NotFound->SetActive(false);
    }

    char32_t ValidateDigit(std::string_view, int, char32_t typed) const {
        return typed >= '0' && typed <= '9' ? typed : 0;
    }

    void Find(std::string_view playerId) {
        constexpr std::string_view FIELDS = "allianceId,playerName,allianceTag,allianceName,playerLevel,playerLastSeen";
        const Ref<GameInfoRequestManager> service = doors::RootView::GameInfo();
        if (!service) return;
        const auto hear = GameInfoRequestManager::Query::Callback::Make<&FindPlayerPage::ResponseOnFound>(this);
        service->RequestGameInfo(playerId, FIELDS, hear);
        service->RequestGameInfo(playerId, "status",
            GameInfoRequestManager::Query::Callback::Make<&FindPlayerPage::ResponseOnPresence>(this),
            GameInfoRequestManager::PRESENCE);
    }

    void ResponseOnFound(const GameInfoResponse* response) {
        if (!response) return m_Wait->GiveUp();
        m_Wait->Finish();
        m_NotFound->SetActive(response->Players.empty() && Trimmed(m_Number->GetValue()) == mSought);
        for (const auto& [id, info] : response->Players) {
            Show(id, info);
            Context& person = Context::Root().At(PlaceOf(id));
            if (person.GetValueOrElse("name", "").empty())
                person.SetItem("name", person.Process("[/s.people_nameless]"));
            Choose(PlaceOf(id));
        }
        ShowStandings();
    }

    // Selects a player who was found. If the player isn't in the list yet, the list selects them when it is updated.
    void Choose(const std::string& place) {
        Context::Root().SetItem(place + ".found", ++mFound);
        Context::Root().SetItem("dialog.people.wanted", m_List->Choose(Value("/" + place)) ? "" : "/" + place);
    }

    void ResponseOnPresence(const GameInfoResponse* response) const {
        if (!response) return;
        for (const auto& [id, info] : response->Players) Show(id, info);
    }

    static std::string PlaceOf(std::string_view id) { return "dialog.people.found." + std::string(id); }

    // ---- The relation to the players in the list ----

    static std::string StandingOf(std::string_view id) {
        const Ref<SocialFriendsController> friends = doors::RootView::Friends();
        const SocialFriendship* friendship = friends ? friends->FindByPlayer(id) : nullptr;
        if (friendship && !friendship->IsDeleted()) return friendship->Node().GetValueOrElse("standing", "");
        if (doors::Chat::IsIgnored(id)) return "blocked";
        const Ref<PlayerRelations> relations = doors::RootView::Relations();
        if (relations && relations->IsFoe(id)) return "foe";
        return friends ? "new" : "";
    }

    void ShowStandings() const {
        const Ref<Context> found = Context::Root().Get("dialog.people.found");
        for (const std::string_view id : found->Keys())
            if (Context* person = found->Exists(id)) person->SetItem("standing", StandingOf(id));
    }

    // If the other player can't have more friends, a popup says so. It isn't needed while their profile is open, which
    // says the same.
    void ResponseOnFriendship(SocialFriendship& friendship) const {
        ShowStandings();
        const FriendshipInfo& other = friendship.OtherPlayer();
        const bool isShown = Object().IsActiveInHierarchy() && Context::Root().Exists(PlaceOf(other.Id));
        if (other.State != FriendshipInfo::NOTFIT || !isShown) return;
        if (UIManager::Inst().DialogPackageWithTagExists("PlayerInfo")) return;
        doors::Popups::ShowOutcome({.Tag = "friendsNonFit",
            .Title = "[/s.people_befriend]",
            .Message = "[/s.feed_player_list_full]",
            .ContextPath = "/" + PlaceOf(other.Id)});
    }

    static void Show(std::string_view id, const PlayerGameInfo& info) {
        const std::string path = PlaceOf(id);
        const bool isNew = !Context::Root().Exists(path);
        const Ref<Context> person = Context::Root().Get(path);
        if (isNew) {
            for (const char* key : {"name", "allianceTag", "allianceName", "online"}) person->SetItem(key, "");
            person->SetItem("playerLevel", "0");
            person->SetItem("lastSeen", -1);  // -1 means that the time isn't known
            person->SetPlainText("playerId", id);
            // the path of the values for the player's portrait
            person->SetItem("person", ">/people." + std::string(id));
        }
        info.WriteToContext(*person);
        const std::string name = info.Text("playerName");
        if (name.empty()) return;  // this answer contains no names, but only says who is online
        const AllianceInfo alliance{info.Text("allianceId"), info.Text("allianceTag")};
        person->SetPlainText("name", alliance.Before(PlayerNameForDisplay(name)));
        if (int64_t seen = 0; FromText(info.Text("playerLastSeen"), seen))
            person->SetItem("lastSeen", OSTime::SecondsSinceIfKnown(seen));
    }

    std::string mSought;  // the number for which the server was asked; by now the field may contain another one
    int mFound = 0;
};
DESCRIBE(FindPlayerPage)

}  // namespace qd
