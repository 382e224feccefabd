#pragma once
#include "Lib/Core/Singleton.h"
#include "Platform/Base/Text.h"
#include <map>

namespace qd {

// What the player came for: a link in a notification, on a page or in another program. It is the address of a page, or
// a place in the game, such as "launch=itemmarket&category=skins". Each one is carried out once, and a newer one takes
// the place of one that still waits. Main thread.
class LaunchParams : public Singleton<LaunchParams> {
public:
    using Map = std::map<std::string, std::string, std::less<>>;
    enum class When { BEFORE_GAME, IN_GAME };  // before, only pages are opened

    void Process(When when);
    void PushManualLaunchCommand(std::string_view text) { mManuallySetLaunchParam = text; }
    const Map& Params();  // the newest that there are
private:
    void ParseLaunchString(std::string_view text);
    Map mParams;
    std::string mManuallySetLaunchParam;  // came while the game runs
    bool mTriggerNow = false;
};

}  // namespace qd
