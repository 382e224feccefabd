#pragma once
#include "Lib/Core/Logger.h"
#include "Platform/Base/Call.h"
#include "Platform/Base/Disposable.h"

namespace qd {

class BaseController;

// Requests definitions of fleets from the server. The server creates these definitions while it runs, so the game's own
// definitions don't include them. The names that were requested in one frame are sent together. If the server doesn't
// send a definition, a default one replaces it, so that every request is answered. Main thread.
class FleetTemplateManager : public Disposable {
    using Text = std::string_view;
public:
    using Loaded = CallWith<Text>;  // called with the name of the definition
    static constexpr Text DEFAULT_TEMPLATE = ">!/objects.FleetTemplateAsteroid0001";
    static constexpr size_t MAX_TEMPLATES_PER_REQUEST = 10;
    static constexpr double MAX_WAIT = 5;  // seconds

    explicit FleetTemplateManager(BaseController& base);
    void Update();
    static bool RequiresRequest(Text name);
    // if the client already has the definition, `callback` is called at once
    void RequestFleetTemplate(Text name, Ref<Loaded> callback);
    // Call it when the server has sent all definitions that it has for this request.
    void OnRequestResponse(int requestId);
private:
    static constexpr Logger log = Log::GetLoggerForClass<FleetTemplateManager>();
    struct RequestedTemplate {
        std::string Name;
        std::vector<Ref<Loaded>> Callbacks;
    };
    struct Request {
        int Id = -1;  // -1: the request hasn't been sent
        double Deadline = 0;
        std::vector<RequestedTemplate> Templates;
    };
    RequestedTemplate& RequestedTemplateFor(Text name);
    void Send(Request& request);
    static void Finish(const Request& request);
    const WeakRef<BaseController> mBase;
    std::vector<Request> mRequests;
    // Isn't reset in a new session, since answers to old requests may still come.
    inline static int sNextRequestId = 0;
};

}  // namespace qd
