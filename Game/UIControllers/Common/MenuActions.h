// What the buttons of the context menu do, in rows beside the family that does it:
//     static const MenuAction<ModuleController> LAB_MENU[] = {{ContextButton::Research, [](ModuleController& lab) { OpenDialog<ResearchDialogInitData>(lab.Id()); }}};
//     static const MenuActions<ModuleController> LAB(LAB_MENU);
#pragma once
#include "Game/Controllers/ObjectController.h"
#include "Game/Doors/ContextButton.h"
#include "Platform/Math/Vector.h"
#include <span>

namespace qd {

template <class T> struct MenuAction {  // for targets of that class
    ContextButton Button;
    void (*Run)(T& target);
    // what the player reads beside the button, which is off then; empty: it is possible
    std::string (*WhyNot)(const T& target) = nullptr;
};

// All rows of all families. The first row that fits a target is used: those of fleets are asked first, those for any
// object last.
class MenuActionList {
public:
    enum class Asked { FIRST, NEXT, LAST };
    // false: nobody does that with this target
    static bool Run(ObjectController& target, ContextButton button);
    static std::string WhyNot(const ObjectController& target, ContextButton button);
    static bool Knows(const ObjectController& target, ContextButton button);  // somebody does that
    static bool HasRow(ContextButton button);                                 // with any target
protected:
    explicit MenuActionList(Asked asked);
    ~MenuActionList() = default;
    virtual bool TryRun(ObjectController& target, ContextButton button) const = 0;
    virtual bool TryAsk(const ObjectController& target, ContextButton button, std::string& reason) const = 0;
    virtual bool Has(ContextButton button) const = 0;
private:
    static inline MenuActionList* sFirst = nullptr;  // needs no memory before main()
    MenuActionList* mNext;
    const Asked mAsked;
};

template <class T> class MenuActions final : MenuActionList {
public:
    explicit MenuActions(std::span<const MenuAction<T>> rows, Asked asked = Asked::NEXT)
        : MenuActionList(asked), mRows(rows) {}
private:
    const MenuAction<T>* Find(ContextButton button) const {
        const auto row = std::ranges::find(mRows, button, &MenuAction<T>::Button);
        return row == mRows.end() ? nullptr : &*row;
    }
    bool TryRun(ObjectController& target, ContextButton button) const override {
        auto* own = dynamic_cast<T*>(&target);
        const MenuAction<T>* row = own ? Find(button) : nullptr;
        if (row) row->Run(*own);
        return row;
    }
    bool TryAsk(const ObjectController& target, ContextButton button, std::string& reason) const override {
        const auto* own = dynamic_cast<const T*>(&target);
        const MenuAction<T>* row = own ? Find(button) : nullptr;
        if (row && row->WhyNot) reason = row->WhyNot(*own);
        return row;
    }
    bool Has(ContextButton button) const override { return Find(button); }
    const std::span<const MenuAction<T>> mRows;
};

// The same for a place of the game, such as empty space on a map.
struct PlaceAction {
    ContextButton Button;
    void (*Run)(Vector2 place);
    std::string (*WhyNot)(Vector2 place) = nullptr;
    bool (*IsOffered)() = nullptr;  // null: always
};
struct PlaceActions {
    explicit PlaceActions(std::span<const PlaceAction> rows) { sRows = rows; }
    static const PlaceAction* Find(ContextButton button) {
        const auto row = std::ranges::find(sRows, button, &PlaceAction::Button);
        return row == sRows.end() || (row->IsOffered && !row->IsOffered()) ? nullptr : &*row;
    }
private:
    static constinit inline std::span<const PlaceAction> sRows;
};

}  // namespace qd
