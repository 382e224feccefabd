#include "Game/Controllers/Meta/Fleets/FleetEscorts.h"
#include "Game/Controllers/Meta/Fleets/FleetManager.h"
#include "Game/Controllers/Meta/MetaController.h"
#include "Game/Controllers/Meta/MetaFleetController.h"
#include "Game/Doors/Maps.h"
#include "Lib/Core/Config.h"

namespace qd {

static constexpr std::string_view ROOT = "escorts", NO_GROUP = ">/static.emptyEscort",
                                  NO_ESCORT = ">/static.emptyEscortStatus";
static constexpr std::string_view PENDING = ">/static.escortPendingStatus", TARGET = ">/static.escortTargetStatus";

static std::string OwnPrefix() { return std::string(Config::Inst().USER_ID) + ":"; }

static std::string PathOf(const std::string& target) { return "escorts." + target; }

static Context* EscortsOf(const std::string& target) { return Context::Root().Exists(PathOf(target) + ".escorts"); }

static std::vector<std::string> KeysOf(const Context* node) {
    std::vector<std::string> keys;
    if (node)
        for (const std::string_view key : node->Keys()) keys.emplace_back(key);
    return keys;
}

FleetEscorts::FleetEscorts(MetaConnections& connections, FleetManager& fleets) : mFleets(&fleets) {
    connections.On("ea").Add<&FleetEscorts::ResponseOnMetaEscort>(this);
    connections.On("ee").Add<&FleetEscorts::ResponseOnMetaEscortPlaces>(this);
    fleets.OnNewProxyFleet.Add<&FleetEscorts::Link>(this);
    fleets.OnMetaFleetChanged.Add<&FleetEscorts::Link>(this);
    fleets.OnFleetMoved.Add<&FleetEscorts::ResponseOnFleetMoved>(this);
}

void FleetEscorts::Dispose() {
    Disposable::Dispose();
    Context::Root().ClearData(ROOT);
}

// ---- Lines from maps ----

// The server sends this line when an escort has changed. The line names both fleets and their owners, and then the new
// state: 0 is no escort, 1 or 2 a request without an answer, and 3 an escort.
void FleetEscorts::ResponseOnMetaEscort(Tokens line, int) {
    int state = 0;
    const std::vector<Text> parts = line.size() < 4 ? std::vector<Text>() : Split(line[2], ';');
    if (parts.size() < 4 || parts[3].empty() || !FromText(line[3], state)) return;
    const std::string own = OwnPrefix(), target = Joined(':', parts[3], parts[1]),
                      escort = Joined(':', parts[0], parts[2]);
    const bool isOwnEscort = escort.starts_with(own);
    if ((!isOwnEscort && !target.starts_with(own)) || target.find('.') != target.npos
        || escort.find('.') != escort.npos)
        return;
    if (isOwnEscort) mPending.erase(std::string(parts[2]));
    if (state == 1 || state == 2) {
        if (isOwnEscort) mPending.emplace(parts[2]);
    } else if (state != 0) {
        const Ref<Context> entry = GroupOf(target).Get("escorts")->Get(escort);
        entry->SetItem("isTarget", 0);
        entry->SetItem("state", state);
        log.Info(target, " : ", escort, " changing state to ", state);
    } else if (const Ref<Context> escorts = EscortsOf(target)) {
        escorts->ClearData(escort);
        log.Info(target, " : REMOVING - ", escort);
        ClearEscortIfEmpty(target);
    }
    LinkAll();
}

void FleetEscorts::ResponseOnMetaEscortPlaces(Tokens line, int mapId) {
    const Ref<MetaController> map = doors::Maps::Find(mapId);
    const Ref<MetaFleetController> fleet = map && line.size() > 1 ? map->FindObj<MetaFleetController>(line[1])
                                                                  : nullptr;
    if (!fleet || (!fleet->IsOwnedByLocalPlayer() && !fleet->IsAlliedWithLocalPlayer())) return;
    int remaining = -1, pinned = -1;
    if ((line.size() > 2 && !FromText(line[2], remaining)) || (line.size() > 3 && !FromText(line[3], pinned))) return;
    const std::string target = fleet->EscortIdentifier();
    const int places = fleet->GetFlagship().MaxEscorts;
    const bool isKnown = Context::Root().Exists(PathOf(target));
    if (isKnown ? remaining == places : remaining >= places) {
        if (!isKnown) return;
        RemoveEscorts(target, true);
        if (ClearEscortIfEmpty(target)) fleet->Node().SetItem("escort", NO_ESCORT);
        return LinkAll();
    }
    Context& group = GroupOf(target);
    group.SetItem("escortRemaining", remaining);
    if (pinned != -1) group.SetItem("escortPinned", pinned);
    fleet->Node().SetItem("escort", TARGET);
    LinkAll();
}

// A fleet in the base can't escort or be escorted.
void FleetEscorts::ResponseOnFleetMoved(const ProxyFleet& fleet) {
    if (fleet.MapID() != 0) return;
    const std::string self = OwnPrefix() + fleet.Id();
    mPending.erase(fleet.Id());
    for (const std::string& target : KeysOf(Context::Root().Exists(ROOT))) {
        if (target == self) RemoveEscorts(target, false);
        else if (const Ref<Context> escorts = EscortsOf(target); escorts && escorts->Exists(self))
            escorts->ClearData(self);
        else continue;
        ClearEscortIfEmpty(target);
    }
    LinkAll();
}

// ---- Groups ----

Context& FleetEscorts::GroupOf(const std::string& target) {
    if (Context* group = Context::Root().Exists(PathOf(target))) return *group;
    const Ref<Context> group = Context::Root().Get(PathOf(target));
    int index = 0;
    if (!mEscortIds.empty()) {
        index = mEscortIds.front();
        mEscortIds.erase(mEscortIds.begin());
    }
    group->SetItem("id", target);
    group->SetItem("index", index);
    for (const char* key : {"escortRemaining", "escortPinned"}) group->SetItem(key, 0);
    log.Info(target, " : CREATED");
    return *group;
}

void FleetEscorts::RemoveEscorts(const std::string& target, bool othersOnly) {
    const Ref<Context> escorts = EscortsOf(target);
    for (const std::string& escort : KeysOf(escorts.Get()))
        if (!othersOnly || !escort.starts_with(OwnPrefix())) escorts->ClearData(escort);
}

bool FleetEscorts::ClearEscortIfEmpty(const std::string& target) {
    Context* group = Context::Root().Exists(PathOf(target));
    if (!group || !KeysOf(EscortsOf(target)).empty()) return false;
    if (const int index = group->GetValueOrElse("index", 0); index != 0) mEscortIds.push_back(index);
    Context::Root().ClearData(PathOf(target));
    log.Info(target, " Dissolved, all context cleared");
    return true;
}

// ---- The player's fleets ----

void FleetEscorts::Link(ProxyFleet& fleet) const {
    const std::string self = OwnPrefix() + fleet.Id();
    std::string group(NO_GROUP), escort(mPending.contains(fleet.Id()) ? PENDING : NO_ESCORT);
    for (const std::string& target : KeysOf(Context::Root().Exists(ROOT))) {
        const Context* escorts = EscortsOf(target);
        const bool isTarget = target == self;
        if (!isTarget && !(escorts && escorts->Exists(self))) continue;
        group = ">/" + PathOf(target);
        escort = isTarget ? std::string(TARGET) : group + ".escorts." + self;
        break;
    }
    const Ref<MetaFleetController> there = fleet.MetaFleet();
    if (there) there->Node().SetItem("escort", escort);
    const auto has = [&](Text key, const std::string& value) {
        return fleet.Node().GetRawValue(key) == ContextValue(value);
    };
    if (fleet.IsDisposed() || (has("escort", escort) && has("escortGroup", group))) return;
    fleet.Write({{"escortGroup", group}, {"escort", escort}});
    if (!fleet.IsDisposed()) fleet.TriggerContextMenuStateChange();
    if (there) there->TriggerContextMenuStateChange();
}

void FleetEscorts::LinkAll() const {
    const Ref<FleetManager> fleets = mFleets.Hold();
    if (!fleets) return;
    for (const Ref<ProxyFleet>& fleet : fleets->ProxyFleets())
        if (!fleet->IsDisposed()) Link(*fleet);
}

bool FleetEscorts::IsPlayerEscorting(Text owner, int fleetId) {
    const std::vector<std::string> escorts = KeysOf(EscortsOf(Joined(':', owner, fleetId)));
    return std::ranges::any_of(
        escorts, [own = OwnPrefix()](const std::string& escort) { return escort.starts_with(own); });
}

}  // namespace qd
