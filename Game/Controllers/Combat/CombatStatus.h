#pragma once
#include "Game/Controllers/Combat/BattleEnums.h"
#include "Game/Controllers/Combat/StatusModifiers.h"
#include "QDProto/Forward.h"

namespace qd {

class CombatShipController;

// The icons that show what helps or harms a ship or building at the moment. The server's messages about the battle say
// which icons to show.
class CombatStatus : public StatusModifiers {
public:
    void TakeBuffs(const comms::CombatEntityState& entity);
    void TakeEffects(const comms::CombatEntityState& entity);
    void Update(uint32_t milliseconds);
protected:
    ~CombatStatus() = default;
    // Lets a subclass show some icons in its own way, for example the icon for mind control. Returns false for icons
    // that are shown in the usual way.
    virtual bool TakeSpecial(const comms::EffectMessage& /*icon*/, const comms::CombatEntityState& /*entity*/) {
        return false;
    }
    virtual std::string Graded(std::string_view icon, uint32_t grade) const = 0;
    // Whether this command shows that lasting damage has already begun. The icon then appears even if the client has
    // missed the command for the beginning.
    virtual bool StartsDamage(uint32_t command) const = 0;
    virtual void Show(std::string_view icon, float seconds) {
        if (!icon.empty()) Set(icon, seconds);
    }
private:
    void TakeStack(const comms::DotStack& stack);
    std::string mCurrentWeaponJammingIcon;  // shown until the server says that the jamming is over
};

class ModuleStatus final : public CombatStatus {
    std::string Graded(std::string_view icon, uint32_t grade) const override;
    bool StartsDamage(uint32_t command) const override;
};

// The icons of a ship. A ship can also be under mind control: it then fights for the other side for a while.
class ShipStatus final : public CombatStatus {
public:
    explicit ShipStatus(CombatShipController& ship) : mShip(ship) {}
    void TakeEffects(const comms::CombatEntityState& entity);
    void Update(uint32_t milliseconds);
    bool IsInMindControlEffect() const { return mIsInMindControlEffect; }
    CombatEntityType EntityType() const;
    // Shows icons for the bonuses that the ship's owner has in this battle.
    void ApplyCombatModifier(const std::vector<comms::CombatModifier>& modifiers);
    Event<CombatEntityType> OnMindControlUpdate;
private:
    bool TakeSpecial(const comms::EffectMessage& icon, const comms::CombatEntityState& entity) override;
    std::string Graded(std::string_view icon, uint32_t grade) const override;
    bool StartsDamage(uint32_t command) const override;
    void Show(std::string_view icon, float seconds) override;
    CombatShipController& mShip;
    bool mIsInMindControlEffect = false;
    std::string mCurrentMindControlIcon;
    float mMindControlDuration = 0, mMindControlLeft = 0;  // seconds
};

}  // namespace qd
