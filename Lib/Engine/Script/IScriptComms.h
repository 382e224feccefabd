#pragma once
#include <string_view>

namespace qd {

// Sends the client's answers to scripts, which run on the server.
class IScriptComms {
public:
    virtual ~IScriptComms() = default;
    virtual void SkipTutorial() = 0;
    virtual void ResumeScript(std::string_view id, std::string_view responseId) = 0;
    virtual void ReturnScriptVariable(std::string_view id, std::string_view responseId, std::string_view data) = 0;
    virtual void SendClientScriptVersion(std::string_view id, int version) = 0;
};

// Functions for the developers' console.
class IScriptDebug {
public:
    virtual ~IScriptDebug() = default;
    virtual void DebugCommand(std::string_view debugMsg) = 0;
};

}  // namespace qd
