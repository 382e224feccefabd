#pragma once
#include "Game/Controllers/PendingOrder.h"
#include "Platform/Base/Event.h"

namespace qd {

class NameValidator;

// Lets the player choose their own name. It checks whether the name is free while the player types. `Take` then
// requests the name from the server. Main thread.
class PlayerNameChange : public Disposable {
public:
    explicit PlayerNameChange(NameValidator& field);
    static std::string Current();  // the present name, as other players see it
    void Take(std::string_view name);
    bool IsWaiting() const { return mOrder->IsWaiting(); }

    Event<> OnTaken;
    Event<> OnWaiting;
private:
    void ResponseOnBase();
    void ResponseOnEnd();
    const WeakRef<NameValidator> mField;
    const Ref<PendingOrder> mOrder = New<PendingOrder>();
    std::string mBefore = Current();
};

}  // namespace qd
