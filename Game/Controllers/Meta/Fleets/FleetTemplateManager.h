#pragma once
#include "Lib/Core/Logger.h"
#include "Platform/Base/Call.h"
#include "Platform/Base/Disposable.h"

namespace qd {

class BaseController;

// Fetches definitions of fleets that the server has made at run time and the client doesn't know yet. All that are
// asked for in a frame go out together. The default replaces a definition that doesn't come, so each callback is
// called. Main thread.
class FleetTemplateManager : public Disposable {
    using Text = std::string_view;
public:
    using Loaded = CallWith<Text>;  // gets the template's name
    static constexpr Text DEFAULT_TEMPLATE = ">!/objects.FleetTemplateAsteroid0001";
    static constexpr size_t MAX_TEMPLATES_PER_REQUEST = 10;
    static constexpr double MAX_WAIT = 5;  // seconds

    explicit FleetTemplateManager(BaseController& base);
    void Update();  // once a frame
    static bool RequiresRequest(Text name);
    void RequestFleetTemplate(Text name, Ref<Loaded> callback);  // calls back at once if the definition is there
    // called when the server has sent all definitions that it has for this request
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
    std::vector<Request> mRequests;        // the oldest first
    inline static int sNextRequestId = 0;  // not reset in a new session, as old answers may still come
};

}  // namespace qd
