#pragma once
#include "Game/UIControllers/Chat/ChatRow.h"
#include "Platform/Templates/Template.h"

namespace qd {

class ScrollView;

// The lines of the selected tab, with the newest at the bottom. If the player has scrolled to the end, the list follows
// new lines. Otherwise it doesn't move. Rows that are no longer needed are used again.
class ChatColumn : public Component {
    DESCRIBED(ChatColumn, Component)
    REQUIRED_FIELD(WeakRef<ScrollView>, m_View);
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Rows);  // rows are placed from its upper left corner
    FIELD(TemplateRef, m_RowTemplate);
    FIELD(Vector2, m_Margin) = Vector2(20, 12);
    FIELD(WeakRef<Widget>, m_Character);    // shown at the top while there are few lines
    FIELD(WeakRef<SceneObject>, m_Advice);  // says which players read this channel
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
    // `mRows`: the visible rows from top to bottom; `mSpare`: rows to be used again
    std::vector<WeakRef<ChatRow>> mRows, mSpare;
    WeakRef<ChatRow> mLast;  // the newest row at the last layout; `mEnd` is its lower end
    float mEnd = 0;
    int mWidth = 0;
    bool mIsChanged = true, mGoesToNewest = true;
};

}  // namespace qd
