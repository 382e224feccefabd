#pragma once
#include "Game/Controllers/PendingOrder.h"
#include "Platform/Base/Event.h"

namespace qd {

class CheckedName;

// The player's own name, which can be chosen in two dialogs: checks whether it is free while they type, and orders it.
// A popup tells if the server refuses the name or doesn't answer. A late answer counts as well. Main thread.
class OwnName : public Disposable {
public:
    explicit OwnName(CheckedName& field);
    static std::string Current();  // the name as players read it
    void Take(std::string_view name);
    bool IsWaiting() const { return mOrder->IsWaiting(); }

    Event<> OnTaken;
    Event<> OnWaiting;  // raised when it begins or ceases to wait for the answer
private:
    void ResponseOnBase();
    void ResponseOnEnd();
    const WeakRef<CheckedName> mField;
    const Ref<PendingOrder> mOrder = New<PendingOrder>();
    std::string mBefore = Current();
};

}  // namespace qd
