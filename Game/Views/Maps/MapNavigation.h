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

// Moves the camera to places, planets and gates of maps, and changes to another map if needed. Call it through
// `doors::Maps`. Main thread.
class MapNavigation : public Disposable {
public:
    MapNavigation();
    void Dispose() override;
    // The parameters for the view of the battle at this place. After the battle the player returns to the place.
    static CombatInitParams BattleAt(const MetaObjectController& place);
    // A worker that later brings the camera back to where it is now. Null if no map is shown.
    static Ref<Worker> ReturnHere();
    // Returns the gate from `sector` to the sector `leadsTo`. If there is none, but players have planets in `leadsTo`,
    // returns a gate to another sector with players' planets. Can be null.
    static SectorWarpGateController* FindGate(const MetaController& sector, int leadsTo);
    // Sectors of special events have a theme, which sets their look and sound. Returns the theme's value for a key such
    // as "sectorColour", or "" on other maps. Names of files are returned without their folder.
    static std::string ThemeOf(int mapId, std::string_view key);
    // Shows a place on any map that the player may see, and otherwise tells the player that it can't be shown. `find`
    // is called once the map is loaded.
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
    // The index and the audio theme of the shown sector, which choose the music.
    static std::string SectorIndex();
    static std::string SectorAudio();
    // runs until the server says where the sought base is
    const Ref<PendingOrder> mSeeking = New<PendingOrder>(PendingOrder::From::ELSEWHERE);
    // How many answers to requests for the position of a base are still to come. Set to 0 when a battle begins, as
    // these answers are then ignored.
    int mBasesAwaited = 0;
    ViewChangeDetector mViewAtRequest;
};

}  // namespace qd
