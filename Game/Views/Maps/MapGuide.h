#pragma once
#include "Game/Controllers/PendingOrder.h"
#include "Game/Controllers/ViewSnapshot.h"
#include "Platform/Math/Vector.h"
#include <functional>
#include <optional>
#include <string>
#include <string_view>

namespace qd {

class DialogController;
class MetaController;
class MetaObjectController;
class SectorWarpGateController;
class Worker;
enum class ViewType;
struct CombatInitParams;

// Leads the player to places, planets and gates of maps: the camera goes there, or comes to rest there once that map is
// shown. The doors `doors::Maps::ShowPlace`, `ShowPlanet` and `ShowGate` lead here. The root view owns it. Main thread.
class MapGuide : public Disposable {
public:
    MapGuide();
    void Dispose() override;
    // The parameters for the view of this object's battle, after which the player returns to its place on the map.
    static CombatInitParams BattleAt(const MetaObjectController& place);
    static Ref<Worker> ReturnHere();  // brings the camera back to where it is now; null if no map is shown
    // The gate that leads to a sector, or null. To a sector where players live, any gate to such a sector will do.
    static SectorWarpGateController* FindGate(const MetaController& sector, int leadsTo);
    // What the theme of an event's sector says, such as its "sectorColour"; "" for all other maps. Files are named
    // without their folder.
    static std::string ThemeOf(int mapId, std::string_view key);
    // Shows a place on any map that the player may see. For other maps they read that it can't be shown. `find` is
    // called once that map is there.
    using Finder = std::function<std::optional<Vector2>(const MetaController& map)>;
    static void Show(int mapId, const Finder& find);
    void ResponseOnBaseLocation(int mapId, Vector2 place);
private:
    void ShowPlace(int mapId, Vector2 place);
    void ShowClientCoords(int mapId, Vector2 coordinates);
    void ShowPlanet(int planet);
    void ShowGate(int sector, int leadsTo);
    void ShowBaseOf(std::string_view playerId);
    void ResponseOnViewType(ViewType view);
    static std::string SectorIndex();  // these two are for the music of the sector that is shown
    static std::string SectorAudio();
    // runs until the server says where the sought base is
    const Ref<PendingOrder> mSeeking = New<PendingOrder>(PendingOrder::From::ELSEWHERE);
    // answers of the server about places of bases that are still to come; 0 once a battle begins
    int mBasesAwaited = 0;
    ViewSnapshot mViewAtRequest;
};

}  // namespace qd
