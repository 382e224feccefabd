// The tray of the chat at the left edge of the screen: its tabs, the lines of the selected one, and the field in which
// the player writes.
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/GameFeatureController.h"
#include "Game/Controllers/Combat/CombatController.h"
#include "Game/Controllers/Meta/MapNames.h"
#include "Game/Controllers/Meta/MetaController.h"
#include "Game/Controllers/Social/Chat/ChatChannels.h"
#include "Game/Doors/Chat.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/Maps.h"
#include "Game/Doors/PlayerDialogs.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/Views.h"
#include "Game/Entity/ControlledEntity.h"
#include "Game/UIControllers/Chat/ChatColumn.h"
#include "Game/UIControllers/Chat/ChatPreview.h"
#include "Game/UIControllers/Chat/PresetMessageMenu.h"
#include "Game/UIControllers/Common/DraftField.h"
#include "Game/UIControllers/Common/TabGroupManager.h"
#include "Game/Views/Maps/MetaView.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Lib/Engine/Entity/EntityManager.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/Culture.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Input/Input.h"
#include "Platform/Input/KeyCode.h"
#include "Platform/Widgets/InputField.h"
#include "Platform/Widgets/MisclickGuard.h"
#include "Platform/Widgets/Pointer.h"
#include "Platform/Widgets/Tween.h"

namespace qd {

class ChatTray : public DialogController {
    DESCRIBED(ChatTray, DialogController)
public:
    // The tray with its handle. While the tray is open, this widget begins at the left edge of the screen.
    REQUIRED_FIELD(WeakRef<Widget>, m_Body);
    REQUIRED_FIELD(WeakRef<PositionTween>, m_Slide);
    REQUIRED_FIELD(WeakRef<TabGroupManager>, m_Tabs);
    REQUIRED_FIELD(WeakRef<ChatColumn>, m_Column);
    REQUIRED_FIELD(WeakRef<ChatPreview>, m_Preview);
    REQUIRED_FIELD(WeakRef<PresetMessageMenu>, m_PlaceMenu);
    REQUIRED_FIELD(WeakRef<InputField>, m_Input);
    FIELD(WeakRef<SceneObject>, m_Content);         // everything inside the tray; switched off while it is closed
    FIELD(WeakRef<SceneObject>, m_DragIcon);        // follows the finger while the player drags a place into the chat
    FIELD(WeakRef<ScaleTween>, m_MainAlertSprite);  // shown on the handle when there are new lines
    FIELD(bool, m_AllowIgnoreCommand) = true;
    METHOD(OnExpandClick);
    METHOD(OnTrayButtonDown);
    METHOD(OnTrayButtonUp);
    METHOD(OnTextSubmit);
    METHOD(OnKey);
    METHOD(OnMessagingPress);
    METHOD(OnDragIconPressed);
    METHOD(OnDragIconTaken);
    METHOD(OnDragIconMoved);
    METHOD(OnDragIconDropped);
    DESCRIBED_END

    void OpenCloseChatTray(bool open);
    void Shut() { OpenCloseChatTray(false); }
    bool IsExpanded() const { return mExpanded; }
    void SetHyperlink(const ObjectController* target, std::string_view place);
    void AppendToInputBox(std::string_view text);
    void SendBattleReplay(std::string_view opponent, std::string_view battle, std::string_view fighter);

    void OnExpandClick();
    void OnTrayButtonDown();
    void OnTrayButtonUp();
    void OnTextSubmit();
    void OnKey();
    void OnMessagingPress();
    void OnDragIconPressed();
    void OnDragIconTaken();
    void OnDragIconMoved();
    void OnDragIconDropped();
protected:
    void OnCreated() override;
    void OnFrame() override;
private:
    void ResponseOnTab(Tab& tab);
    void ResponseOnFlag(GameFeatureController::Flag flag, int value);
    void FollowReaders();
    void ResponseOnSelected(ChatChannelType channel);
    void ResponseOnSaid(ChatChannelType channel, const ChatMessageInfo& message);
    void ResponseOnChosen(const PresetMessage& preset);
    void PostReplay(
        std::string_view channel, std::string_view opponent, std::string_view battle, std::string_view fighter);
    bool IsSending();
    void FitToScreen();
    void ResponseOnWriting(bool isWriting);
    void LendKeys();
    void SelectUnreadTab() const;
    void ProcessContainerDrag();
    // how far the tray is moved: 0 while it is open, minus its width while it is closed
    float Shift() const { return m_Slide->GetValue().x; }
    void SetShift(float x) { m_Slide->SetValue({x, 0, 0}); }

    bool mExpanded = false, mContainerIsDragging = false, mWasSwiped = false;
    bool mHasNewReaders = false, mLendsKeys = false;  // see `OnKey`
    float mStartPoint = 0;
    double mSendsSince = 0;
    std::deque<float> mDragSamplePoints;
    // The positions of places on maps. The key is the name that the player sees in the text field, and the value is
    // sent instead of it. The names are kept until the game closes, like the drafts that contain them.
    static inline std::map<std::string, std::string> sNamedPlaces;
    // the field's text before and after `AppendToInputBox` last changed it
    std::string mMessageBeforeEdit, mMessageWithEdit;
    const Ref<DraftField> mDraft = New<DraftField>();
};

void ChatTray::OnCreated() {
    DialogController::OnCreated();
    ChatChannels* chat = ChatChannels::Current();
    if (!chat) return Close();
    chat->AllowIgnoreCommand = m_AllowIgnoreCommand;
    chat->OnTabSelected.Add<&ChatTray::ResponseOnSelected>(this);
    chat->OnSaid.Add<&ChatTray::ResponseOnSaid>(this);
    chat->OnLinesChanged.Add<&ChatTray::FollowReaders>(this);
    chat->Written().OnReturned.Add<&DraftField::ShowAgain>(mDraft.Get());
    m_Tabs->SetStartTab(ToText(chat->CurrentTab().Channel()));
    m_Tabs->OnTabSelectedEvent.Add<&ChatTray::ResponseOnTab>(this);
    m_PlaceMenu->OnChosen.Add<&ChatTray::ResponseOnChosen>(this);
    m_Input->SetCharacterLimit(ChatMessageInfo::MAX_CHARACTERS);
    m_Input->OnSelected.Add<&ChatTray::ResponseOnWriting>(this);
    mDraft->Begin(*m_Input);
    FollowReaders();
    if (const auto features = FindInBase<GameFeatureController>())
        features->OnFlagChanged.Add<&ChatTray::ResponseOnFlag>(this);
    doors::Chat::IsOpen.Set<&ChatTray::IsExpanded>(this);
    doors::Chat::Close.Set<&ChatTray::Shut>(this);
    doors::Chat::ShareObject.Set<&ChatTray::SetHyperlink>(this);
    doors::Chat::Write.Set<&ChatTray::AppendToInputBox>(this);
    doors::Chat::ShareReplay.Set<&ChatTray::SendBattleReplay>(this);
    FitToScreen();
}

// ---- Opening and closing the tray ----

void ChatTray::FitToScreen() {
    constexpr float PART_OF_SCREEN = 0.235f, ADDED_WIDTH = 149;
    const auto* screen = Object().Get<InterfaceElement>();
    const Vector2 size = screen->LocalRect().Size();
    const int width = ToInt(size.x * PART_OF_SCREEN + ADDED_WIDTH), height = ToInt(size.y);
    if (width == m_Body->Width() && height == m_Body->Height()) return;
    m_Body->SetSize(width, height);
    m_Slide->SetEnabled(false);
    SetShift(mExpanded ? 0 : static_cast<float>(-width));
}

void ChatTray::OpenCloseChatTray(bool open) {
    constexpr float SECONDS = 0.22f;
    if (std::exchange(mExpanded, open) == open) return;
    if (!open) MisclickGuard::NoteClosed();
    // closes the context menu, which would cover the chat
    if (open && doors::Hud::IsContextMenuOpen()) doors::Hud::SelectObject(nullptr);
    if (m_Content) m_Content->SetActive(true);
    m_Slide->PlayTo({open ? 0 : static_cast<float>(-m_Body->Width()), 0, 0}, SECONDS);
    m_Preview->SetTrayOpen(open);
    AudioEngine::PlayBank(open ? "uislidechatout" : "uislidechatin");
    if (open) m_Column->GoToNewest();
    if (open || Pointer::Shared().Focused() == &Object()) Pointer::Shared().SetFocus(open ? &Object() : nullptr);
    else m_Input->SetSelected(false);
    m_PlaceMenu->Hide();
    if (m_DragIcon) m_DragIcon->SetActive(false);  // the player may have been dragging it while the tray closed
    if (ChatChannels* chat = ChatChannels::Current()) chat->SetOpen(open);
}

// The player wants to read the new lines when the tray opens.
void ChatTray::SelectUnreadTab() const {
    if (ChatChannels* chat = mExpanded ? nullptr : ChatChannels::Current()) chat->SelectUnreadTab();
}

void ChatTray::OnExpandClick() {
    if (std::exchange(mWasSwiped, false)) return;
    SelectUnreadTab();
    OpenCloseChatTray(!mExpanded);
}

void ChatTray::OnTrayButtonDown() {
    mContainerIsDragging = true;
    mWasSwiped = false;
    mStartPoint = Pointer::Shared().WorldPosition().x;
    mDragSamplePoints = {mStartPoint};
}

void ChatTray::ProcessContainerDrag() {
    constexpr size_t SAMPLES = 10;
    constexpr float BEGINS = 8;
    const float finger = Pointer::Shared().WorldPosition().x, x = Shift() + finger - mStartPoint;
    mDragSamplePoints.push_back(finger);
    if (mDragSamplePoints.size() > SAMPLES) mDragSamplePoints.pop_front();
    // a finger also moves a little during a tap
    if (!mWasSwiped && std::abs(finger - mStartPoint) < BEGINS) return;
    if (!std::exchange(mWasSwiped, true)) SelectUnreadTab();
    if (x > 0 || x < static_cast<float>(-m_Body->Width())) return;
    m_Slide->SetEnabled(false);
    if (m_Content) m_Content->SetActive(true);
    SetShift(x);
    mStartPoint = finger;
}

// After a quick swipe the tray moves in that direction, and otherwise to the nearer position.
void ChatTray::OnTrayButtonUp() {
    constexpr float QUICK = 50;
    if (!std::exchange(mContainerIsDragging, false) || !mWasSwiped) return;
    const float way = mDragSamplePoints.back() - mDragSamplePoints.front();
    const bool isNearOpen = Shift() > static_cast<float>(-m_Body->Width()) / 2;
    const bool open = std::abs(way) > QUICK ? way > 0 : isNearOpen;
    mExpanded = !open;  // `OpenCloseChatTray` only moves the tray if `mExpanded` changes
    OpenCloseChatTray(open);
}

void ChatTray::OnFrame() {
    if (mContainerIsDragging) ProcessContainerDrag();
    else FitToScreen();
    LendKeys();
    const bool isShut = !mExpanded && !mContainerIsDragging && !m_Slide->IsEnabled();
    if (m_Content) m_Content->SetActive(!isShut);
    ChatChannels::ShowInTree("hasText", !m_Input->GetValue().empty());
    ChatChannels::ShowInTree("isSending", IsSending());
}

// Whether the server takes longer than usual to confirm a line. The field then shows that it is being sent.
bool ChatTray::IsSending() {
    constexpr double NORMAL_SECONDS = 0.5;
    const ChatChannels* chat = ChatChannels::Current();
    const double now = TimeManager::GetTimeSeconds();
    if (!chat || !chat->Written().IsSending(chat->CurrentTab().DraftId())) mSendsSince = now;
    return now - mSendsSince > NORMAL_SECONDS;
}

// ---- Tabs ----

void ChatTray::ResponseOnTab(Tab& tab) {
    ChatChannelType channel;
    if (ChatChannels* chat = ChatChannels::Current(); chat && FromText(tab.mTabId, channel)) chat->SelectTab(channel);
}

void ChatTray::ResponseOnSelected(ChatChannelType channel) {
    m_Tabs->SelectTabByString(ToText(channel));
    m_PlaceMenu->Hide();
    // From now on, other players read what is written in the field. If the player was writing, the field loses the
    // focus, so that they notice this.
    mHasNewReaders = m_Input->IsSelected() && !m_Input->GetValue().empty();
    if (mHasNewReaders) Pointer::Shared().SetFocus(&Object());
    FollowReaders();
}

void ChatTray::ResponseOnFlag(GameFeatureController::Flag flag, int value) {
    ChatChannels* chat = ChatChannels::Current();
    if (chat && flag == GameFeatureController::FLAG_ALLIANCES && value == 0) chat->HideAlliances();
}

void ChatTray::FollowReaders() {
    if (const ChatChannels* chat = ChatChannels::Current()) mDraft->Show(chat->CurrentTab().DraftId());
}

void ChatTray::ResponseOnSaid(ChatChannelType /*channel*/, const ChatMessageInfo& message) {
    // messages that say that a player has come or gone don't count as new lines
    if (mExpanded || message.Player.IsLocalPlayer() || !message.ShouldGroup()) return;
    ChatChannels::ShowInTree("alert", 1);
    if (!m_MainAlertSprite) return;
    m_MainAlertSprite->SetFactor(0);
    m_MainAlertSprite->PlayForward();
}

// ---- Writing ----

// A longer name that begins with `name` doesn't count: "Hela 41,8" isn't found in "Hela 41,87".
static size_t FindPlace(std::string_view text, std::string_view name) {
    size_t at = text.find(name);
    while (at != text.npos && at + name.size() < text.size() && isdigit(text[at + name.size()]))
        at = text.find(name, at + 1);
    return at;
}

void ChatTray::OnTextSubmit() {
    std::string typed = m_Input->GetValue();
    for (const auto& [name, place] : sNamedPlaces)
        if (const size_t at = FindPlace(typed, name); at != typed.npos) typed.replace(at, name.size(), place);
    m_Input->SetValue("");
    mMessageBeforeEdit.clear();
    mMessageWithEdit.clear();
    m_PlaceMenu->Hide();
    if (ChatChannels* chat = ChatChannels::Current()) chat->Submit(typed);
    m_Column->GoToNewest();
    mHasNewReaders = false;
}

// Called if the player's last tap was on the chat, but not on its field, for example on "Send". What they type then is
// meant for the field, too, and must not give orders to fleets and ships.
void ChatTray::OnKey() {
    if (!mExpanded) return Pointer::Shared().SetFocus(nullptr);
    const KeyEvent& key = Pointer::Shared().Key();
    if (key.Key == KeyCode::ESCAPE) return Shut();
    const bool isReturn = key.Key == KeyCode::RETURN && Input::Shared().WasKeyPressed(key.Key);
    if (mHasNewReaders || (key.Text.empty() && !isReturn)) return;  // such as a key for the volume
    if (isReturn && MisclickGuard::HasReturnKeyJustClosed()) return;
    m_Input->SetSelected(true);
    m_Input->OnKey();
}

// The field loses the focus when a dialog hides the chat. What the player types after that dialog is still for the
// chat.
void ChatTray::ResponseOnWriting(bool isWriting) {
    if (isWriting) mHasNewReaders = false;
    if (!isWriting && !m_Input->IsRunning()) mLendsKeys = true;
}

// A dialog in front of the chat gets the keys until it closes.
void ChatTray::LendKeys() {
    Pointer& pointer = Pointer::Shared();
    const bool isCovered = UIManager::Inst().IsFullScreenDialogOpen();
    if (isCovered && pointer.Focused() == &Object()) {
        pointer.SetFocus(nullptr);
        mLendsKeys = true;
    } else if (!isCovered && std::exchange(mLendsKeys, false) && mExpanded && !pointer.Focused())
        pointer.SetFocus(&Object());
}

// Adds a text to the field. If the last text that was added is still unchanged, the new one replaces it.
void ChatTray::AppendToInputBox(std::string_view text) {
    const std::string& now = m_Input->GetValue();
    if (now != mMessageWithEdit || now.empty()) mMessageBeforeEdit = now;
    const bool isApart = mMessageBeforeEdit.empty() || mMessageBeforeEdit.ends_with(' ');
    m_Input->SetValue(mMessageBeforeEdit + (isApart ? "" : " ") + std::string(text));
    mMessageWithEdit = m_Input->GetValue();
    OpenCloseChatTray(true);
}

// The server gets the map's number and the position instead of the name.
void ChatTray::SetHyperlink(const ObjectController* target, std::string_view place) {
    const std::string name = MapNames::PlaceOf(place);
    if (!name.empty()) sNamedPlaces[name] = place;
    AppendToInputBox(name.empty() ? place : name);
    m_PlaceMenu->ShowContext(place, target);
}

// The place's name was added to the text field when the player picked the place. It is removed again, and only the
// player's own text stays.
void ChatTray::ResponseOnChosen(const PresetMessage& preset) {
    if (m_Input->GetValue() == mMessageWithEdit) m_Input->SetValue(mMessageBeforeEdit);
    if (ChatChannels* chat = ChatChannels::Current()) chat->Send(JsonMessages::Write(preset));
    m_Column->GoToNewest();
}

void ChatTray::OnMessagingPress() {
    if (Context::Root().GetValueOrElse("instances.messaging.suspendTimer.rem", 0.0f) <= 0)
        return PeopleInitData::Open("messages", "");
    doors::Popups::Add({.Tag = "privatemessagingpopup",
        .Title = "[/s.dialog_nesmiss_title]",
        .Message = "[/s.private_msg_player_suspended]"});
}

// ---- Dragging a place into the chat ----

// A tap on the icon offers ready-made lines about the player's own base.
void ChatTray::OnDragIconPressed() { m_PlaceMenu->ShowGenericResponses(doors::Maps::HomeClientCoords()); }

void ChatTray::OnDragIconTaken() {
    if (!Pointer::Shared().CanDragAway()) return;
    m_PlaceMenu->Hide();
    if (m_DragIcon) m_DragIcon->SetActive(true);
    OnDragIconMoved();
}

void ChatTray::OnDragIconMoved() {
    constexpr float ABOVE_FINGER = 24;
    if (m_DragIcon) m_DragIcon->SetPosition({Pointer::Shared().WorldPosition() + Vector2(0, ABOVE_FINGER), 0});
}

void ChatTray::OnDragIconDropped() {
    if (m_DragIcon) m_DragIcon->SetActive(false);
    const Vector2 finger = Pointer::Shared().Position();
    // the finger is over the head-up display, not over the map
    if (HitArea::FindAt(Vector3(Pointer::Shared().WorldPosition(), 0))) return;
    if (const Ref<CombatController> battle = doors::RootView::Combat()) {
        const std::string place = doors::Views::BattlePlace();
        // other players can't go to a replay or to a battle of a campaign
        if (place.empty()) return OnDragIconPressed();
        return m_PlaceMenu->ShowCombatContext(place, *battle);
    }
    auto* entity = dynamic_cast<ControlledEntity*>(EntityManager::Inst().EntityRoot()->FindAt(finger));
    const ObjectController* target = entity ? entity->Controller() : nullptr;
    MetaView* map = MetaView::Current();
    if (const auto* onMap = dynamic_cast<const MetaObjectController*>(target))
        return SetHyperlink(target, onMap->ChatCoordinateString());
    if (!map) return SetHyperlink(target, doors::Maps::HomeClientCoords());
    const MapGeometry& geometry = map->ShownController().Geometry();
    const Vector2 place = map->ScreenToGamePos(finger, map->GameCamera());
    if (!geometry.Contains(place)) return;
    const Vector2 shown = geometry.ToUserCoord(place);
    SetHyperlink(
        nullptr, FillPlaceholders("{0},{1},{2}", map->ShownController().MapId(), ToInt(shown.x), ToInt(shown.y)));
}

// ---- Shared battles ----

void ChatTray::SendBattleReplay(std::string_view opponent, std::string_view battle, std::string_view fighter) {
    ChatChannels* chat = ChatChannels::Current();
    if (!chat) return;
    chat->SelectConnectedTab();
    std::string tab = "[/s.chat_tab_";
    AppendLower(tab, ToText(chat->CurrentTab().Channel()));
    doors::Popups::Ask({.Tag = "confirmpostreplaytochat",
                           .Title = "[/s.replay_share:U]",
                           .Message = Context::Filled("[/s.dialog_postreplaytochatconfirm_value]", {tab + "]"}),
                           .Buttons = {{"[/s.replay_share]", "yes"}, popups::CANCEL}},
        Call::Make<&ChatTray::PostReplay>(this, std::string(chat->CurrentTab().ChannelInfo().ChId),
            std::string(opponent), std::string(battle), std::string(fighter)));
}

// `channel` is the one in the question. If the player has been removed from it meanwhile, the question is asked again,
// since other people would see the battle.
void ChatTray::PostReplay(
    std::string_view channel, std::string_view opponent, std::string_view battle, std::string_view fighter) {
    ChatChannels* chat = ChatChannels::Current();
    if (chat && chat->CurrentTab().ChannelInfo().ChId != channel) return SendBattleReplay(opponent, battle, fighter);
    UIManager::Inst().CloseAll(UIManager::IncludingHUD::NO);  // the report would cover the chat
    OpenCloseChatTray(true);
    if (chat) chat->Send(JsonMessages::WriteReplay(opponent, battle, fighter));
}

DESCRIBE(ChatTray)

}  // namespace qd
