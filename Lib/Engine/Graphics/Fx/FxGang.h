#pragma once
#include "Platform/Base/Disposable.h"

namespace qd {

class FxObject;
struct FxObjectEventParams;

// Small things that fly around an effect and belong to it.
class FxGang : public Disposable {
public:
    static Ref<FxGang> Make(const FxObjectEventParams& event, FxObject& parent);           // null when there is none for it
    virtual void Update(float dt) = 0;                  // once a frame, after its parent has moved
};

}  // namespace qd
