#pragma once
#include "Game/Controllers/Combat/BattleCountdown.h"
#include "Lib/Engine/GameData/Context.h"
#include "QDProto/Forward.h"

namespace qd {

// A participant of a battle: a player or a computer player. The interface shows the values at
// "instances.combat.participants.SLOT".
class CombatBattleParticipantInfo {
public:
    static constexpr int FIRST_PLAYER = 1000;  // participants with lower ids are computer players
    CombatBattleParticipantInfo(int slot, const comms::PlayerState& player);

    int UserId() const { return mUserId; }
    int ParticipantIndex() const { return mParticipantIndex; }
    uint32_t Side() const { return mSide; }
    bool IsPlayer() const { return mUserId >= FIRST_PLAYER; }
    const std::string& Name() const { return mName; }
    int AvatarID() const { return mContext->GetValueOrElse("avatarId", -1); }

    void SetMaxHealth(float points) {  // `points` includes the health of ships that arrive with the next wave
        mFleetMaxHealth = points;
        mMayExceedMaximum = false;
    }
    // `points` is the remaining health of all ships or buildings of this participant. `most` is their health without
    // damage, and is used until the server has sent a maximum for this participant.
    void SetHealth(float points, float most);
    void SetName(std::string_view name);
    void SetLevel(int level);

    BattleCountdown JoinTime;  // runs until the participant can fight
    bool HasJoinTime = false;  // the participant has joined after the battle had begun
private:
    void UpdateFrom(const comms::PlayerState& player);
    void TakeLevel(const comms::PlayerState& player);
    void ShowName();
    Ref<Context> mContext;
    const int mUserId, mParticipantIndex;
    uint32_t mSide = 0;
    std::string mName, mAllianceTag, mVIPLevel;
    int mLevel = -1;
    bool mHasLevelOfTemplate = false;
    float mFleetMaxHealth = -1, mMostSeen = 0, mHealthPerc = 1;
    bool mMayExceedMaximum = true;  // whether ships may still join whose health isn't included in `mFleetMaxHealth`
};

}  // namespace qd
