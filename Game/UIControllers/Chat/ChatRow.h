#pragma once
#include "Game/Controllers/Social/Chat/ChatTab.h"
#include "Platform/Base/Event.h"
#include "Platform/Scene/Component.h"

namespace qd {

class Label;
class Widget;

// What a chat row shows depends on its channel and on the rows around it.
struct ChatRowOptions {
    ChatChannelType Channel = ChatChannelType::Group;
    // whether the row shows the speaker's name, as it is the first of several lines by the same speaker
    bool HasHeading = false;
    bool IsBlockTranslated = false;  // at least one line of the block is a translation
    int Width = 0;
    bool operator==(const ChatRowOptions&) const = default;
};

// A speaker's name as text for a label. Its colour shows the speaker's relation to the player.
std::string ColouredName(const ChatPlayerInfo& player, ChatChannelType channel);
// The text of a message, with the name of the place that it shares, if any.
std::string BodyWithPlace(const ChatMessageInfo& message);

// One line of the chat: the speaker, the text, and buttons such as the one that plays a shared battle.
class ChatRow : public Component {
    DESCRIBED(ChatRow, Component)
    REQUIRED_FIELD(WeakRef<Widget>, m_Root);
    REQUIRED_FIELD(WeakRef<Label>, m_Name);
    REQUIRED_FIELD(WeakRef<Label>, m_Body);
    FIELD(WeakRef<Widget>, m_Band);      // the background for private messages
    FIELD(WeakRef<SceneObject>, m_Pin);  // a picture of a pin, shown in front of the name of a place on the map
    FIELD(WeakRef<SceneObject>, m_VIP);
    FIELD(WeakRef<Label>, m_VIPRank);
    FIELD(WeakRef<SceneObject>, m_Translated);
    FIELD(WeakRef<SceneObject>, m_Watch);
    // the button to ignore a player; only in lists of players
    FIELD(WeakRef<SceneObject>, m_Ignore);
    FIELD(WeakRef<Label>, m_IgnoreWord);
    METHOD(OnNameClick);
    METHOD(OnBodyClick);
    METHOD(OnTranslatedClick);
    METHOD(OnWatchClick);
    METHOD(OnIgnoreClick);
    DESCRIBED_END
public:
    void Show(ChatLine& line, const ChatRowOptions& options);
    // updates what depends on the relation between the player and the speaker, such as the colour of the name
    void Refresh();
    void Clear() { mLine = nullptr; }
    const ChatLine* Line() const { return mLine.Get(); }
    float Height() const { return mHeight; }
    float GapAbove() const { return mOptions.HasHeading ? 15 : 2; }
    // the player has switched between the translation and the original line
    Event<> OnSwitched;

    void OnNameClick();
    void OnBodyClick();
    void OnTranslatedClick();
    void OnWatchClick();
    void OnIgnoreClick();
private:
    const ChatMessageInfo& Message() const { return mLine->Shown(); }
    std::string BodyText();
    void ShowHeading();
    void ShowMarks();
    void LayOut();
    Ref<ChatLine> mLine;
    const ChatMessageInfo* mShown = nullptr;
    ChatRowOptions mOptions;
    std::optional<ChatCoordinates> mLink;
    size_t mLinkAt = 0;
    float mHeight = 0;
};

}  // namespace qd
