#pragma once
#include "Lib/Core/Components/ZelBehaviour.h"

namespace qd {

// While it is enabled, it turns problems and caught exceptions that the engine layer logs into reports.
class CrashReporter : public ZelBehaviour {
    DESCRIBED(CrashReporter, ZelBehaviour)
    DESCRIBED_END
public:
    // Call this when you catch an exception at the outermost level. From any thread.
    static void OnUnhandledException(const std::exception& error);
protected:
    void OnEnabled() override;
    void OnDisabled() override;
private:
    int mListener = 0;
};

}  // namespace qd
