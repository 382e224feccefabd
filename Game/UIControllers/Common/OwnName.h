#pragma once
#include "Game/Controllers/Patience.h"
#include "Platform/Base/Event.h"

namespace qd {

class CheckedName;

// The player's own name, which two dialogs let them choose: whether it is free while they type, and the order for it
// until it is theirs. A refusal and a silence are told; the name that comes late counts as well. Main thread.
class OwnName : public Disposable {
public:
    explicit OwnName(CheckedName& field);
    static std::string Current();  // as players read it
    void Take(std::string_view name);
    bool IsWaiting() const { return mOrder->IsWaiting(); }

    Event<> OnTaken;
    Event<> OnWaiting;  // it waits for the answer, or no more
private:
    void ResponseOnBase();
    void ResponseOnEnd();
    const WeakRef<CheckedName> mField;
    const Ref<Patience> mOrder = New<Patience>();
    std::string mBefore = Current();
};

}  // namespace qd
