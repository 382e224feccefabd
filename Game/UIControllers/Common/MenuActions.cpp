#include "Game/UIControllers/Common/MenuActions.h"

namespace qd {

MenuActionList::MenuActionList(Priority priority) : mPriority(priority) {
    MenuActionList** place = &sFirst;
    while (*place && (*place)->mPriority <= priority) place = &(*place)->mNext;
    mNext = std::exchange(*place, this);
}

bool MenuActionList::Run(ObjectController& target, ContextButton button) {
    const MenuActionList* list = sFirst;
    while (list && !list->TryRun(target, button)) list = list->mNext;
    return list;
}

std::string MenuActionList::WhyNot(const ObjectController& target, ContextButton button) {
    std::string reason;
    const MenuActionList* list = sFirst;
    while (list && !list->TryAsk(target, button, reason)) list = list->mNext;
    return reason;
}

bool MenuActionList::Knows(const ObjectController& target, ContextButton button) {
    std::string reason;
    const MenuActionList* list = sFirst;
    while (list && !list->TryAsk(target, button, reason)) list = list->mNext;
    return list;
}

bool MenuActionList::HasRow(ContextButton button) {
    const MenuActionList* list = sFirst;
    while (list && !list->Has(button)) list = list->mNext;
    return list;
}

}  // namespace qd
