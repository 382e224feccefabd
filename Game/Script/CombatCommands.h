#pragma once
#include "Game/Views/Battle/TutorialBattleRestrictions.h"
#include "Lib/Engine/Script/ScriptFunctionLibrary.h"

namespace qd {

class CombatController;
class CombatObjectController;
class CombatView;
class Ship;

// Commands for the battle of a lesson. They limit which orders the player can give, and wait for certain orders. Ships
// and buildings are given by their tags, which come from the server.
class CombatCommands : public ScriptFunctionLibrary {
    using Text = std::string_view;
    using MovementType = TutorialBattleRestrictions::MovementType;
public:
    ScriptCommands GetCommands() const override;
    Entity* GetEntity(Text tag) override;
private:
    static constexpr Logger log = Log::GetLoggerForClass<CombatCommands>();
    void ResumeCombat();
    void ResumeCombatId(int id);
    void SetParticipantNames(Text enemy, Text player);
    void SetParticipantLevels(int enemy, int player);
    void SetCombatEndExpected();

    void SelectAllShips();
    void DeselectAllShips();
    void SelectShipEntity(Text tag);
    void SetPrimarySelectedShip(Text tag) { SelectShipEntity(tag); }
    void LimitSelectionToShip(Text tag);
    void ClearShipSelectionLimiter() { LimitSelectionToShip({}); }
    template <auto RULE> void SetRuleOff(bool isOff);  // `RULE` is a member of `TutorialBattleRestrictions`
    template <auto RULE> void SetRuleOn(bool isOn) { SetRuleOff<RULE>(!isOn); }
    void ForceAIUIState(bool isOn);

    void WaitForShipSelect(Text tag);
    void WaitForEntityEnterGridSquare(Text tag, int x, int y);
    void WaitForMoveCommandInGridSquare(MovementType type, int x, int y);
    void WaitForShipToRotate(float minAngle, float maxAngle) { WaitForRotation(minAngle, maxAngle, true); }
    void WaitForShipToRotateAllowInvalid(float minAngle, float maxAngle) { WaitForRotation(minAngle, maxAngle, false); }
    void WaitForShipToRotateAnyDir() { WaitForRotation(-180, 180, false); }
    void WaitForRotation(float minAngle, float maxAngle, bool refusesOthers);
    void PlayTouchRotateSequence(Text ship, Text whileHeld, Text whileNot);
    void WaitForAttack(Text tag);
    void WaitForEntityDeath(Text tag);

    CombatController* Battle() const;
    CombatView* View() const;  // logs an error if no battle is shown
    CombatObjectController* Find(Text tag) const;
    Ship* FindShip(Text tag) const;
};

}  // namespace qd
