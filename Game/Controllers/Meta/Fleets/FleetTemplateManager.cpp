#include "Game/Controllers/Meta/Fleets/FleetTemplateManager.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Doors/FleetTemplates.h"
#include "Lib/Core/Utils/TimeManager.h"

namespace qd {

static std::string PathOfTemplate(std::string_view name) { return "objects." + std::string(name); }

FleetTemplateManager::FleetTemplateManager(BaseController& base) : mBase(&base) {
    base.OnFleetTemplatesSent.Add<&FleetTemplateManager::OnRequestResponse>(this);
    doors::FleetTemplates::Request.Set<&FleetTemplateManager::RequestFleetTemplate>(this);
}

bool FleetTemplateManager::RequiresRequest(Text name) {
    return !name.empty() && name != "p" && !Context::Root().Exists(PathOfTemplate(name));
}

void FleetTemplateManager::RequestFleetTemplate(Text name, Ref<Loaded> callback) {
    if (RequiresRequest(name)) RequestedTemplateFor(name).Callbacks.push_back(std::move(callback));
    else callback->Process(name);
}

FleetTemplateManager::RequestedTemplate& FleetTemplateManager::RequestedTemplateFor(Text name) {
    for (Request& request : mRequests)
        for (RequestedTemplate& requested : request.Templates)
            if (requested.Name == name) return requested;
    const auto hasRoom = [](const Request& request) {
        return request.Id == -1 && request.Templates.size() < MAX_TEMPLATES_PER_REQUEST;
    };
    auto found = std::ranges::find_if(mRequests, hasRoom);
    if (found == mRequests.end())
        found = mRequests.insert(found, Request{-1, TimeManager::GetTimeSeconds() + MAX_WAIT, {}});
    return found->Templates.emplace_back(RequestedTemplate{std::string(name), {}});
}

void FleetTemplateManager::Update() {
    if (mRequests.empty()) return;
    for (Request& request : mRequests)
        if (request.Id == -1) Send(request);
    const double now = TimeManager::GetTimeSeconds();
    while (!mRequests.empty() && !IsDisposed()) {
        const auto late = std::ranges::find_if(
            mRequests, [&](const Request& request) { return request.Deadline <= now; });
        if (late == mRequests.end()) return;
        const Request request = std::move(*late);
        mRequests.erase(late);
        Finish(request);
    }
}

// Sends the request through an object of the base. Until the server has sent this object, nothing happens, and `Update`
// tries again later.
void FleetTemplateManager::Send(Request& request) {
    const Ref<BaseController> base = mBase.Hold();
    const Ref<BaseObjectController> knows = base ? base->GetMainBaseObject(BaseNames::TAG_PEAK_PLAY) : nullptr;
    if (!knows) return;
    request.Id = sNextRequestId++;
    std::vector<std::string> names;
    for (const RequestedTemplate& requested : request.Templates) names.push_back(requested.Name);
    base->BaseComms()->GetFleetTemplates(knows->Id(), request.Id, names);
}

void FleetTemplateManager::OnRequestResponse(int requestId) {
    const auto found = std::ranges::find(mRequests, requestId, &Request::Id);
    if (found == mRequests.end() || requestId < 0) {
        if (requestId < 0 || requestId >= sNextRequestId)
            log.Remote("CRITICAL.FleetTemplateManager.OnRequestResponse", "Received unexpected response id");
        return;  // the answer has come too late
    }
    const Request request = std::move(*found);
    mRequests.erase(found);
    Finish(request);
}

void FleetTemplateManager::Finish(const Request& request) {
    for (const RequestedTemplate& requested : request.Templates) {
        if (RequiresRequest(requested.Name)) {
            log.Remote("ERROR.FleetTemplateManager.OnRequestResponse", "Template ", requested.Name,
                " does not exists on server.");
            Context::Root().SetItem(PathOfTemplate(requested.Name) + "._inherits", DEFAULT_TEMPLATE);
        }
        for (const Ref<Loaded>& callback : requested.Callbacks) {
            try {
                callback->Process(requested.Name);
            } catch (const std::exception& error) {  // the other callbacks must still be called
                log.Remote("CRITICAL.FleetTemplateManager.OnRequestResponse",
                    "Exception thrown while trying to run callback for ", requested.Name, " Exception: ", error.what());
            }
        }
    }
}

}  // namespace qd
