#pragma once
#include "Lib/Core/Components/ZelBehaviour.h"

namespace qd {

// Sends reports to the developers while it is enabled: the problems and caught exceptions that the engine layer logs.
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
