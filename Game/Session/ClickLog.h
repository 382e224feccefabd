#pragma once
#include "Lib/Core/Logger.h"
#include "Platform/Base/Disposable.h"

namespace qd {

class SceneObject;

// Writes to the log what the player presses, which helps to explain failures.
class ClickLog : public Disposable {
public:
    ClickLog();
private:
    static constexpr Logger log = Log::GetLoggerForClass<ClickLog>();
    void OnAnyClicked(SceneObject* object);
};

}  // namespace qd
