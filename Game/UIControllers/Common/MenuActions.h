// The actions of the context menu's buttons. Each folder lists the actions that it can do in a table:
//     static const MenuAction<ModuleController> LAB_MENU[] = {{ContextButton::Research, [](ModuleController& lab) { OpenDialog<ResearchDialogInitData>(lab.Id()); }}};
//     static const MenuActions<ModuleController> LAB(LAB_MENU);
#pragma once
#include "Game/Controllers/ObjectController.h"
#include "Game/Doors/ContextButton.h"
#include "Platform/Math/Vector.h"
#include <span>

namespace qd {

template <class T> struct MenuAction {  // `T` is the class of the targets
    ContextButton Button;
    void (*Run)(T& target);
    // The reason why the action is impossible, which is shown beside the disabled button. Empty if it is possible.
    std::string (*WhyNot)(const T& target) = nullptr;
};

// All rows of all tables. The first row that fits the target is used: rows for fleets come first, rows for any object
// last.
class MenuActionList {
public:
    enum class Asked { FIRST, NEXT, LAST };
    // False if no row fits.
    static bool Run(ObjectController& target, ContextButton button);
    static std::string WhyNot(const ObjectController& target, ContextButton button);
    static bool Knows(const ObjectController& target, ContextButton button);  // whether a row fits
    static bool HasRow(ContextButton button);                                 // whether any target has this button
protected:
    explicit MenuActionList(Asked asked);
    ~MenuActionList() = default;
    virtual bool TryRun(ObjectController& target, ContextButton button) const = 0;
    virtual bool TryAsk(const ObjectController& target, ContextButton button, std::string& reason) const = 0;
    virtual bool Has(ContextButton button) const = 0;
private:
    static inline MenuActionList* sFirst = nullptr;  // a plain pointer, as the tables register themselves before `main`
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

// An action for a place instead of an object, such as empty space on a map.
struct PlaceAction {
    ContextButton Button;
    void (*Run)(Vector2 place);
    std::string (*WhyNot)(Vector2 place) = nullptr;
    bool (*IsOffered)() = nullptr;  // null: the action is always offered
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
