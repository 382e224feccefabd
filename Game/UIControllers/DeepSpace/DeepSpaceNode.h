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
    FIELD(std::string, Theme);  // "SECTOR_700"; empty: for any that has none of its own
    FIELD(Ref<Texture>, Picture);
    FIELD(float, Size) = 84;
    FIELD(float, Disc) = 1;                   // the sector's part of the picture, the rest is light
    FIELD(ThemeColor, Light) = Color::WHITE;  // around it
    DESCRIBED_END
};

// A sector on the star chart, or the player's home. Its rules and names come from the data tree by its template.
class DeepSpaceNode : public ZelBehaviour {
    DESCRIBED(DeepSpaceNode, ZelBehaviour)
public:
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, m_Path);
    REQUIRED_FIELD(WeakRef<TextureWidget>, m_Picture);
    REQUIRED_FIELD(WeakRef<Sprite>, m_Light);
    REQUIRED_FIELD(WeakRef<Widget>, m_Words);  // its names:
    REQUIRED_FIELD(WeakRef<Label>, m_Name);
    REQUIRED_FIELD(WeakRef<Label>, m_Until);
    REQUIRED_FIELD(WeakRef<Widget>, m_Marks);        // what is only seen from afar: rules and fleets
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Rules);   // whose children stand around it
    REQUIRED_FIELD(WeakRef<LayoutTable>, m_Fleets);  // above it, or beside it
    REQUIRED_FIELD(WeakRef<Widget>, m_Touch);        // where a tap means it
    REQUIRED_FIELD(WeakRef<Sprite>, m_Arcs);         // around the one that is looked at
    REQUIRED_FIELD(WeakRef<Widget>, m_Dashes);       // the chosen flagship can jump there
    FIELD(TemplateRef, m_Fleet);                     // one that is there
    FIELD(TemplateRef, m_ComingFleet);
    METHOD(SelectNode);
    DESCRIBED_END

    void Init(DeepSpacePanel& panel, int id, const SectorLook& look);
    void SetLarger(float factor);  // where few sectors have much room
    int Id() const { return mId; }
    Vector2 Place() const { return Vector2(Object().LocalPosition()); }
    void SetPlace(Vector2 place);
    // `near` goes from 0 for the whole chart to 1 for this one alone, `dim` to 1 for the others then. The chart is
    // `scale` times as large. Without room, its names go then.
    void ShowAs(float near, float dim, float scale, bool hasRoom = true);
    Rect Names() const;  // where they are on the chart; empty while they aren't seen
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
    float mLarger = 0, mSize = 0, mNear = 0;  // the second: of the disc
    bool mIsViewed = false;
    std::string mShownFleets;
};

// The line to the sector through which the way home leads.
class DeepSpaceLink : public ZelBehaviour {
    DESCRIBED(DeepSpaceLink, ZelBehaviour)
public:
    REQUIRED_FIELD(WeakRef<Sprite>, m_Line);
    REQUIRED_FIELD(WeakRef<Sprite>, m_Glow);  // of the way home
    DESCRIBED_END

    void Join(const DeepSpaceNode& first, const DeepSpaceNode& second);
    void SetLit(bool isLit);
    void SetAlpha(float alpha);
};

}  // namespace qd
