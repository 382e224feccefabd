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
    FIELD(std::string, Theme);  // "SECTOR_700"; empty: for all sectors without a look of their own
    FIELD(Ref<Texture>, Picture);
    FIELD(float, Size) = 84;
    FIELD(float, Disc) = 1;                   // how much of the picture's width the sector takes, the rest is light
    FIELD(ThemeColor, Light) = Color::WHITE;  // the colour of the light around it
    DESCRIBED_END
};

// A sector on the star chart, or the player's home. Its rules and names come from the data tree by its template.
class DeepSpaceNode : public ZelBehaviour {
    DESCRIBED(DeepSpaceNode, ZelBehaviour)
public:
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, m_Path);
    REQUIRED_FIELD(WeakRef<TextureWidget>, m_Picture);
    REQUIRED_FIELD(WeakRef<Sprite>, m_Light);
    REQUIRED_FIELD(WeakRef<Widget>, m_Words);  // holds its names:
    REQUIRED_FIELD(WeakRef<Label>, m_Name);
    REQUIRED_FIELD(WeakRef<Label>, m_Until);
    REQUIRED_FIELD(WeakRef<Widget>, m_Marks);        // rules and fleets, shown only on the whole chart
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Rules);   // its children, the signs of the rules, stand around the sector
    REQUIRED_FIELD(WeakRef<LayoutTable>, m_Fleets);  // above the sector, or beside it
    REQUIRED_FIELD(WeakRef<Widget>, m_Touch);        // a tap here selects the sector
    REQUIRED_FIELD(WeakRef<Sprite>, m_Arcs);         // around the sector whose map is open, or that is zoomed in on
    REQUIRED_FIELD(WeakRef<Widget>, m_Dashes);       // shown if the chosen flagship can jump there
    FIELD(TemplateRef, m_Fleet);                     // for a fleet that is there
    FIELD(TemplateRef, m_ComingFleet);
    METHOD(SelectNode);
    DESCRIBED_END

    void Init(DeepSpacePanel& panel, int id, const SectorLook& look);
    void SetLarger(float factor);  // where few sectors have much room, they are larger
    int Id() const { return mId; }
    Vector2 Place() const { return Vector2(Object().LocalPosition()); }
    void SetPlace(Vector2 place);
    // `near` grows from 0 to 1 while the view zooms in on this sector, and `dim` while it zooms in on another one.
    // `scale` is the size of the chart. Unless the sector `hasRoom`, its names fade with `dim`.
    void ShowAs(float near, float dim, float scale, bool hasRoom = true);
    Rect Names() const;  // where its names are on the chart, or empty if they aren't seen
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
    float mLarger = 0, mSize = 0, mNear = 0;  // `mSize` is that of the disc
    bool mIsViewed = false;
    std::string mShownFleets;
};

// The line to the sector through which the way home leads.
class DeepSpaceLink : public ZelBehaviour {
    DESCRIBED(DeepSpaceLink, ZelBehaviour)
public:
    REQUIRED_FIELD(WeakRef<Sprite>, m_Line);
    REQUIRED_FIELD(WeakRef<Sprite>, m_Glow);  // shown if it is a part of the way home
    DESCRIBED_END

    void Join(const DeepSpaceNode& first, const DeepSpaceNode& second);
    void SetLit(bool isLit);
    void SetAlpha(float alpha);
};

}  // namespace qd
