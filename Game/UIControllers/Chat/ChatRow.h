#pragma once
#include "Game/Controllers/Social/Chat/ChatTab.h"
#include "Platform/Base/Event.h"
#include "Platform/Scene/Component.h"

namespace qd {

class Label;
class Widget;

// How a line stands among others.
struct ChatRowPlace {
    ChatChannelType Channel = ChatChannelType::Group;
    bool HasHeading = false;         // the speaker's name, once for each block
    bool IsBlockTranslated = false;  // one of the block's lines is a translation
    int Width = 0;
    bool operator==(const ChatRowPlace&) const = default;
};

// The name of a speaker, in the colour of how they stand to the player. For labels.
std::string ColouredName(const ChatPlayerInfo& player, ChatChannelType channel);
// What is said, with the name of a place that it shares.
std::string BodyWithPlace(const ChatMessageInfo& message);

// A line of the chat in its tray: who speaks, what, and what can be done about it. Its parts may be missing.
class ChatRow : public Component {
    DESCRIBED(ChatRow, Component)
    REQUIRED_FIELD(WeakRef<Widget>, m_Root);
    REQUIRED_FIELD(WeakRef<Label>, m_Name);
    REQUIRED_FIELD(WeakRef<Label>, m_Body);
    FIELD(WeakRef<Widget>, m_Band);      // behind private messages
    FIELD(WeakRef<SceneObject>, m_Pin);  // before a place on the map
    FIELD(WeakRef<SceneObject>, m_VIP);  // beside the name
    FIELD(WeakRef<Label>, m_VIPRank);
    FIELD(WeakRef<SceneObject>, m_Translated);  // beside the name
    FIELD(WeakRef<SceneObject>, m_Watch);       // a shared battle
    FIELD(WeakRef<SceneObject>, m_Ignore);      // in lists of players
    FIELD(WeakRef<Label>, m_IgnoreWord);
    METHOD(OnNameClick);
    METHOD(OnBodyClick);
    METHOD(OnTranslatedClick);
    METHOD(OnWatchClick);
    METHOD(OnIgnoreClick);
    DESCRIBED_END
public:
    void Show(ChatLine& line, const ChatRowPlace& place);  // nothing where nothing has changed
    void Refresh();                                        // what depends on how the player stands to others
    void Clear() { mLine = nullptr; }
    const ChatLine* Line() const { return mLine.Get(); }
    float Height() const { return mHeight; }
    float GapAbove() const { return mPlace.HasHeading ? 15 : 2; }
    Event<> OnSwitched;  // the player wants to read it in the other language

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
    ChatRowPlace mPlace;
    std::optional<ChatPlace> mLink;
    size_t mLinkAt = 0;  // in the body
    float mHeight = 0;
};

}  // namespace qd
