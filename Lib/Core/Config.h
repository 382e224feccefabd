#pragma once
#include "Lib/Core/Singleton.h"
#include "Platform/Base/Culture.h"
#include <string>

namespace qd {

// What the build, the server and the sign-in say about this client. Readers ask when they need a value. Main thread.
class Config : public Singleton<Config> {
public:
    std::string BUILD_MARK = "release-candidate-v1-v141050";
    std::string BUILD_ENV = "prod";                     // "sandbox" is the development environment
    int CLIENT_HARD_VERSION = 1;
    int CLIENT_SOFT_VERSION = 141050;

    std::string HOCKEY_APP_APPVERSION = "1.141050";     // how the crash-report service knows this client; without a
    std::string HOCKEY_APP_BUNDLEID;                    // bundle id no report is sent
    std::string HOCKEY_APP_ID;
    std::string HOCKEY_APP_DEVELOPMENT_BUNDLEID;        // the same for development builds
    std::string HOCKEY_APP_DEVELOPMENT_ID;
    std::string HOCKEY_APP_SERVICE;                     // scheme and host of the service

    std::string ENCRYPTION_KEY;                         // of scrambled configuration files, in ASCII; empty: none are read
    std::vector<std::string> DNS_TEST_HOSTS;            // looked up when the player can't connect

    std::string INSTALL_ID;                             // empty until start-up has read or made it
    std::string CLIENT_IP;
    std::string USER_ID = "1000";                       // this one means "not known yet"
    std::string USERID_OrLastKnown = "0";               // from an earlier run
    bool IsUserIdLastKnown() const { return USER_ID == "1000"; }

    std::string DEFAULT_LANGUAGE = "en_US";             // of the interface
    const Culture* CURRENT_CULTURE = &FindCulture("en-US");     // the same, for numbers and letter case
    bool ALLOW_ROMAN_NUMERALS = true;
    bool CHINESE_FILTERING = false;
    bool NO_SKULLS = false;
    bool WAIT_FOR_CDN_PATH = true;                      // content waits until its address is known; off for the built-in set
    bool LOG_INCLUDE_TIMESTAMP = true;
};

}  // namespace qd
