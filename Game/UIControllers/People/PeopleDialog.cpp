#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Player/FriendsController.h"
#include "Game/Controllers/HUDNotificationManager.h"
#include "Game/Controllers/Social/Friends/SocialFriendsController.h"
#include "Game/Controllers/Social/Friends/SocialFriendship.h"
#include "Game/Controllers/Social/Messages/PrivateConversation.h"
#include "Game/Controllers/Social/Messages/PrivateMessagingController.h"
#include "Game/Doors/PlayerDialogs.h"
#include "Game/Doors/RootView.h"
#include "Game/UIControllers/Common/TabGroupManager.h"
#include "Game/UIControllers/Dialogs/RegisteredDialogs.h"
#include "Game/UIControllers/People/PlayerInfoPopup.h"
#include "Lib/Core/Utils/OSTime.h"
#include "Lib/Engine/Components/Table/DynamicZelTableComponent.h"
#include "Lib/Engine/GameData/Context.h"
#include "Lib/Engine/UIManagement/DialogController.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

class PeopleDialog : public DialogController {
    DESCRIBED(PeopleDialog, DialogController)
    REQUIRED_FIELD(WeakRef<TabGroupManager>, m_Tabs);
    DESCRIBED_END
public:
    void InitDialog(PeopleInitData& record) {
        AskFor(record);
        m_Tabs->OnTabSelectedEvent.Add<&PeopleDialog::OnTabSelected>(this);
        if (const Ref<SocialFriendsController> friends = doors::RootView::Friends())
            friends->OnFriendshipChanged.Add<&PeopleDialog::MarkFriendsSeen>(this);
        m_Tabs->SetStartTab(record.StartTab);
        AskForWhoIsMissing();
    }

    bool GoTo(PeopleInitData& record) {
        AskFor(record);
        if (!record.StartTab.empty()) m_Tabs->SelectTabByString(record.StartTab);
        for (auto* list : Object().GetAllInSubtree<DynamicZelTableComponent>())
            list->OnDataUpdated(DynamicZelTableComponent::Keep::POSITION);
        return true;
    }
protected:
    // Updates texts such as "a minute ago".
    void OnFrame() override {
        const int64_t minute = OSTime::GetUTCTime() / 60;
        if (std::exchange(mMinute, minute) != minute) UpdateTimes();
    }
private:
    // If there are no friends or no messages, requests them again. The server may not have answered when the session
    // began.
    static void AskForWhoIsMissing() {
        const Ref<SocialFriendsController> friends = doors::RootView::Friends();
        if (friends && friends->AllObjects().empty()) friends->RequestAll();
        const Ref<PrivateMessagingController> messages = doors::RootView::Messages();
        if (messages && messages->AllObjects().empty()) messages->RequestAll();
    }

    static void AskFor(const PeopleInitData& record) {
        const bool isLetter = record.StartTab == "messages";
        const Ref<SocialFriendsController> friends = doors::RootView::Friends();
        const Ref<SocialFriendship> friendship = friends && !isLetter ? friends->FindByPlayer(record.PlayerId)
                                                                      : nullptr;
        Context::Root().SetItem("dialog.messaging.wanted", isLetter ? record.PlayerId : "");
        Context::Root().SetItem("dialog.people.wanted", friendship ? friendship->Path() : "");
    }

    void OnTabSelected(const Tab& tab) {
        mTab = tab.mTabId;
        // This tab shows what friends have done, so the notices about that are no longer needed.
        if (mTab == "recent") HUDNotificationManager::EndNotices("friends");
        if (mTab == "requests") HUDNotificationManager::EndNotices("FriendReceive");
        MarkFriendsSeen();
        FollowPresence();
    }

    static void UpdateTimes() {
        if (const Ref<SocialFriendsController> friends = doors::RootView::Friends())
            for (const auto& friendship : friends->FindAllObjectsOf<SocialFriendship>()) friendship->UpdateLastSeen();
        if (const Ref<PrivateMessagingController> messages = doors::RootView::Messages())
            for (const auto& conversation : messages->FindAllObjectsOf<PrivateConversation>())
                conversation->UpdateTime();
    }

    // Requests what may have changed since the session began, such as the levels of other players and who is online.
    void FollowPresence() const {
        UpdateTimes();
        const Ref<SocialFriendsController> friends = doors::RootView::Friends();
        if (friends && mTab == "friends") friends->AskLevels();
        auto* lists = mTab == "foes" ? FindInBase<FriendsController>() : nullptr;
        if (lists) lists->AskAboutFoes();
    }

    // The tab "friends" shows who has accepted a friend request, so these players no longer count as new.
    void MarkFriendsSeen() {
        const Ref<SocialFriendsController> friends = doors::RootView::Friends();
        if (friends && mTab == "friends") friends->SeeAccepted();
    }

    std::string mTab;
    int64_t mMinute = 0;
};
DESCRIBE(PeopleDialog)

static const RegisteredDialog PEOPLE_DIALOGS[] = {
    {PeopleInitData::TAG, 50, 10, "UIAssets/People/PeopleDialog.template",
        &RegisteredDialogs::Add<PeopleDialog, PeopleInitData>},
    {"PlayerInfo", 40, 5, "UIAssets/People/PlayerInfoPopup.template",
        &RegisteredDialogs::Add<PlayerInfoController, PlayerInfoInitData>},
};
static const RegisteredDialogs PEOPLE(PEOPLE_DIALOGS);

}  // namespace qd
