#pragma once
#include "Game/Controllers/PendingOrder.h"
#include "Game/Controllers/ViewChangeDetector.h"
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

// Moves the camera to places, planets and gates of maps, if need be after a change to another map.
// `doors::Maps::ShowPlace`, `ShowPlanet` and `ShowGate` call this class. Main thread.
class MapNavigation : public Disposable {
public:
    MapNavigation();
    void Dispose() override;
    // The parameters for the view of the battle at this place. After the battle the player returns to the place.
    static CombatInitParams BattleAt(const MetaObjectController& place);
    static Ref<Worker> ReturnHere();  // moves the camera back to its present position; null if no map is shown
    // The gate in `sector` that leads to the sector `leadsTo`, or null. If there is no such gate and players have
    // planets in the sector `leadsTo`, returns a gate to another sector with players' planets.
    static SectorWarpGateController* FindGate(const MetaController& sector, int leadsTo);
    // Sectors of special events have a theme, which sets their look and sound. Returns a value of this theme, such as
    // "sectorColour"; "" on other maps. Names of files are returned without their folder.
    static std::string ThemeOf(int mapId, std::string_view key);
    // Shows a place on any map that the player may see. For other maps, tells the player that they can't be shown.
    // `find` is called once that map is loaded.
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
    // The index and the audio theme of the shown sector. The music is chosen by them.
    static std::string SectorIndex();
    static std::string SectorAudio();
    // runs until the server says where the sought base is
    const Ref<PendingOrder> mSeeking = New<PendingOrder>(PendingOrder::From::ELSEWHERE);
    // how many answers to requests for the position of a base are still to come; 0 once a battle begins, as these
    // answers are then ignored
    int mBasesAwaited = 0;
    ViewChangeDetector mViewAtRequest;
};

}  // namespace qd
