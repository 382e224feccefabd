#pragma once
#include "Lib/Core/Logger.h"
#include "Lib/Engine/Comms/LineTable.h"

namespace qd {

class RootView;

// A line that the client recognises but has no method for yet. Once the line has a method, list it in `EVENTS` instead.
struct UnhandledLine {
    enum class Then { ENDS, GOES_ON };  // whether the line also goes to the base and the view
    std::string_view Code;
    Then Does;
    std::string_view For;
};

// Handles messages of the base's server that tell the player about an event, such as an attack. Events that this class
// doesn't know are passed on to the base.
class ServerEventHandler {
public:
    explicit ServerEventHandler(RootView& rootView) : mRootView(rootView) {}
    bool Dispatch(Tokens line);  // returns true if the event needs no further handling
    static std::span<const UnhandledLine> UnhandledLines();
private:
    using Text = std::string_view;
    static constexpr Logger log = Log::GetLoggerForClass<ServerEventHandler>();
    static const LineTable<ServerEventHandler> EVENTS;
    void ResponseOnBattleStarted(LineSubject, std::optional<Text> battle, std::optional<double> seconds);
    bool ResponseOnBattleEnded();
    void ResponseOnFleetInBattle(LineSubject fleet, Text battle, std::optional<double> seconds);
    void ResponseOnBattleReport(LineSubject, Text entry, Text medals, RestOfLine report);
    void ResponseOnReloadBase();
    void ResponseOnViewBase();
    void ResponseOnActionDenied(Tokens line, LineSubject target, Text reason, std::optional<Text> object);
    void ResponseOnNameValidated(LineSubject, Text name, Text isValid);
    void ResponseOnCoinStore(Tokens line, LineSubject store);
    void ResponseOnItemSplash(LineSubject, std::string_view type, int count);
    void ResponseOnOffer(LineSubject);
    void ResponseOnBulkPurchase(LineSubject offer);
    void ResponseOnMissionStorageFull(LineSubject, Text mission);
    void DispatchToMissions(Tokens line);
    void ResponseOnRepairOffer(LineSubject store);
    void ResponseOnRepairStarted();
    void ResponseOnCancelModule(LineSubject module);
    void ResponseOnCancelShip(LineSubject ship);
    void ResponseOnRecycleModule(LineSubject module);
    void ResponseOnRecycleShip(LineSubject ship);
    bool ResponseOnRecycleConsumable(LineSubject consumable);
    void ResponseOnFleetLaunched(LineSubject map);
    void ResponseOnAllianceHelp(LineSubject, Text member, Text work, Text object);
    void ResponseOnAllianceHelpFull();
    void ResponseOnMovePossible(LineSubject, std::optional<double> paidIn, std::optional<double> freeIn, Text isLocked,
        Text areFleetsHome, SkippedToken, std::optional<Text> isMoving);
    void ResponseOnMoveAllowed(LineSubject, Text isAllowed);
    void ResponseOnMoved(LineSubject, Text hasMoved, std::optional<Text> more);
    void ResponseOnPlanetsWithRoom(Tokens line);
    void HandleActionDeniedEvent(const std::string& reason, const std::string& target, const std::string& object);
    void HandleStackingDeniedEvent(const std::string& reason, const std::string& target, const std::string& object);
    RootView& mRootView;
};

}  // namespace qd
