#pragma once
#include "Game/Controllers/Base/Events/SectorTree.h"
#include "Game/Doors/MapDialogs.h"
#include "Game/UIControllers/DeepSpace/ChartLayout.h"
#include "Game/UIControllers/DeepSpace/DeepSpaceNode.h"
#include "Lib/Engine/UIManagement/DialogController.h"
#include "Platform/Widgets/ScrollView.h"

namespace qd {

// The star chart: the player's home and the sectors around it, with the fleets that are there. The player can drag the
// chart. A tap on a sector zooms in on it and shows its rules, with the buttons for it. Values that the template can't
// read from the sector itself are at "dialog.deepSpacePanel".
class DeepSpacePanel : public DialogController {
    DESCRIBED(DeepSpacePanel, DialogController)
public:
    REQUIRED_FIELD(WeakRef<ScrollView>, m_View);
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Chart);  // the parent of everything that grows when the view zooms in
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Links);
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Nodes);
    // An area around all sectors. It makes the chart large enough to scroll each sector out from behind the columns.
    REQUIRED_FIELD(WeakRef<Widget>, m_Room);
    REQUIRED_FIELD(WeakRef<Widget>, m_Side);    // the column with the bookmarks; visible beside the whole chart
    REQUIRED_FIELD(WeakRef<Widget>, m_Column);  // the column with the details of the sector that is zoomed in on
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, m_Sector);  // has the path of the sector that is zoomed in on
    FIELD(TemplateRef, m_Node);
    FIELD(TemplateRef, m_Link);
    FIELD(std::vector<SectorLook>, m_Looks);  // the looks of the sectors; the first one is for the player's home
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
    int DetailedMapId() const;        // 0 while the whole chart is visible
    static int GetSlotId(int mapId);  // the id of the sector to which a map belongs, or -1 if there is no such map
protected:
    void OnCreated() override;
    void OnFirstFrame() override;
    void OnFrame() override;
private:
    struct Sector {
        WeakRef<DeepSpaceNode> Node;
        WeakRef<DeepSpaceLink> Link;  // null for the home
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

    // The scroll offset that shows this sector in the middle of the area beside the column.
    Vector2 PlaceFor(const DeepSpaceNode& node, float scale) const;
    void MoveTo(Vector2 place);
    void ShowPart(float part);  // draws the zoom or the change of sector; `part` grows from 0 to 1
    void FitAnew();
    void GoToWanted();

    std::map<int, Sector> mSectors;
    // `mLeaving` is the previous sector while the view moves from there to the selected one
    WeakRef<DeepSpaceNode> mSelected, mLeaving;
    float mTime = 0;  // seconds since the movement began
    bool mIsMoving = false, mIsGoingBack = false, mIsStale = true;
    // The scroll offset before zooming in, and the one at which the present movement began.
    Vector2 mWhole{}, mFrom{};
    Vector2 mViewSize{};  // the view's size when the sectors were placed
    int mWantedMap = 0;   // the map whose sector is to be selected, or 0
};

}  // namespace qd
