#pragma once
#include "Game/Controllers/Base/Events/SectorConnections.h"
#include "Game/Doors/MapDialogs.h"
#include "Game/UIControllers/DeepSpace/ChartLayout.h"
#include "Game/UIControllers/DeepSpace/DeepSpaceNode.h"
#include "Lib/Engine/UIManagement/DialogController.h"
#include "Platform/Widgets/ScrollView.h"

namespace qd {

// The star chart. It shows the player's home, the sectors around it, and the player's fleets there. A tap on a sector
// zooms in on it, and shows its rules and buttons. Values that the template can't read from the sector are in
// "dialog.deepSpacePanel".
class DeepSpacePanel : public DialogController {
    DESCRIBED(DeepSpacePanel, DialogController)
public:
    REQUIRED_FIELD(WeakRef<ScrollView>, m_View);
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Chart);  // the parent of everything that gets larger when the view zooms in
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Links);
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Nodes);
    // An area around all sectors. It is so large that the player can scroll each sector to the free space between the
    // columns.
    REQUIRED_FIELD(WeakRef<Widget>, m_Room);
    REQUIRED_FIELD(WeakRef<Widget>, m_Side);    // the column with the bookmarks; hidden while the chart is zoomed in
    REQUIRED_FIELD(WeakRef<Widget>, m_Column);  // the column with the details of the sector that is zoomed in on
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, m_Sector);
    FIELD(TemplateRef, m_Node);
    FIELD(TemplateRef, m_Link);
    FIELD(std::vector<SectorLook>, m_Looks);  // how the sectors look; the first entry is for the player's home
    METHOD(Zoomout);
    METHOD(OnWheel);
    METHOD(Track);
    METHOD(ViewSector);
    METHOD(WarpToSector);
    METHOD(ShowLegend);
    METHOD(ShowEventInfo);
    DESCRIBED_END

    void InitDialog(StarChartInitData& record) { mWantedMap = record.MapId; }
    bool GoTo(StarChartInitData& record);
    void SelectNode(DeepSpaceNode& node);
    void Zoomout();
    void OnWheel(float notches);
    void Track();
    void ViewSector();
    void WarpToSector();
    void ShowLegend();
    void ShowEventInfo();
    void BackButtonClose() override { mSelected ? Zoomout() : Close(); }
    int DetailedMapId() const;        // 0 while the whole chart is visible
    static int GetSlotId(int mapId);  // the id of the sector to which a map belongs, or -1 if the map is unknown
protected:
    void OnCreated() override;
    void OnFirstFrame() override;
    void OnFrame() override;
private:
    struct Sector {
        WeakRef<DeepSpaceNode> Node;
        WeakRef<DeepSpaceLink> Link;  // the line towards the home; null for the home itself
        int Parent = 0;
    };
    void MarkStale() { mIsStale = true; }
    void ResponseOnLink(EventSectorLinkData&) { mIsStale = true; }
    void ResponseOnFleet(ProxyFleet&) { mIsStale = true; }
    void ResponseOnWarp(ProxyFleet&, bool) { mIsStale = true; }
    void ResponseOnNewFleet(ProxyFleet& fleet);
    void Refresh();
    float SideWidth() const;
    void UpdateNodes();
    void PlaceLinks() const;
    void UpdateFleets();
    void UpdateMarks();
    void UpdateColumn();
    DeepSpaceNode* Find(int id) const;
    const SectorLook& LookOf(int id) const;
    std::map<int, int> JumpDistances() const;

    // ---- The present view ----

    // The scroll offset at which this sector is in the middle of the free area beside the column.
    Vector2 PlaceFor(const DeepSpaceNode& node, float scale) const;
    void MoveTo(Vector2 place);
    void ShowPart(float part);  // draws a step of the present movement; `part` goes from 0 to 1
    void FitAnew();
    void GoToWanted();

    std::map<int, Sector> mSectors;
    // While the view moves from one sector to another, `mLeaving` is the previous one.
    WeakRef<DeepSpaceNode> mSelected, mLeaving;
    float mTime = 0;  // seconds since the movement began
    bool mIsMoving = false, mIsGoingBack = false, mIsStale = true;
    // `mWhole` is the scroll offset to which the view returns when the player zooms out. `mFrom` is the scroll offset
    // at which the present movement began.
    Vector2 mWhole{}, mFrom{};
    Vector2 mViewSize{};
    int mWantedMap = 0;  // the sector of this map will be selected; 0 if there is none
};

}  // namespace qd
