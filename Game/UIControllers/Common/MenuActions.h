// The actions of the context menu's buttons. Source files list their actions in tables such as this one:
//     static const MenuAction<ModuleController> LAB_MENU[] = {
//         {ContextButton::Research, [](ModuleController& lab) { OpenDialog<ResearchDialogInitData>(lab.Id()); }}};
//     static const MenuActions<ModuleController> LAB(LAB_MENU);
#pragma once
#include "Game/Controllers/ObjectController.h"
#include "Game/Doors/ContextButton.h"
#include "Platform/Math/Vector.h"
#include <span>

namespace qd {

template <class T> struct MenuAction {
    ContextButton Button;
    void (*Run)(T& target);
    // Returns why the action is impossible, or an empty text if it is possible.
    std::string (*WhyNot)(const T& target) = nullptr;
};

// Looks up a button's action in all tables. The first row that fits the target is used, and rows for any object come
// last.
class MenuActionList {
public:
    enum class Priority { FIRST, NEXT, LAST };
    // Returns false if no table has an action for this button and target.
    static bool Run(ObjectController& target, ContextButton button);
    static std::string WhyNot(const ObjectController& target, ContextButton button);
    static bool Knows(const ObjectController& target, ContextButton button);
    static bool HasRow(ContextButton button);  // whether there is an action for this button and any target
protected:
    explicit MenuActionList(Priority priority);
    ~MenuActionList() = default;
    virtual bool TryRun(ObjectController& target, ContextButton button) const = 0;
    virtual bool TryAsk(const ObjectController& target, ContextButton button, std::string& reason) const = 0;
    virtual bool Has(ContextButton button) const = 0;
private:
    // a plain pointer, because the tables are created before `main` and add themselves to this list
    static inline MenuActionList* sFirst = nullptr;
    MenuActionList* mNext;
    const Priority mPriority;
};

template <class T> class MenuActions final : MenuActionList {
public:
    explicit MenuActions(std::span<const MenuAction<T>> rows, Priority priority = Priority::NEXT)
        : MenuActionList(priority), mRows(rows) {}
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

struct EmptySpaceAction {
    ContextButton Button;
    void (*Run)(Vector2 place);
    std::string (*WhyNot)(Vector2 place) = nullptr;
    bool (*IsOffered)() = nullptr;  // if null, the action is always offered
};
struct EmptySpaceActions {
    explicit EmptySpaceActions(std::span<const EmptySpaceAction> rows) { sRows = rows; }
    static const EmptySpaceAction* Find(ContextButton button) {
        const auto row = std::ranges::find(sRows, button, &EmptySpaceAction::Button);
        return row == sRows.end() || (row->IsOffered && !row->IsOffered()) ? nullptr : &*row;
    }
private:
    static constinit inline std::span<const EmptySpaceAction> sRows;
};

}  // namespace qd
