#pragma once
#include "Lib/Core/Logger.h"
#include "Platform/Base/Disposable.h"

namespace qd {

class SceneObject;

// Writes down what the player presses, for whoever reads the log of a failure.
class ClickLog : public Disposable {
public:
    ClickLog();
private:
    static constexpr Logger log = Log::GetLoggerForClass<ClickLog>();
    void OnAnyClicked(SceneObject* object);
};

}  // namespace qd
