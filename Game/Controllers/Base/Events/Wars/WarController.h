#pragma once
#include "Game/Controllers/Base/Events/SectorEvents.h"
#include "Game/Controllers/PendingOrder.h"
#include "Game/Controllers/PlayerRelations.h"
#include "Game/Controllers/Queries/LeaderboardRow.h"

namespace qd {

class AllianceWarController;
class LeaderboardResponse;
struct WarKind;

// An event in which players and alliances earn points in battles. Rankings, called boards, compare their points: "p"
// for players, "s" for sectors, "a" for alliances, and "i" for all points that alliances have ever won. When the server
// has sent the final ranks, players can claim the prizes of each board until the shop closes. Main thread.
class WarController : public NonResidentialSectorEventController {
    using Text = std::string_view;
public:
    // "BOARD.state": whether the player can take the board's prize
    enum ClaimStatus {
        CLAIMED_STATUS_LOCKED,
        CLAIMED_STATUS_READY,
        CLAIMED_STATUS_CLAIMED,
        CLAIMED_STATUS_WAITING_RANK
    };
    static constexpr Text SINGLE_INSTANCE_PATH = "/instances.base.CurrentWar";
    static constexpr int TOP_ROWS = 5;

    void Init() override;
    void Dispose() override;
    bool DispatchEvent(Tokens line) override {
        return EVENTS.Dispatch(*this, line) || NonResidentialSectorEventController::DispatchEvent(line);
    }
    void OnPropertySet(Text name, const Value& value) override;
    bool AwaitsResults() const override { return mAwaitsRanks || NonResidentialSectorEventController::AwaitsResults(); }

    // ---- Boards ----

    std::vector<std::string> ActiveBoards() const;  // the board of players comes first
    bool HasBoard(Text board) const { return Node().GetValueOrElse(std::string(board) + ".active", 0) == 1; }
    std::string BoardId(Text board) const;  // the board's id on the server, such as "PA_17"
    // The id of the player's own row: the id of the player, of their alliance or of their sector.
    std::string OwnRowOf(Text board) const;
    // Some boards rank the players of two alliances, and colour each row by its alliance. For such a board, returns the
    // id of the player's alliance, otherwise an empty text.
    std::string OwnSideOf(Text board) const;
    static void ShowSide(Context& row, Text ownSide);
    // Asks for the first five rows of a board and for the player's own row. The server's answers are written to
    // "BOARD.lbfinal.0" to "BOARD.lbfinal.4" and "BOARD.lbplayerfinal.0". If the player isn't among the first five,
    // "BOARD.lbfinal.4" has the player's own row instead of the fifth.
    void RequestBoard(Text board);
    virtual void RequestPrizes() const;
    void RequestSectorPointsUpdate() const;
    virtual void RequestAlliancePointsUpdate() const;
    // Requests the final ranks if the server has already counted them. Does nothing if they were requested before.
    void CheckForRankUpdate();
    // Claims the prize for the player's place on the board. Returns false if there is nothing to claim now.
    bool ClaimWarPrize(Text board);
protected:
    explicit WarController(const WarKind& kind) : mWar(kind) {}
    void OnCompleteEventAnnounceTimer(bool playSound) override;
    void OnCompleteEventStartCountdown(bool playSound) override;
    void OnCompleteEventCountdown(bool playSound) override;
    void OnQueryDelayTimerComplete(bool playSound) override;
    void ResponseOnEventReady() override;
    virtual void SendClaim(Text board, Text prizeId) const = 0;
    bool BeginTaking();  // sets "isTaking" to 1; returns false if the player is already claiming a prize
    const Ref<PendingOrder> mTaking = New<PendingOrder>();
private:
    static constexpr Logger log = Log::GetLoggerForClass<WarController>();
    static const LineTable<WarController> EVENTS;
    static const PropertyTable<WarController> PROPERTIES;
    void TellOfBattle(Text battleId, Text text, int points);
    void ResponseOnPoints(LineSubject, Text battleId, int points);
    void ResponseOnInvalidBattle(LineSubject, Text battleId, int reason, std::optional<Text> details);
    void ResponseOnBoardPrizes(LineSubject, Text board, std::optional<Text> prizes);
    void ResponseOnBoardTypes(LineSubject) {}
    void ResponseOnRanksFailed(LineSubject);
    void ResponseOnRanks(LineSubject);
    void SetTheme(Text name, const Value& value);
    void SetActivityTheme(Text name);
    void ResponseOnState();
    void ShowTaking();
    void TellOfPrizes();
    void WriteOwnRows();
    void CheckAllClaimed();
    void MarkRow(Context& row, Text board) const;
    void ShowRows(const LeaderboardResponse* response, std::string board);
    void ShowWhetherQuiet();
    void ShowOwnRow(const LeaderboardResponse* response, std::string board);
    void ShowBelowOthers(const std::string& board);
    std::vector<std::pair<std::string, Context*>> PlacesOf(const std::string& board) const;
    void ShowPrizesSoon();
    // Writes the prizes of all places to "BOARD.places.rows", with a row for each place, and the prizes of the player's
    // place to "BOARD.brings".
    void ShowPlaces(const std::string& board);
    const WarKind& mWar;
    bool mHasRequestedRanks = false, mAwaitsRanks = false, mArePrizesOld = false;
    std::map<std::string, Ref<ILeaderboardRow>> mOwnRows;
};

// A war between sectors. Two players are enemies if the war is between their home sectors.
class CivilWarController : public WarController {
public:
    CivilWarController();
    void Dispose() override;
    void OnPropertySet(std::string_view name, const Value& value) override;
    bool IsCivilWarEnemy(int playerSector, int otherSector) const;
protected:
    void OnCompleteEventAnnounceTimer(bool playSound) override;
    void OnCompleteEventStartCountdown(bool playSound) override;
    void OnCompleteEventCountdown(bool playSound) override;
    void SendClaim(std::string_view board, std::string_view prizeId) const override;
private:
    static void TellMaps();
    void TellWarWith(int homeSector, PlayerRelations::CivilWar& known);
    std::string mPvpMode;
};

// Sent when an outpost is attacked during a war between alliances. It has the outpost's definition and place.
struct AllianceWarOutpostUnderAttackMessage {
    const AllianceWarController& Controller;
    std::string OutpostId, OutpostType, OutpostTemplate;
    int OutpostLevel = 0, MapId = 0;
    Vector2 Pos{};
};

// A war between alliances. The points that an alliance wins together open tiers. Each tier has prizes, which players
// buy with their own points. "ladder" lists the tiers in their order.
class AllianceWarController : public WarController {
    using Text = std::string_view;
public:
    AllianceWarController();
    void Init() override;
    void Dispose() override;
    bool DispatchEvent(Tokens line) override;
    void OnPropertySet(Text name, const Value& value) override;
    void RequestPrizes() const override;
    void RequestAlliancePointsUpdate() const override;

    bool IsOver() const { return mIsOver; }
    bool IsAllianceLeaderboardCumulative() const;
    std::vector<std::string> Tiers() const;
    bool ClaimWarPrize(const std::string& prizePath, int amount);
    using WarController::ClaimWarPrize;
    Event<> OnTierDataSent;
protected:
    void OnCompleteEventCountdown(bool playSound) override;
    void ResponseOnEventReady() override;
    void SendClaim(Text board, Text prizeId) const override;
private:
    static const LineTable<AllianceWarController> EVENTS;
    void ResponseOnTiers(LineSubject);
    void ResponseOnOutpost(
        LineSubject, Text outpostId, int mapId, float x, float y, Text type, int level, Text definition);
    void MarkTargetSector();
    void ShowSides();
    void ShowTiers();
    void ShowTier(const std::string& path, int previousCost) const;
    void ShowPrize(Context& tier, const std::string& path, int place) const;
    int MostToClaim(const Context& tier, const Context& prize) const;
    bool mIsOver = false;
    int mMarkedSector = 0;  // the sector that is marked now; the war may move to another one
};

}  // namespace qd
