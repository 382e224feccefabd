#pragma once
#include "Platform/Base/Object.h"
#include <map>
#include <string>

namespace qd {

class PictureChooser;

struct DesktopSettings {
    // The web address or command with which the game was started.
    std::string Link;
    std::string StoreAddress;    // the game's page in its store
    std::string SupportAddress;  // the page with frequent questions and their answers
    // JSON with settings that replace the client's built-in ones; can be empty. The object "manifest" in it has the
    // settings of a phone's app, such as keys.
    std::string ServerConfiguration;
};

// Lets the game run on a desktop as if it ran on a phone. As long as this object exists, the game can call a phone's
// functions through `Phone`. Developers can choose with `PhoneSimulationOptions` how some of these functions answer.
// Main thread only.
class Desktop : public ZelObject {
public:
    explicit Desktop(DesktopSettings settings = {});
    ~Desktop();
    // Sends the messages that a phone's app sends first. Must be called before the game reads its configuration.
    void PostFirstMessages();
private:
    void AddMethods();
    void AddAchievements();
    void AddAgeVerification();
    bool ChoosePicture();  // returns false if the system has no window for choosing files
    DesktopSettings mSettings;
    std::map<std::string, std::string, std::less<>> mManifest;
    std::unique_ptr<PictureChooser> mChooser;
};

}  // namespace qd
