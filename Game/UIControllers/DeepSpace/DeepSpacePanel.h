#pragma once
#include "Game/Controllers/Base/Events/SectorTree.h"
#include "Game/Doors/MapDialogs.h"
#include "Game/UIControllers/DeepSpace/ChartLayout.h"
#include "Game/UIControllers/DeepSpace/DeepSpaceNode.h"
#include "Lib/Engine/UIManagement/DialogController.h"
#include "Platform/Widgets/ScrollView.h"

namespace qd {

// The star chart: the player's home and the sectors around it, with the fleets that are there. The player drags it. A
// tap on a sector zooms in on it, and shows its rules and what can be done. What its template can't read from a
// sector is at "dialog.deepSpacePanel".
class DeepSpacePanel : public DialogController {
    DESCRIBED(DeepSpacePanel, DialogController)
public:
    REQUIRED_FIELD(WeakRef<ScrollView>, m_View);
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Chart);  // all that zooming makes larger
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Links);
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Nodes);
    // Lies around all sectors, so that they can be scrolled out from behind the columns.
    REQUIRED_FIELD(WeakRef<Widget>, m_Room);
    REQUIRED_FIELD(WeakRef<Widget>, m_Side);                  // the column beside the whole chart, with the bookmarks
    REQUIRED_FIELD(WeakRef<Widget>, m_Column);                // the column beside a sector that is zoomed in on
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, m_Sector);  // leads to the sector that is zoomed in on
    FIELD(TemplateRef, m_Node);
    FIELD(TemplateRef, m_Link);
    FIELD(std::vector<SectorLook>, m_Looks);  // the first one is that of the home
    METHOD(Zoomout);
    METHOD(OnWheel);
    METHOD(Track);
    METHOD(ViewSector);
    METHOD(WarpToSector);
    METHOD(ShowLegend);
    METHOD(ShowEventInfo);
    DESCRIBED_END

    void InitDialog(DeepSpaceInitData& record) { mWantedMap = record.MapId; }
    bool GoTo(DeepSpaceInitData& record);
    void SelectNode(DeepSpaceNode& node);
    void Zoomout();
    void OnWheel(float notches);
    void Track();
    void ViewSector();
    void WarpToSector();
    void ShowLegend();
    void ShowEventInfo();
    void BackButtonClose() override { mSelected ? Zoomout() : Close(); }
    int DetailedMapId() const;        // 0 while the whole chart is seen
    static int GetSlotId(int mapId);  // the id of the sector to which a map belongs; -1 for what is no map
protected:
    void OnCreated() override;
    void OnFirstFrame() override;
    void OnFrame() override;
private:
    struct Sector {
        WeakRef<DeepSpaceNode> Node;
        WeakRef<DeepSpaceLink> Link;  // none at the home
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

    // ---- Where the view is ----

    // The scroll offset that puts the node into the middle of the room beside the column.
    Vector2 PlaceFor(const DeepSpaceNode& node, float scale) const;
    void MoveTo(Vector2 place);
    void ShowPart(float part);  // how far the view has come, from 0 to 1
    void FitAnew();
    void GoToWanted();

    std::map<int, Sector> mSectors;
    WeakRef<DeepSpaceNode> mSelected, mLeaving;  // `mLeaving` is set while the view goes from one sector to the next
    float mTime = 0;                             // seconds since the movement began
    bool mIsMoving = false, mIsGoingBack = false, mIsStale = true;
    // Where the view was in the whole chart, and where it was when the movement began.
    Vector2 mWhole{}, mFrom{};
    Vector2 mViewSize{};  // for which the sectors were placed
    int mWantedMap = 0;   // the map to whose sector the view has to go; 0: none
};

}  // namespace qd
