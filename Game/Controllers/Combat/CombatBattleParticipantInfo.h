#pragma once
#include "Game/Controllers/Combat/BattleCountdown.h"
#include "Lib/Engine/GameData/Context.h"
#include "QDProto/Forward.h"

namespace qd {

// One who fights in a battle, a player or a computer. The interface reads all of it in
// "instances.combat.participants.SLOT".
class CombatBattleParticipantInfo {
public:
    static constexpr int FIRST_PLAYER = 1000;  // lower ids are computers
    CombatBattleParticipantInfo(int slot, const comms::PlayerState& player);

    int UserId() const { return mUserId; }
    int ParticipantIndex() const { return mParticipantIndex; }
    uint32_t Side() const { return mSide; }
    bool IsPlayer() const { return mUserId >= FIRST_PLAYER; }
    const std::string& Name() const { return mName; }
    int AvatarID() const { return mContext->GetValueOrElse("avatarId", -1); }

    void SetMaxHealth(float points) {  // `points` count the ships of the new wave as well
        mFleetMaxHealth = points;
        mMayGetHelp = false;
    }
    // `points` are what all its ships or buildings have left. `most` is used if the server has told no maximum.
    void SetHealth(float points, float most);
    // For the lesson, which shows other names and levels than the server tells.
    void SetName(std::string_view name);
    void SetLevel(int level);

    BattleCountdown JoinTime;  // runs until it may fight
    bool HasJoinTime = false;  // it has joined a running battle
private:
    void TakeIn(const comms::PlayerState& player);
    void TakeLevel(const comms::PlayerState& player);
    void ShowName();
    Ref<Context> mContext;
    const int mUserId, mParticipantIndex;
    uint32_t mSide = 0;
    std::string mName, mAllianceTag, mVIPLevel;
    int mLevel = -1;
    bool mHasLevelOfTemplate = false;
    float mFleetMaxHealth = -1, mMostSeen = 0, mHealthPerc = 1;
    bool mMayGetHelp = true;  // more ships may join than the server's maximum counts
};

}  // namespace qd
