#pragma once
#include "Game/Controllers/Meta/Fleets/ShipMoves.h"
#include "Lib/Engine/Components/Button/MultiStateButton.h"
#include "Lib/Engine/Components/Table/DynamicZelTableComponent.h"
#include "Lib/Engine/UIManagement/DialogController.h"

namespace qd {

// The hangar: the player's fleets, the ships of the chosen one, and those that are in none. A tap puts a ship in or takes it out.
class FleetsDialog : public DialogController {
    DESCRIBED(FleetsDialog, DialogController)
public:
    REQUIRED_FIELD(WeakRef<DynamicZelTableComponent>, m_Fleets);
    REQUIRED_FIELD(WeakRef<DynamicZelTableComponent>, m_Ships);
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, m_Fleet);             // all below it shows the chosen fleet
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Slots);      // its cards, in order
    REQUIRED_FIELD(WeakRef<MultiStateButton>, m_Repair);
    REQUIRED_FIELD(WeakRef<MultiStateButton>, m_Launch);
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Recall);     // in its place while the fleet is out
    METHOD(OnRecallClick);
    METHOD(OnRepairClick);
    METHOD(OnLaunchClick);
    DESCRIBED_END

    static void Open();
    static bool CanOpen();
    void OnRepairClick();
    void OnLaunchClick();
    void OnRecallClick();
    void TakeOut(int slot);
protected:
    void OnCreated() override;
    void OnFrame() override;
    void OnZelDestroy() override;
private:
    void ResponseOnCombat(bool isAttacked) { if (isAttacked) Close(); }
    void ResponseOnFleet(const Value& item, std::string_view path);
    void ResponseOnShip(const Value& item, std::string_view path);
    void ResponseOnChange() { mHasChanged = true; }
    void Refresh();
    std::string mFleetId;
    std::vector<std::string> mFree;                     // places of the ships that are listed
    bool mHasChanged = true;
    const Ref<ShipMoves> mMoves = New<ShipMoves>();
};

// One of its six places.
class FleetShipCard : public ZelBehaviour {
    DESCRIBED(FleetShipCard, ZelBehaviour)
public:
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, m_Ship);
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Empty);
    METHOD(OnShipClick);
    DESCRIBED_END
    void Show(const std::string& shipPath, int slot);   // an empty path: nobody
    void OnShipClick();
private:
    int mSlot = 0;
};

}  // namespace qd
