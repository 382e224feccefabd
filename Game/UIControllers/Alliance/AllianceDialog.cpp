#include "Game/Controllers/Base/GameFeatureController.h"
#include "Game/Controllers/Social/Alliance/AllianceController.h"
#include "Game/Doors/PlayerDialogs.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/RootView.h"
#include "Game/UIControllers/Alliance/AllianceOrders.h"
#include "Game/UIControllers/Common/TabGroupManager.h"
#include "Game/UIControllers/Dialogs/RegisteredDialogs.h"
#include "Lib/Core/Config.h"
#include "Lib/Engine/Components/Binding/ContextComponent.h"
#include "Lib/Engine/Components/Table/DynamicZelTableComponent.h"
#include "Lib/Engine/UIManagement/DialogController.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

// Shows the player's alliance, or the ways to join or found one.
class AllianceDialog : public DialogController {
    DESCRIBED(AllianceDialog, DialogController)
    REQUIRED_FIELD(WeakRef<TabGroupManager>, m_Tabs);
    DESCRIBED_END
public:
    static bool CanOpen(AllianceInitData&) {
        if (doors::RootView::FeatureState(GameFeatureController::FLAG_ALLIANCES) != 0) return true;
        doors::Popups::Add(
            {.Tag = "alliancesdisabled", .Title = "[/s.dialog_mr_title]", .Message = "[/s.alliance_disabled_message]"});
        return false;
    }

    void InitDialog(AllianceInitData& record) {
        if (const Ref<AllianceController> alliance = doors::RootView::Alliance())
            alliance->OnAllianceUIRefresh.Add<&AllianceDialog::AllianceCreated>(this);
        Context::Root().SetItem("dialog.alliance.wanted", record.Wanted);
        m_Tabs->SetStartTab(PageFor(record.StartTab));
    }

    bool GoTo(AllianceInitData& record) {
        Context::Root().SetItem("dialog.alliance.wanted", record.Wanted);
        m_Tabs->SelectTabByString(PageFor(record.StartTab));
        return true;
    }
private:
    static std::string_view PageFor(std::string_view wanted) {
        static constexpr std::string_view CREATION[] = {"create", "join", "invitations"},
                                          MEMBERS[] = {
                                              "overview", "roster", "help", "requests", "notices", "feed", "diplomacy"};
        const bool isMember = Context::Root().GetValueOrElse("instances.alliance.allianceId", "0") != "0";
        const std::span<const std::string_view> pages = isMember ? std::span<const std::string_view>(MEMBERS)
                                                                 : CREATION;
        const bool isOff = wanted == "diplomacy"
            && Context::Root().GetValueOrElse("instances.base.GameFeatures.alliance_diplomacy", 1) == 0;
        if (!isOff && std::ranges::find(pages, wanted) != pages.end()) return wanted;
        // from this level on, the player first sees the page for founding an alliance, not the one for joining one
        constexpr int SUGGEST_FOUNDING_LEVEL = 20;
        const int level = Context::Root().GetValueOrElse("instances.base.PlayerInfo.playerLevel", 0);
        if (isMember) return "overview";
        return level < SUGGEST_FOUNDING_LEVEL ? "join" : "create";
    }

    void AllianceCreated(bool isMember, std::string_view page) {
        if (!isMember) alliance_orders::CloseQuestion();
        const Tab* open = m_Tabs->GetSelectedTab();
        const bool isSame = open && PageFor(open->mTabId) == open->mTabId;
        if (!isSame) m_Tabs->SelectTabByString(PageFor(isMember ? page : ""));
    }
};
DESCRIBE(AllianceDialog)

// The page with the alliance's properties, its members, and those who need help.
class AllianceOverviewPage : public TabContent {
    DESCRIBED(AllianceOverviewPage, TabContent)
    METHOD(OnLeaveClick);
    METHOD(OnHelpAllClick);
    METHOD(OnAboutHelpClick);
    METHOD(OnRankingClick);
    METHOD(OnEditClick);
    DESCRIBED_END
public:
    // The alliance's place in the ranking changes, so the alliance is requested each time that the page is opened.
    void OnTabContentEnabled() override {
        if (const Ref<AllianceController> alliance = doors::RootView::Alliance())
            alliance->RequestSummary(alliance->AllianceId());
    }
    void OnLeaveClick() { alliance_orders::Leave(); }
    void OnHelpAllClick() { doors::RootView::Alliance()->HelpAllActivities(); }
    void OnAboutHelpClick() { doors::Popups::Add({.Tag = "helpExplained"}); }
    void OnRankingClick() { OpenDialog<LeaderboardInitData>("Alliance"); }
    void OnEditClick() { OpenDialog<AllianceEditInitData>(); }
};
DESCRIBE(AllianceOverviewPage)

// Shows the player whose row was tapped.
class MemberLink : public DynamixZelTableSelectedItemAction {
    DESCRIBED(MemberLink, DynamixZelTableSelectedItemAction)
    DESCRIBED_END
public:
    void OnItemSelected(const Value&, std::string_view path) override {
        const Context* member = path.empty() ? nullptr : Context::Root().Exists(path);
        const std::string id = member ? member->GetValueOrElse("playerId", "") : "";
        if (!id.empty() && id != Config::Inst().USER_ID) OpenDialog<PlayerInfoInitData>(id);
    }
};
DESCRIBE(MemberLink)

// The button with which the player helps another member.
class HelpMemberButton : public ZelBehaviour {
    DESCRIBED(HelpMemberButton, ZelBehaviour)
    METHOD(OnHelpClick);
    DESCRIBED_END
public:
    void OnHelpClick() {
        const std::string path = Object().Get<ContextPathComponent>()->Path();
        doors::RootView::Alliance()->HelpActivity(path.substr(path.rfind('.') + 1));
    }
};
DESCRIBE(HelpMemberButton)

static const RegisteredDialog ALLIANCE_DIALOGS[] = {
    {"Alliance", 50, 10, "UIAssets/Alliance/AllianceDialog.template",
        &RegisteredDialogs::Add<AllianceDialog, AllianceInitData>},
};
static const RegisteredDialogs ALLIANCE(ALLIANCE_DIALOGS);

}  // namespace qd
