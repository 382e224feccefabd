#pragma once
#include "Game/Controllers/Meta/MetaConnections.h"
#include "Lib/Engine/Script/ScriptFunctionLibrary.h"

namespace qd {

class MetaFleetController;

// Commands that fill a map for a lesson. The map isn't connected to its server; the script provides the lines that the
// server would send.
class MetaCommands : public ScriptFunctionLibrary {
    using Text = std::string_view;
public:
    ScriptCommands GetCommands() const override;
    void Dispose() override;
    enum class FleetLocationType { FleetTemplate, MissionKey, SpecificFleet };
private:
    static constexpr Logger log = Log::GetLoggerForClass<MetaCommands>();
    void ConnectMeta(int mapId, MetaConnectionType type);
    void EnableMetaConnections(bool isEnabled);
    void DisposeMetaConnections();

    void SetPlanetSize(Text width, Text height, Text visual, Text battleLocked);
    void CreateBase(Text id, Text type, Text x, Text y, Text name, Text level, bool isProtected, Text vipRank);
    void CreateAsteroid(Text id, Text type, Text level, Text x, Text y, Text spawnLevel, Text spawnTime);
    // If `IS_PLAYERS` is true, creates a fleet of a player, otherwise a fleet of the game itself.
    template <bool IS_PLAYERS> void CreateFleet(Text id, Text owner, Text baseFleet, Text type, Text level,
        Text playerLevel, Text name, Text player, Text x, Text y, Text rotation, Text vipRank);
    void SetFleetStats(Text id, Text health, Text cargo, Text capacity);
    void MoveFleet(Text id, int x, int y, float totalTime);  // `totalTime` is in milliseconds
    void MoveFleetToInterceptAtPos(Text id, Text target, float endX, float endY, float totalTime);
    void RemoveFleet(Text id, Text reason);
    void SetFleetInBattle(Text id, bool isBaseAttack, float remaining);
    void SetFleetBattleResolved(Text id, Text result);
    void ResetFleetIdle(Text id);
    void SelectFleet(Text id);
    void SetAsteroidTimer(Text id, float seconds);
    void SetMaxElapsedTimer(Text id, float seconds);

    void SetCameraAtMetaPos(Vector2 place);
    void SetPlanetBackgroundInfo(Text type);
    void LocateFleet(int level, Text type, Text missionId, FleetLocationType by);
    void SelectPlayerBase();
    void ScrollToBase();
    void DoNothing(Text, float) {}  // scripts may call these three, but they have no effect
    void DoNothing1(Text) {}
    void DoNothing0() {}

    MetaController* Map() const;  // logs an error if there is none
    MetaFleetController* FindFleet(Text id) const;
    void SendLine(MetaController* map, std::initializer_list<Text> line) const;
    // `mMetaHandle` is for the lesson's map. If this is the map of a planet, `mSecondaryMetaHandle` is for the map of
    // its sector.
    Ref<MetaConnectionHandle> mMetaHandle, mSecondaryMetaHandle;
};

}  // namespace qd
