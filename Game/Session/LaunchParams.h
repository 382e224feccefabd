#pragma once
#include "Lib/Core/Singleton.h"
#include "Platform/Base/Text.h"
#include <map>

namespace qd {

// Opens the target of a link from a notification, a page or another program. The target is a page, or a place in the
// game, such as "launch=itemmarket&category=skins". A newer link replaces one that is still waiting. Main thread.
class LaunchParams : public Singleton<LaunchParams> {
public:
    using Map = std::map<std::string, std::string, std::less<>>;
    enum class When { BEFORE_GAME, IN_GAME };  // before the game is shown, only pages can be opened

    void Process(When when);
    void PushManualLaunchCommand(std::string_view text) { mManuallySetLaunchParam = text; }
    const Map& Params();
private:
    void ParseLaunchString(std::string_view text);
    Map mParams;
    std::string mManuallySetLaunchParam;  // a link that came while the game was running
    bool mTriggerNow = false;
};

}  // namespace qd
