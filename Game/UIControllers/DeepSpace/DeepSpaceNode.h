#pragma once
#include "Lib/Core/Components/ZelBehaviour.h"
#include "Lib/Engine/Components/Binding/ContextComponent.h"
#include "Lib/Engine/Components/Values/Labels.h"
#include "Platform/Templates/Template.h"
#include "Platform/Widgets/LayoutTable.h"
#include "Platform/Widgets/Sprite.h"
#include "Platform/Widgets/TextureWidget.h"

namespace qd {

class DeepSpacePanel;
class ProxyFleet;

struct SectorLook {
    DESCRIBED_RECORD(SectorLook)
    // the sector's theme, such as "SECTOR_700"; if empty, this look is for all sectors that have no look of their own
    FIELD(std::string, Theme);
    FIELD(Ref<Texture>, Picture);
    FIELD(float, Size) = 84;
    // the fraction of the picture's width that the sector takes up; the rest is the light around it
    FIELD(float, Disc) = 1;
    FIELD(ThemeColor, Light) = Color::WHITE;
    DESCRIBED_END
};

// A sector on the star chart, or the player's home. The template binds its labels to the data tree.
class DeepSpaceNode : public ZelBehaviour {
    DESCRIBED(DeepSpaceNode, ZelBehaviour)
public:
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, m_Path);
    REQUIRED_FIELD(WeakRef<TextureWidget>, m_Picture);
    REQUIRED_FIELD(WeakRef<Sprite>, m_Light);
    REQUIRED_FIELD(WeakRef<Widget>, m_Labels);
    REQUIRED_FIELD(WeakRef<Label>, m_Name);
    REQUIRED_FIELD(WeakRef<Label>, m_Until);
    // the parent of the signs for rules and fleets; hidden while the chart is zoomed in
    REQUIRED_FIELD(WeakRef<Widget>, m_Marks);
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Rules);
    REQUIRED_FIELD(WeakRef<LayoutTable>, m_Fleets);  // above the sector, or beside it
    REQUIRED_FIELD(WeakRef<Widget>, m_TapArea);      // a tap on this area selects the sector
    // shown around a sector if its map is open, or if the chart is zoomed in on it
    REQUIRED_FIELD(WeakRef<Sprite>, m_Arcs);
    REQUIRED_FIELD(WeakRef<Widget>, m_Dashes);  // shown if the flagship of the selected fleet can jump to this sector
    FIELD(TemplateRef, m_Fleet);
    FIELD(TemplateRef, m_ComingFleet);
    METHOD(SelectNode);
    DESCRIBED_END

    void Init(DeepSpacePanel& panel, int id, const SectorLook& look);
    void SetLarger(float factor);
    int Id() const { return mId; }
    Vector2 Place() const { return Vector2(Object().LocalPosition()); }
    void SetPlace(Vector2 place);
    // Draws the sector while the chart zooms in or out:
    // - `zoomedIn` grows from 0 to 1 if the chart zooms in on this sector
    // - `dimmed` grows from 0 to 1 if the chart zooms in on another sector
    // - `scale` is the present size of the chart
    // - `hasRoom` is false if the sector's name would extend beyond the screen; the name then fades out
    void SetZoom(float zoomedIn, float dimmed, float scale, bool hasRoom = true);
    Rect Names() const;  // the area of the sector's names on the chart, or empty if they are hidden
    void ShowMarks(bool isViewed, bool isInJumpRange);
    void ShowFleets(const std::vector<Ref<ProxyFleet>>& here, const std::vector<Ref<ProxyFleet>>& coming);
    void SelectNode();
protected:
    void OnFrame() override;
private:
    void PlaceFleets() const;
    void PlaceRules() const;
    WeakRef<DeepSpacePanel> mPanel;
    int mId = 0;
    SectorLook mLook;
    float mLarger = 0, mSize = 0, mZoomedIn = 0;  // `mSize` is the sector's diameter without the light around it
    bool mIsViewed = false;
    std::string mShownFleets;
};

// The line from a sector to the next sector on the way to the player's home.
class DeepSpaceLink : public ZelBehaviour {
    DESCRIBED(DeepSpaceLink, ZelBehaviour)
public:
    REQUIRED_FIELD(WeakRef<Sprite>, m_Line);
    // shown while the chart highlights the way home and this line is part of it
    REQUIRED_FIELD(WeakRef<Sprite>, m_Glow);
    DESCRIBED_END

    void Join(const DeepSpaceNode& first, const DeepSpaceNode& second);
    void SetLit(bool isLit);
    void SetAlpha(float alpha);
};

}  // namespace qd
