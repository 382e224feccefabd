#pragma once
#include "Game/UIControllers/Chat/ChatRow.h"
#include "Platform/Templates/Template.h"

namespace qd {

class ScrollView;

// The lines of the chosen tab, the newest at the lower end. It follows them while the player is there, and stands still
// while they read older ones. Whatever changes, its rows are laid out once, at the end of the frame; they are made as
// they are needed and then used again.
class ChatColumn : public Component {
    DESCRIBED(ChatColumn, Component)
    REQUIRED_FIELD(WeakRef<ScrollView>, m_View);
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Rows);  // rows are placed from its upper left corner
    FIELD(TemplateRef, m_RowTemplate);
    FIELD(Vector2, m_Margin) = Vector2(20, 12);  // left and right of the rows
    FIELD(WeakRef<Widget>, m_Company);           // stands at the top while the lines leave it room
    FIELD(WeakRef<SceneObject>, m_Advice);       // for who is in the channel
    DESCRIBED_END
public:
    void MarkChanged() { mIsChanged = true; }
    void GoToNewest() { mGoesToNewest = mIsChanged = true; }
    const std::vector<WeakRef<ChatRow>>& Rows() const { return mRows; }

protected:
    void OnEnabled() override;
    void OnLateFrame() override;

private:
    void ResponseOnLines(ChatChannelType channel);
    void ResponseOnRelation();
    void DropRowsBefore(const ChatLine* first);
    ChatRow& NextRow();
    int Width() const;
    void Fill();
    void LayOut();
    std::vector<WeakRef<ChatRow>> mRows, mSpare;  // `mRows`: those that are shown, in their order
    WeakRef<ChatRow> mLast;                       // the newest one, and where its lower end is
    float mEnd = 0;
    int mWidth = 0;
    bool mIsChanged = true, mGoesToNewest = true;
};

}  // namespace qd
