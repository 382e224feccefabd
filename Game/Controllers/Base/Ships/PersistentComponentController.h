#pragma once
#include "Game/Controllers/Base/Ships/ComponentController.h"

namespace qd {

// A component that the player owns and can move between ships and buildings. Its definition counts the player's
// components of this type: "numFree" can still be used, "numEquipped" are in ships, buildings or unsaved designs, or
// are reserved for a ship that is being built.
class PersistentComponentController : public ComponentController {
    using Text = std::string_view;
public:
    void Init() override;
    void Dispose() override;
    bool DispatchEvent(Tokens line) override {
        return EVENTS.Dispatch(*this, line) || ComponentController::DispatchEvent(line);
    }
    void GetInfo(std::string& text) const override;
    void AddReservation();
    void RemoveReservation();
    // the ship or building that has the component; null if only a design has it
    BaseObjectController* EquippedTo() const;

    static bool IsTagPersistentComponent(Text tag) { return tag == "PersistentComponent" || tag == "PersistentWeapon"; }
    static bool IsPersistentComponent(const Context& definition) {
        return IsTagPersistentComponent(definition.GetValueOrElse("tag", ""));
    }
    // Like `IsPersistentComponent` and `HasUnusedComponent`, but also true for components that the player gets from a
    // token, an item in the inventory.
    static bool IsPersistentComponentWithToken(const Context& definition);
    static bool HasFreePersistentWithToken(const Context& definition);
    static bool HasUnusedComponent(const Context& definition) {
        return definition.GetValueOrElse("numFreeTotal", 0) > 0;
    }
    static bool PlayerHasComponent(const Context& definition, bool includesReplacement);
    // The paths of the definitions of all persistent components, without duplicates.
    static std::vector<std::string> GetUniquePersistentComponents(const BaseController& base);
    // The paths of all ships and buildings that have a component of this type.
    static std::vector<std::string> GetEquippedListOfPersistentType(const BaseController& base, Text itemType);
    static void ReserveComponents(const BaseController& base, std::span<const std::string> ids, bool isReserved);

protected:
    bool CountsDesigns() const override { return true; }
    void OnHoldersChanged() override;
private:
    static constexpr Logger log = Log::GetLoggerForClass<PersistentComponentController>();
    static const LineTable<PersistentComponentController> EVENTS;
    void Count(int free, int equipped) const;
    Ref<Context> mType;  // the component's definition, which has the counts
    bool mIsUsed = false;
    int mReservedRefs = 0;
};
class PersistentWeaponController : public WeaponOf<PersistentComponentController> {};

}  // namespace qd
