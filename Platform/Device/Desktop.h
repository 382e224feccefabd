#pragma once
#include "Platform/Base/Object.h"
#include <map>
#include <string>

namespace qd {

class PictureChooser;

struct DesktopSettings {
    // what the game was started for: a launch command or a web address
    std::string Link;
    std::string StoreAddress;    // the game's page in its store
    std::string SupportAddress;  // the page with questions and answers
    // JSON that changes what the client was built with; may be empty. Its object "manifest" has what a phone's app is
    // built with, such as keys.
    std::string ServerConfiguration;
};

// Stands in for the phone while it lives: fills `Phone` with what a desktop can do. The `Scenario` says how the rest
// answers. Main thread.
class Desktop : public ZelObject {
public:
    explicit Desktop(DesktopSettings settings = {});
    ~Desktop();
    // The messages with which a phone's app begins. They must come before the game looks at its configuration.
    void PostFirstMessages();
private:
    void AddMethods();
    void AddAchievements();
    void AddAgeVerification();
    bool ChoosePicture();  // false: the system has no window for it
    DesktopSettings mSettings;
    std::map<std::string, std::string, std::less<>> mManifest;
    std::unique_ptr<PictureChooser> mChooser;
};

}  // namespace qd
