#include "Game/UIControllers/Chat/ChatPreview.h"
#include "Game/Controllers/Social/Chat/ChatChannels.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/ViewType.h"
#include "Game/UIControllers/Chat/ChatRow.h"
#include "Lib/Engine/ClientSettings/ClientSettingsManager.h"
#include "Lib/Engine/GameData/Context.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Scene/World.h"
#include "Platform/Text/Bidi.h"
#include "Platform/Widgets/Label.h"

namespace qd {

DESCRIBE(ChatPreview)

void ChatPreview::OnEnabled() {
    mLeft.assign(m_Lines.size(), 0);
    for (const WeakRef<Label>& line : m_Lines) line->Object().SetActive(false);
    if (ChatChannels* chat = ChatChannels::Current()) chat->OnSaid.Add<&ChatPreview::AddFloatingMessage>(this);
}

bool ChatPreview::MayBeSeen() const {
    const IToastDialog* toast = UIManager::Inst().CurrentToast();
    // the message about a finished battle shows a ship in the place where the lines of the chat would be
    const bool isVictory = toast && toast->DialogTag == "BattleToast";
    return !mIsTrayOpen && !isVictory && KindOf(doors::RootView::CurrentViewType()).Display != DisplayMode::BATTLE
        && !doors::RootView::BaseInCombat() && !doors::RootView::RanScriptWithin(0)
        && ClientSettingsManager::Inst().GetSettingOrElse("interface.floatingchat", true);
}

void ChatPreview::SetTrayOpen(bool isOpen) {
    mIsTrayOpen = isOpen;
    if (isOpen) std::ranges::fill(mLeft, 0);
}

void ChatPreview::AddFloatingMessage(ChatChannelType channel, const ChatMessageInfo& message) {
    if (!MayBeSeen() || message.Player.IsLocalPlayer() || m_Lines.empty()) return;
    std::ranges::rotate(m_Lines, m_Lines.begin() + 1);
    std::ranges::rotate(mLeft, mLeft.begin() + 1);
    Label& line = *m_Lines.back();
    // the text of a shared battle already says who has fought
    const bool isBattle = message.MessageType == ChatMessageType::BattleReplay,
               isPrivate = message.Has(ChatMessageAttribute::Private),
               hasName = message.ShouldGroup() && (isPrivate || !message.Has(ChatMessageAttribute::Announcement));
    const std::string toYou = isPrivate ? Context::Root().Process("[/s.chat_to_you]") + " " : "";
    std::string speaker = hasName ? ColouredName(message.Player, channel) + " " + toYou : "";
    if (isBattle) speaker = Context::Root().Process("[/s.chat_shared_replay]") + " ";
    line.SetText(speaker + BidiIsolated(BodyWithPlace(message)));
    line.Object().SetActive(true);
    mLeft.back() = m_FloatingRowFadeTime;
    UpdateFloatingRowPositions();
}

void ChatPreview::UpdateFloatingRowPositions() {
    float y = 0;
    for (const WeakRef<Label>& line : m_Lines) {
        if (!line->Object().IsActive()) continue;
        line->Object().SetLocalPosition({0, y, 0});
        y -= static_cast<float>(line->Height()) + m_FloatingRowSeparation;
    }
}

void ChatPreview::OnFrame() {
    constexpr float FADE = 0.5f;  // seconds
    // A menu may be in the same place. The lines wait until it closes.
    const bool isMenuOpen = doors::Hud::IsContextMenuOpen();
    const float passed = isMenuOpen ? 0 : static_cast<float>(World::Current().FrameTime());
    for (size_t i = 0; i < m_Lines.size(); ++i) {
        SceneObject& object = m_Lines[i]->Object();
        if (!object.IsActive()) continue;
        mLeft[i] = MayBeSeen() ? mLeft[i] - passed : 0;
        m_Lines[i]->SetAlpha(isMenuOpen ? 0 : std::clamp(mLeft[i] / FADE, 0.0f, 1.0f));
        if (mLeft[i] > 0) continue;
        object.SetActive(false);
        UpdateFloatingRowPositions();
    }
}

}  // namespace qd
