#pragma once
#include "Game/Controllers/Combat/BattleKinds.h"
#include "Game/Controllers/Combat/StatusModifiers.h"
#include "QDProto/Forward.h"

namespace qd {

class CombatShipController;

// The icons of a ship or building that show what helps or harms it, as the server's states say.
class CombatStatus : public StatusModifiers {
public:
    void TakeBuffs(const comms::CombatEntityState& entity);
    void TakeEffects(const comms::CombatEntityState& entity);
    void Update(uint32_t milliseconds);
protected:
    ~CombatStatus() = default;
    // Handles icons that need more than a name and a grade. True if this was one.
    virtual bool TakeSpecial(const comms::EffectMessage& /*icon*/, const comms::CombatEntityState& /*entity*/) {
        return false;
    }
    virtual std::string Graded(std::string_view icon, uint32_t grade) const = 0;
    // Whether this command also starts damage over time that isn't shown yet, as the command that began it may have
    // been missed.
    virtual bool BeginsWith(uint32_t command) const = 0;
    virtual void Show(std::string_view icon, float seconds) {
        if (!icon.empty()) Set(icon, seconds);
    }
private:
    void TakeStack(const comms::DotStack& stack);
    std::string mCurrentWeaponJammingIcon;  // shown until a state says that the jamming has ended
};

class ModuleStatus final : public CombatStatus {
    std::string Graded(std::string_view icon, uint32_t grade) const override;
    bool BeginsWith(uint32_t command) const override;
};

// Ships can also be under mind control, and fight for the other side for a while.
class ShipStatus final : public CombatStatus {
public:
    explicit ShipStatus(CombatShipController& ship) : mShip(ship) {}
    void TakeEffects(const comms::CombatEntityState& entity);
    void Update(uint32_t milliseconds);
    bool IsInMindControlEffect() const { return mIsInMindControlEffect; }
    CombatEntityType EntityType() const;  // for the colour of its bar
    // Shows what the ship's player has for the whole battle, such as a pack's bonus.
    void ApplyCombatModifier(const std::vector<comms::CombatModifier>& modifiers);
    Event<CombatEntityType> OnMindControlUpdate;
private:
    bool TakeSpecial(const comms::EffectMessage& icon, const comms::CombatEntityState& entity) override;
    std::string Graded(std::string_view icon, uint32_t grade) const override;
    bool BeginsWith(uint32_t command) const override;
    void Show(std::string_view icon, float seconds) override;
    CombatShipController& mShip;
    bool mIsInMindControlEffect = false;
    std::string mCurrentMindControlIcon;
    float mMindControlDuration = 0, mMindControlLeft = 0;  // seconds
};

}  // namespace qd
