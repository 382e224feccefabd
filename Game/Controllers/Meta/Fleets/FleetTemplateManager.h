#pragma once
#include "Lib/Core/Logger.h"
#include "Platform/Base/Call.h"
#include "Platform/Base/Disposable.h"

namespace qd {

class BaseController;

// Requests definitions of fleets that the server has created at run time, and that the client doesn't have yet. The
// names of one frame are sent together. If a definition doesn't arrive, a default one replaces it, so every callback is
// called. Main thread.
class FleetTemplateManager : public Disposable {
    using Text = std::string_view;
public:
    using Loaded = CallWith<Text>;  // the value is the template's name
    static constexpr Text DEFAULT_TEMPLATE = ">!/objects.FleetTemplateAsteroid0001";
    static constexpr size_t MAX_TEMPLATES_PER_REQUEST = 10;
    static constexpr double MAX_WAIT = 5;  // seconds

    explicit FleetTemplateManager(BaseController& base);
    void Update();  // once a frame
    static bool RequiresRequest(Text name);
    // if the client has the definition already, the callback is called at once
    void RequestFleetTemplate(Text name, Ref<Loaded> callback);
    // Called when the server has sent all definitions that it has for this request.
    void OnRequestResponse(int requestId);
private:
    static constexpr Logger log = Log::GetLoggerForClass<FleetTemplateManager>();
    struct Wish {
        std::string Name;
        std::vector<Ref<Loaded>> Callbacks;
    };
    struct Request {
        int Id = -1;  // -1 until the request is sent
        double Deadline = 0;
        std::vector<Wish> Wishes;
    };
    Wish& WishFor(Text name);
    void Send(Request& request);
    static void Finish(const Request& request);
    const WeakRef<BaseController> mBase;
    std::vector<Request> mRequests;  // the oldest one first
    // not reset for a new session, because answers to old requests may still arrive
    inline static int sNextRequestId = 0;
};

}  // namespace qd
