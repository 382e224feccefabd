// The alliance dialog's pages for notices, events, relations, and invitations of other alliances.
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Comms/Pelorix/AllianceMessage.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Player/BaseAllianceController.h"
#include "Game/Controllers/Social/Alliance/AllianceController.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/RootView.h"
#include "Game/UIControllers/Alliance/AllianceCard.h"
#include "Game/UIControllers/Alliance/AllianceOrders.h"
#include "Game/UIControllers/Common/ListRefresh.h"
#include "Game/UIControllers/Common/TabGroupManager.h"
#include "Game/Utils/ProfanityFilter.h"
#include "Lib/Core/Utils/NumberText.h"
#include "Lib/Core/Utils/OSTime.h"
#include "Lib/Engine/Components/Table/DynamicZelTableComponent.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/Base64.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

// ---- Notices ----

// The page with two texts for all members: the announcement in the chat, and the notice board.
class AllianceNoticesPage : public TabContent {
    DESCRIBED(AllianceNoticesPage, TabContent)
    METHOD(OnAnnounceClick);
    METHOD(OnNoticeClick);
    DESCRIBED_END
public:
    void OnAnnounceClick() {
        Ask("announcement", "announce", {"announceLengthMax", 50}, GenericInputStringPopupInitData::Field::LINE,
            CallWith<std::string_view>::Make<&SendAnnouncement>(nullptr, Info("announce")));
    }
    // The time of the present notice is sent with the new text, so that the server can refuse to overwrite a newer
    // notice.
    void OnNoticeClick() {
        int64_t time = 0;
        if (!FromText(Info("noticesTime"), time)) time = 0;
        Ask("tab_notices", "notices", {"noticeLengthMax", 500}, GenericInputStringPopupInitData::Field::TEXT,
            CallWith<std::string_view>::Make<&SendNotice>(nullptr, time, Info("notices")));
    }
private:
    static std::string Info(std::string_view name) {
        return Context::Root().GetValueOrElse("instances.alliance.info." + std::string(name), "");
    }
    static std::string Cleaned(std::string_view text) {
        return ProfanityFilter::Inst().FilterMessage(Trimmed(text), '*');
    }

    static void Ask(std::string_view name, std::string_view changed, std::pair<std::string_view, int> limit,
        GenericInputStringPopupInitData::Field field, Ref<CallWith<std::string_view>> onDone) {
        const auto record = New<GenericInputStringPopupInitData>();
        record->TitleTextContext = fmt::format("[/s.alliance_{}]", name);
        record->BodyTextContext = fmt::format("[/s.alliance_{}_about]", name);
        record->InputDefault = Info(changed);
        record->DraftId = doors::RootView::Alliance()->DraftId(changed);
        record->Input = field;
        record->CompleteCallback = std::move(onDone);
        record->CanCancel = true;
        record->MinChars = -1;  // an empty text is allowed, and removes the notice
        record->MaxChars = Context::Root().GetValueOrElse(
            "objects.BaseAlliance." + std::string(limit.first), limit.second);
        record->DialogLayerOverride = {45, 5};  // behind the popup that announces a raid
        UIManager::Inst().QueueDialog(record);
    }

    // The player may send the present announcement again, so that members read it once more. But if another member has
    // written a new one meanwhile, the old text isn't sent.
    static void SendAnnouncement(std::string_view text, std::string_view shown) {
        const bool isOld = text == shown && shown != Info("announce");
        if (text != GenericInputStringPopupInitData::CANCEL_CODE && !isOld)
            alliance_orders::Write(AllianceMessage::AllianceClient2BaseChatAnnounce(Cleaned(text)), "announce", text);
    }
    static void SendNotice(std::string_view text, int64_t readAt, std::string_view shown) {
        const bool isOld = text == shown || Cleaned(text) == Info("notices");
        if (text == GenericInputStringPopupInitData::CANCEL_CODE || isOld) return;
        alliance_orders::Write(
            AllianceMessage::AllianceClient2BaseNotice(readAt, ToBase64(Cleaned(text))), "notices", text);
    }
};
DESCRIBE(AllianceNoticesPage)

// ---- Events of the alliance ----

class AllianceFeedPage : public TabContent {
    DESCRIBED(AllianceFeedPage, TabContent)
    REQUIRED_FIELD(WeakRef<DynamicZelTableComponent>, m_List);
    DESCRIBED_END
public:
    void OnTabContentEnabled() override {
        if (const Ref<AllianceController> alliance = doors::RootView::Alliance()) alliance->News().RequestFullFeed();
        mRefresh.Request();
    }
protected:
    void OnCreated() override {
        if (const Ref<AllianceController> alliance = doors::RootView::Alliance())
            alliance->News().Feed().OnUpdateRequired.Add<&AllianceFeedPage::ResponseOnChange>(this);
    }
    void OnFrame() override {
        if (mRefresh.IsDue()) ListEntries();
    }
    void OnZelDestroy() override {
        Context::Root().ClearData(NODE_PATH);
        TabContent::OnZelDestroy();
    }
private:
    static constexpr std::string_view NODE_PATH = "dialog.allianceFeed";
    void ResponseOnChange() { mRefresh.Request(); }

    void ListEntries() const {
        std::vector<std::string> paths;
        const Ref<AllianceController> alliance = doors::RootView::Alliance();
        if (!alliance) return;
        for (const FeedEntry* entry : alliance->News().Feed().Filtered()) {
            const std::string path = std::string(NODE_PATH) + "." + ToText(entry->Id);
            const Ref<Context> row = Context::Root().Get(path);
            row->SetPlainText("message", entry->Message);
            row->SetPlainText("kind", entry->FeedType);
            row->SetItem("playerId", entry->Person);
            row->SetItem("lastSeen", OSTime::SecondsSince(entry->TimeStamp));
            paths.push_back("/" + path);
        }
        m_List->ShowItems(paths);
    }
    ListRefresh mRefresh;
};
DESCRIBE(AllianceFeedPage)

// ---- Invitations of other alliances ----

class AllianceInvitesPage : public TabContent {
    DESCRIBED(AllianceInvitesPage, TabContent)
    REQUIRED_FIELD(WeakRef<DynamicZelTableComponent>, m_List);
    REQUIRED_FIELD(WeakRef<AllianceCard>, m_Card);
    DESCRIBED_END
public:
    void Choose(std::string_view allianceId) { m_Card->Show(allianceId); }
    void OnTabContentEnabled() override {
        mIsStale = mIsOpen = mIsNew = true;
        // invitations that the player saw on an earlier visit are no longer marked as new
        for (const Ref<Invite>& invite : All()) {
            if (!invite->Node().Exists("info")) continue;
            invite->Node().SetItem("isNew", invite->Viewed() ? 0 : 1);
            doors::RootView::Alliance()->RequestSummary(invite->AllianceId());
        }
    }
    void OnTabContentDisabled() override { mIsOpen = false; }
protected:
    void OnCreated() override {
        doors::RootView::OnBaseChanged.Add<&AllianceInvitesPage::NoteChange>(this);
        const Ref<AllianceController> alliance = doors::RootView::Alliance();
        if (!alliance) return;
        alliance->OnBasicAllianceInfo.Add<&AllianceInvitesPage::ResponseOnInfo>(this);
        alliance->OnAllianceDoesNotExist.Add<&AllianceInvitesPage::ResponseOnNone>(this);
    }
    void OnFrame() override {
        if (mIsOpen && std::exchange(mIsStale, false)) ListInvites();
    }
private:
    using Invite = BaseAllianceInviteController;
    void NoteChange() { mIsStale = true; }
    static std::vector<Ref<Invite>> All() {
        std::vector<Ref<Invite>> invites = AllInBase<Invite>();
        // the data of some invitations hasn't arrived yet
        std::erase_if(invites, [](const auto& invite) { return invite->AllianceId().empty(); });
        return invites;
    }

    void ListInvites() {
        std::vector<std::string> paths;
        for (const Ref<Invite>& invite : All()) {
            paths.push_back(invite->Path());
            if (invite->Node().Exists("info")) continue;
            AllianceInfoBasic::WriteDefaultsToContext(*invite->Node().Get("info"));
            invite->Node().SetItem("isNew", invite->Viewed() ? 0 : 1);
            doors::RootView::Alliance()->RequestSummary(invite->AllianceId());
            if (invite->Viewed()) continue;
            doors::RootView::BaseComms()->AllianceInviteViewed(invite->Id());
            invite->Node().SetItem("viewed", 1);  // set here as well, since some servers don't do it
            doors::RootView::Base()->NoteChange();
        }
        m_List->ShowItems(paths);
        const std::vector<Ref<Invite>> invites = All();
        const auto isShown = [&](const Ref<Invite>& one) { return one->AllianceId() == m_Card->AllianceId(); };
        // If the invitation on the card is withdrawn while the player looks at it, the card doesn't change. Otherwise a
        // press on "Join" could be for another alliance.
        const bool isLookedAt = !m_Card->AllianceId().empty() && !m_Card->HasDeclined() && !mIsNew;
        const bool isKept = std::ranges::any_of(invites, isShown) || (isLookedAt && !invites.empty());
        if (!isKept) Choose(invites.empty() ? "" : invites.front()->AllianceId());
        mIsNew = false;
    }
    void ResponseOnInfo(std::string_view allianceId, const AllianceInfoBasic& info) {
        for (const Ref<Invite>& invite : All())
            if (invite->AllianceId() == allianceId) info.WriteToContext(*invite->Node().Get("info"));
    }
    // The server has said that an alliance no longer exists. Its invitation can still be declined.
    void ResponseOnNone(std::string_view allianceId) {
        for (const Ref<Invite>& invite : All())
            if (invite->AllianceId() == allianceId) invite->Node().SetItem("info.name", "[/s.alliance_gone]");
    }
    bool mIsStale = true, mIsOpen = false, mIsNew = true;
};
DESCRIBE(AllianceInvitesPage)

class AllianceInviteRow : public DynamicZelTableContextOnlyItem {
    DESCRIBED(AllianceInviteRow, DynamicZelTableContextOnlyItem)
    METHOD(OnRowClicked);
    DESCRIBED_END
public:
    void OnRowClicked() { Object().GetInAncestors<AllianceInvitesPage>()->Choose(Invite()->AllianceId()); }
private:
    Ref<BaseAllianceInviteController> Invite() const {
        const std::string path = Path();
        return doors::RootView::Base()->FindObj<BaseAllianceInviteController>(path.substr(path.rfind('.') + 1));
    }
};
DESCRIBE(AllianceInviteRow)

}  // namespace qd
