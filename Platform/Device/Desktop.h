#pragma once
#include "Platform/Base/Object.h"
#include <map>
#include <string>

namespace qd {

class PictureChooser;

struct DesktopSettings {
    // The launch command or web address with which the game was started.
    std::string Link;
    std::string StoreAddress;    // the game's page in its store
    std::string SupportAddress;  // the page with questions and answers
    // JSON that changes values which were built into the client; can be empty. Its object "manifest" has values that a
    // phone's app has in its manifest, such as keys.
    std::string ServerConfiguration;
};

// Imitates the phone as long as this object exists. It adds the functions of a desktop to `Phone`. The `Scenario` says
// how the others answer. Main thread.
class Desktop : public ZelObject {
public:
    explicit Desktop(DesktopSettings settings = {});
    ~Desktop();
    // Sends the messages with which a phone's app begins. Call it before the game reads its configuration.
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
