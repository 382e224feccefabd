#pragma once
#include "Lib/Engine/Components/Binding/ContextBindComponent.h"
#include "Lib/Engine/Components/Table/DynamicZelTableComponent.h"
#include "Lib/Engine/Components/Values/Labels.h"
#include "Platform/Widgets/Sprite.h"

namespace qd {

class ObjectController;

// A list of the player's bookmarks with the latest first. `m_Shows` says which ones: places on maps, kinds of fleets,
// or players who have attacked the player.
class BookmarkList : public ZelBehaviour {
    DESCRIBED(BookmarkList, ZelBehaviour)
public:
    enum class Kind { PLACES, FLEETS, ATTACKERS };
    REQUIRED_FIELD(WeakRef<DynamicZelTableComponent>, m_List);
    FIELD(Kind, m_Shows) = Kind::PLACES;
    DESCRIBED_END
    static std::vector<std::string> PathsOf(Kind kind);
protected:
    void OnCreated() override;
    void OnFrame() override;
private:
    void MarkStale() { mIsStale = true; }
    bool mIsStale = true;
};

class BookmarkItem : public ContextBindComponent {
    DESCRIBED(BookmarkItem, ContextBindComponent)
public:
    REQUIRED_FIELD(WeakRef<Label>, m_Title);
    REQUIRED_FIELD(WeakRef<Label>, m_Text);
    REQUIRED_FIELD(WeakRef<Sprite>, m_Picture);
    REQUIRED_FIELD(WeakRef<Widget>, m_Mark);
    REQUIRED_FIELD(WeakRef<Widget>, m_Flag);
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Edit);
    // opens the report of the battle; only in rows for attackers
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Report);
    METHOD(OnBookmarkPress);
    METHOD(OnEditPressed);
    METHOD(OnReportPressed);
    DESCRIBED_END
    void OnBookmarkPress();
    void OnEditPressed();
    void OnReportPressed();
protected:
    std::string_view GetBindString() override { return "[name][flag][clientPos][attackCount]"; }
    void UpdateValue(Context& context) override;
private:
    std::string mId;
};

std::string_view ColorOfFlag(int flag);

}  // namespace qd
