#pragma once
#include "Lib/Core/Components/ZelBehaviour.h"

namespace qd {

// Turns what the engine layer logs as a problem or a caught exception into reports, while it is enabled.
class CrashReporter : public ZelBehaviour {
    DESCRIBED(CrashReporter, ZelBehaviour)
    DESCRIBED_END
public:
    // Call it when you catch an exception that nobody else has caught. From any thread.
    static void OnUnhandledException(const std::exception& error);
protected:
    void OnEnabled() override;
    void OnDisabled() override;
private:
    int mListener = 0;
};

}  // namespace qd
