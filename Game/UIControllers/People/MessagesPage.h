#pragma once
#include "Game/UIControllers/Common/DetailPane.h"
#include "Game/UIControllers/Common/DraftField.h"
#include "Game/UIControllers/Common/WaitForAnswer.h"
#include "Platform/Widgets/InputField.h"
#include "Platform/Widgets/Label.h"
#include "Platform/Widgets/ScrollView.h"

namespace qd {

class PrivateConversation;
struct PrivateMessage;

// One message. Messages of the game are in the middle. If several messages were sent shortly after each other, only the
// last one shows the time. A tap switches between a translation and the original text.
class MessageRow : public ZelBehaviour {
    DESCRIBED(MessageRow, ZelBehaviour)
    REQUIRED_FIELD(WeakRef<Widget>, m_Bubble);
    REQUIRED_FIELD(WeakRef<Label>, m_Text);
    REQUIRED_FIELD(WeakRef<Label>, m_Time);
    METHOD(OnTextClicked);
    DESCRIBED_END
public:
    enum class Time { HIDDEN, SHOWN, NOT_YET };  // `NOT_YET`: the message is still being sent
    void Show(const PrivateMessage& message, Time time);
    void OnTextClicked();
private:
    void LayOut(std::string_view text);
    // The text that is visible, and the text that replaces it after a tap: the original and its translation. `mOther`
    // is empty if there is no translation.
    std::string mShown, mOther;
    bool mIsOwn = false, mIsOfGame = false, mHasTime = false;
};

// The conversation that is selected in the list, with a field in which the player answers.
class MessagesConversation : public DetailPane {
    DESCRIBED(MessagesConversation, DetailPane)
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Rows);
    REQUIRED_FIELD(WeakRef<ScrollView>, m_ScrollView);
    REQUIRED_FIELD(WeakRef<InputField>, m_Input);
    REQUIRED_FIELD(WeakRef<DynamicZelTableComponent>, m_List);
    REQUIRED_FIELD(WeakRef<WaitForAnswer>, m_Waiting);
    FIELD(TemplateRef, m_RowTemplate);
    METHOD(OnSendClick);
    METHOD(OnAcceptClick);
    METHOD(OnDeleteClick);
    METHOD(OnBlockClick);
    METHOD(OnProfileClick);
    DESCRIBED_END
public:
    void OnItemSelected(const Value& item, std::string_view path) override;
    void OnListChanged(DynamicZelTableComponent& list) override;
    void OnSendClick();
    void OnAcceptClick();
    void OnDeleteClick();
    void OnBlockClick();
    void OnProfileClick();
protected:
    void OnCreated() override;
    void OnEnabled() override;
    void OnFrame() override;
private:
    // several messages may arrive in a frame, so `OnFrame` updates the list once
    void ResponseOnChanged() { mIsStale = true; }
    void Request();
    void ShowMessages();
    std::vector<PrivateMessage> Sent() const;
    bool IsOver() const;
    bool ChooseWanted();
    static bool IsBeginning();
    void FollowBeginning();
    WeakRef<PrivateConversation> mConversation;
    const Ref<DraftField> mDraft = New<DraftField>();
    bool mIsStale = false, mIsBeginning = false, mIsKept = false, mHasText = false, mWaits = false;
    int mWidth = 0;
};

}  // namespace qd
