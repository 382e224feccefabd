#pragma once
#include "Game/Controllers/Base/Ships/ComponentController.h"

namespace qd {

// A piece that the player owns and moves between ships and modules. Its definition says how many of its kind there are:
// "numFree" and "numEquipped", which stands in something, an unsaved design too, or is promised to a ship that is being
// built.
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
    BaseObjectController* EquippedTo() const;  // the ship or module; null when only a design has it

    static bool IsTagPersistentComponent(Text tag) { return tag == "PersistentComponent" || tag == "PersistentWeapon"; }
    static bool IsPersistentComponent(const Context& definition) {
        return IsTagPersistentComponent(definition.GetValueOrElse("tag", ""));
    }
    // Items of the store that bring such a component count as well.
    static bool IsPersistentComponentWithToken(const Context& definition);
    static bool HasFreePersistentWithToken(const Context& definition);
    static bool HasUnusedComponent(const Context& definition) {
        return definition.GetValueOrElse("numFreeTotal", 0) > 0;
    }
    static bool PlayerHasComponent(const Context& definition, bool includesReplacement);
    // The paths of the definitions, each of them once.
    static std::vector<std::string> GetUniquePersistentComponents(const BaseController& base);
    // The paths of the nodes that hold one of this type.
    static std::vector<std::string> GetEquippedListOfPersistentType(const BaseController& base, Text itemType);
    static void ReserveComponents(const BaseController& base, std::span<const std::string> ids, bool isReserved);

protected:
    bool CountsDesigns() const override { return true; }
    void OnHoldersChanged() override;
private:
    static constexpr Logger log = Log::GetLoggerForClass<PersistentComponentController>();
    static const LineTable<PersistentComponentController> EVENTS;
    void Count(int free, int equipped) const;
    Ref<Context> mType;  // its definition, in which the player's pieces are counted
    bool mIsUsed = false;
    int mReservedRefs = 0;
};
class PersistentWeaponController : public WeaponOf<PersistentComponentController> {};

}  // namespace qd
