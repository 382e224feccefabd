#pragma once
#include "Platform/Base/Disposable.h"
#include "Platform/Base/Event.h"
#include <map>
#include <optional>
#include <set>
#include <string>

namespace qd {

// The relation between two alliances, with the server's numbers.
enum class AllianceStance { REMOVE_FRIENDLY = -1, NEUTRAL, AT_WAR, ON_ALERT, FRIENDLY };

// Who is a friend, an ally or an enemy of the player. The controllers of the player's alliance and of the player's
// lists of friends and foes write the relations. `doors::RootView::Relations` returns this object. Main thread.
class PlayerRelations : public Disposable {
    using Text = std::string_view;
public:
    PlayerRelations();

    // ---- Alliances ----

    const std::string& AllianceId() const { return mAllianceId; }  // "0": the player has no alliance
    bool IsInAlliance() const { return mAllianceId != "0"; }
    bool IsAllied(Text allianceId) const { return IsInAlliance() && allianceId == mAllianceId; }
    void SetAllianceId(Text allianceId);  // removes all relations; the server then sends those of the new alliance
    std::optional<AllianceStance> RelationTo(Text allianceId) const;
    void SetRelation(Text allianceId, std::optional<AllianceStance> stance);

    // ---- Players ----

    bool IsFriend(Text playerId) const { return mFriends.contains(playerId); }
    bool IsFoe(Text playerId) const { return mFoes.contains(playerId); }
    void SetFriend(Text playerId, bool isFriend) { Set(mFriends, playerId, isFriend); }
    void SetFoe(Text playerId, bool isFoe) { Set(mFoes, playerId, isFoe); }

    // ---- Civil wars, between sectors ----

    enum class CivilWar { NONE, ANNOUNCED, STARTED };
    CivilWar CivilWarWith(int homeSector);
    // Asks whether there is a civil war with a sector. The first value is the sector's number. An event handler that
    // knows of such a war writes the war's state to the second value, but never replaces `STARTED`.
    Event<int, CivilWar&> OnCivilWarAsked;

    Event<Text> OnAllianceChanged, OnPlayerChanged;  // the id of the alliance or player; empty: all may have changed
private:
    using Ids = std::set<std::string, std::less<>>;
    void Set(Ids& ids, Text playerId, bool isIn);
    std::string mAllianceId = "0";
    std::map<std::string, AllianceStance, std::less<>> mRelations;
    Ids mFriends, mFoes;
};

}  // namespace qd
