#pragma once
#include "Game/Doors/ViewType.h"
#include "Lib/Core/Logger.h"
#include "Platform/Base/Disposable.h"

namespace qd {

// The player's state as the server has sent it: whether they are in the tutorial, and whether their base is under
// attack.
class PlayerState : public Disposable {
public:
    enum class Attack { NONE, ANNOUNCED, BEGUN };
    PlayerState();
    TutorialStateType TutorialState() const { return mTutorialState; }
    void SetTutorialState(TutorialStateType state);
    bool BaseInCombat() const { return mAttack == Attack::BEGUN; }
    bool IsRaidAnnounced() const { return mAttack == Attack::ANNOUNCED; }
    void SetAttack(Attack attack);
private:
    static constexpr Logger log = Log::GetLoggerForClass<PlayerState>();
    bool IsTutorialActive() const { return mTutorialState == TutorialStateType::Active; }
    bool IsFeatureEnabled(std::string_view flag) const;
    TutorialStateType mTutorialState = TutorialStateType::Unknown;
    Attack mAttack = Attack::NONE;
};

}  // namespace qd
