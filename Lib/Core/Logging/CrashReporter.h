#pragma once
#include "Lib/Core/Components/ZelBehaviour.h"

namespace qd {

// The engine layer logs problems and caught exceptions. While this component is enabled, it reports them to the
// developers.
class CrashReporter : public ZelBehaviour {
    DESCRIBED(CrashReporter, ZelBehaviour)
    DESCRIBED_END
public:
    // Reports an exception that nothing else has caught. Any thread may call this.
    static void OnUnhandledException(const std::exception& error);
protected:
    void OnEnabled() override;
    void OnDisabled() override;
private:
    int mListener = 0;
};

}  // namespace qd
