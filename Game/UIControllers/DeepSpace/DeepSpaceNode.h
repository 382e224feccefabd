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

// How a sector looks on the chart.
struct SectorLook {
    DESCRIBED_RECORD(SectorLook)
    // such as "SECTOR_700"; if empty, the look is used for all sectors that have none of their own
    FIELD(std::string, Theme);
    FIELD(Ref<Texture>, Picture);
    FIELD(float, Size) = 84;
    FIELD(float, Disc) = 1;  // the share of the picture's width that the sector itself takes up; the rest is its light
    FIELD(ThemeColor, Light) = Color::WHITE;  // the colour of the light around it
    DESCRIBED_END
};

// A sector on the star chart, or the player's home. Its template reads the rules and names from the data tree.
class DeepSpaceNode : public ZelBehaviour {
    DESCRIBED(DeepSpaceNode, ZelBehaviour)
public:
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, m_Path);
    REQUIRED_FIELD(WeakRef<TextureWidget>, m_Picture);
    REQUIRED_FIELD(WeakRef<Sprite>, m_Light);
    REQUIRED_FIELD(WeakRef<Widget>, m_Words);  // the parent of these labels
    REQUIRED_FIELD(WeakRef<Label>, m_Name);
    REQUIRED_FIELD(WeakRef<Label>, m_Until);
    REQUIRED_FIELD(WeakRef<Widget>, m_Marks);  // the parent of the rules and fleets; visible only on the whole chart
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Rules);   // the signs of the rules are its children
    REQUIRED_FIELD(WeakRef<LayoutTable>, m_Fleets);  // above the sector, or beside it
    REQUIRED_FIELD(WeakRef<Widget>, m_Touch);        // the area that can be tapped to select the sector
    REQUIRED_FIELD(WeakRef<Sprite>, m_Arcs);    // shown around the sector whose map is open, or that is zoomed in on
    REQUIRED_FIELD(WeakRef<Widget>, m_Dashes);  // shown if the selected fleet's flagship can jump there
    FIELD(TemplateRef, m_Fleet);                // the template for each fleet in this sector
    FIELD(TemplateRef, m_ComingFleet);
    METHOD(SelectNode);
    DESCRIBED_END

    void Init(DeepSpacePanel& panel, int id, const SectorLook& look);
    void SetLarger(float factor);  // the sectors are larger if there are only a few of them
    int Id() const { return mId; }
    Vector2 Place() const { return Vector2(Object().LocalPosition()); }
    void SetPlace(Vector2 place);
    // `near` grows from 0 to 1 while the view zooms in on this sector, and `dim` while it zooms in on another one.
    // `scale` is the present size of the chart. If `hasRoom` is false, the names fade out as `dim` grows.
    void ShowAs(float near, float dim, float scale, bool hasRoom = true);
    Rect Names() const;  // the area of its names on the chart, or empty if they are hidden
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
    float mLarger = 0, mSize = 0, mNear = 0;  // `mSize` is the diameter of the disc
    bool mIsViewed = false;
    std::string mShownFleets;
};

// The line from a sector to the next one on the way to the player's home.
class DeepSpaceLink : public ZelBehaviour {
    DESCRIBED(DeepSpaceLink, ZelBehaviour)
public:
    REQUIRED_FIELD(WeakRef<Sprite>, m_Line);
    REQUIRED_FIELD(WeakRef<Sprite>, m_Glow);  // shown if the line is part of the way home that is highlighted
    DESCRIBED_END

    void Join(const DeepSpaceNode& first, const DeepSpaceNode& second);
    void SetLit(bool isLit);
    void SetAlpha(float alpha);
};

}  // namespace qd
