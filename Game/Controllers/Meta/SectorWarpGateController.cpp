#include "Game/Controllers/Meta/SectorWarpGateController.h"
#include "Game/Controllers/Base/Events/NonResidentialSectorController.h"
#include "Game/Doors/Maps.h"
#include "Game/Utils/MetaUtils.h"

namespace qd {

const LineTable<SectorWarpGateController> SectorWarpGateController::LINES{
    // where the gate is, and where it leads
    {decltype(LINES)::On<&SectorWarpGateController::ResponseOnInstanceGate>("g")},
    {decltype(LINES)::On<&SectorWarpGateController::ResponseOnSetDisplayName>("sdn")},
    // the numbers of the gate and of the one to which it leads
    {decltype(LINES)::On<&SectorWarpGateController::ResponseOnLink>("lnk")},
};

void SectorWarpGateController::Init() {
    MetaSpawnerController::Init();
    Write({{"mapId", ""}, {"staticMapId", ""}, {"mapIdDisplay", ""},
        {"sectorindex", MetaUtils::GetSectorIndex(MapId())}});
}

static int AllowedSectorOrNone(int sector) {
    return MetaUtils::IsNonResidentialSector(sector) || doors::Maps::IsAllowedWarpLocation(sector)
        ? sector
        : SectorWarpGateController::NONE;
}

void SectorWarpGateController::ResponseOnInstanceGate(
    LineSubject, float x, float y, int destination, int staticDestination, bool isStatic, Text name, int master) {
    const int old = std::exchange(mDestId, AllowedSectorOrNone(destination));
    mStaticDestId = AllowedSectorOrNone(staticDestination);
    mIsStatic = isStatic;
    mDisplayName = name;
    Write({{"mapId", mDestId > 0 ? ToText(destination) : ""}, {"staticMapId", ToText(staticDestination)},
        {"isStatic", isStatic ? 1 : 0},
        {"masterSector", ">!/nonResidentialSectorThemes." + ToText(MetaUtils::GetSectorSlot(master) - 1)}});
    UpdateDisplayName();
    SetPos({x, y});
    SetConstVarsLoaded();
    if ((old == NONE) != IsLocked()) TriggerContextMenuStateChange();
}

void SectorWarpGateController::ResponseOnSetDisplayName(LineSubject, Text name) {
    mDisplayName = name;
    UpdateDisplayName();
}

void SectorWarpGateController::ResponseOnLink(LineSubject, int local, int remote) {
    mLocalId = local;
    mRemoteId = remote;
}

// Only the home sector and sectors of events have names. The title of a locked gate says that it is locked.
void SectorWarpGateController::UpdateDisplayName() {
    std::string name;
    if (MetaUtils::IsNonResidentialSector(mDestId))
        name = mDisplayName.empty() ? Node().GetValueOrElse("type.customDisplayName", "")
                                    : Context::Scratch().Process(mDisplayName);
    else if (mDestId > 0 && mDestId == doors::Maps::HomeSector()) name = Context::Scratch().Process(mDisplayName);
    std::string title = name.empty() ? Node().GetValueOrElse("type.name", "") : name;
    if (IsLocked()) title = Context::Root().Process("[/s.object_locked_wormhole]");
    Node().SetPlainText("title", title);
    Node().SetPlainText("mapIdDisplay", name.empty() ? Node().GetValueOrElse("mapId", "") : name);
}

std::string_view SectorWarpGateController::GetCurrentContextMenuState() const {
    if (IsLocked()) return MetaUtils::IsNonResidentialSector(mStaticDestId) ? "locked" : "unpopulated";
    const Ref<NonResidentialSectorController> events = doors::Maps::EventSectors();
    if (events && MetaUtils::IsNonResidentialSector(mDestId) && events->IsSectorIDLocked(mDestId)) return "collapsed";
    return mIsStatic ? "normal" : "normal_wait";
}

}  // namespace qd
