#pragma once
#include "Game/Controllers/Combat/BattleCountdown.h"
#include "Lib/Engine/GameData/Context.h"
#include "QDProto/Forward.h"

namespace qd {

// A participant of a battle, either a player or the computer. The interface reads all values from
// "instances.combat.participants.SLOT".
class CombatBattleParticipantInfo {
public:
    static constexpr int FIRST_PLAYER = 1000;  // participants with lower ids are played by the computer
    CombatBattleParticipantInfo(int slot, const comms::PlayerState& player);

    int UserId() const { return mUserId; }
    int ParticipantIndex() const { return mParticipantIndex; }
    uint32_t Side() const { return mSide; }
    bool IsPlayer() const { return mUserId >= FIRST_PLAYER; }
    const std::string& Name() const { return mName; }
    int AvatarID() const { return mContext->GetValueOrElse("avatarId", -1); }

    void SetMaxHealth(float points) {  // `points` include the ships of the new wave
        mFleetMaxHealth = points;
        mMayGetHelp = false;
    }
    // `points` is the remaining health of all ships or buildings. `most` is their maximum, used if the server hasn't
    // sent one.
    void SetHealth(float points, float most);
    // For the tutorial, which shows other names and levels than the server sends.
    void SetName(std::string_view name);
    void SetLevel(int level);

    BattleCountdown JoinTime;  // runs until this participant may fight
    bool HasJoinTime = false;  // this participant has joined a running battle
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
    bool mMayGetHelp = true;  // ships may join that the server's maximum doesn't include
};

}  // namespace qd
