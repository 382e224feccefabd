#include "Game/Session/RootView.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Data/GameState.h"
#include <algorithm>

namespace qd {

RootView::RootView(Ref<BaseGatewayConnection> baseComms, Ref<GameState> gameState) { AddJobs(baseComms, gameState); }
RootView::~RootView() = default;

void RootView::Update(float dt) {
    for (size_t i = 0; i < mJobs.size() && !IsDisposed(); ++i)
        if (mJobs[i].Update) mJobs[i].Update(mJobs[i].Object, dt);
}
// The last one first: whoever asks for a view while the base ends is ignored.
void RootView::Dispose() {
    if (IsDisposed()) return;
    Disposable::Dispose();
    for (size_t i = mJobs.size(); i-- > 0;)
        if (mJobs[i].Dispose) mJobs[i].Dispose(mJobs[i].Object);
}
void* RootView::Find(const std::type_info& type) const {
    const auto job = std::ranges::find_if(mJobs, [&](const Job& held) { return *held.Type == type; });
    if (job == mJobs.end()) throw std::logic_error("the root view has no such job: " + TypeName(type));
    return job->Object;
}

}  // namespace qd
