/*
 * Plays the game's side of a connection to a gateway and writes down what it hears. Making a
 * Session subscribes to the events first and then connects at once. After that, RunUntil turns the
 * frames, in which deadlines, posted calls and the gateway's update take their turn. The events
 * add lines to Heard, which tests search or compare as a whole. End must be called before a
 * session is given up, because it also leaves an event that all sessions share.
 */
#pragma once
#include "Lib/Engine/Comms/CommsEvents.h"
#include "Lib/Engine/Comms/GatewayConnection.h"
#include "Platform/Base/Clock.h"
#include "Platform/Base/MainThread.h"
#include "Platform/Net/Network.h"
#include "Platform/Net/Stream.h"
#include "Tests/Lib/Engine/Comms/GatewayScript.h"
#include <gtest/gtest.h>

namespace qd {

// Records everything that a session receives, one event on each line.
class Session : public Disposable {
public:
    Session(Clock::Manual& clock, std::vector<int> ports, std::string_view host = "localhost", std::string_view ip = "")
        : mClock(clock) {
        CommsEvents::OnCommsDisconnection.Add<&Session::HearLoss>(this);
        Gateway->OnConnected.Add<&Session::HearConnected>(this);
        Gateway->OnAuthenticated.Add<&Session::HearLogin>(this);
        Gateway->OnErrorResponse.Add<&Session::HearError>(this);
        Gateway->OnActionEvent.Add<&Session::HearAction>(this);
        Gateway->ConnectToServer(ip, host, std::move(ports));
    }
    // Runs frames until `isDone` returns true, for at most ten seconds. The test's clock only moves while `clockRuns`
    // returns true.
    bool RunUntil(const std::function<bool()>& isDone, const std::function<bool()>& clockRuns = [] { return false; }) {
        const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(10);
        while (!isDone() && std::chrono::steady_clock::now() < end) {
            // A frame sleeps for 0.2 milliseconds but moves the test's clock by a quarter of a
            // second, so minutes of waiting pass in moments.
            if (clockRuns()) mClock.Advance(0.25);
            Network::RunDeadlines();
            MainThread::RunPosted();
            Gateway->Update();
            EndFrame();
            std::this_thread::sleep_for(std::chrono::microseconds(200));
        }
        // The condition is asked once more here, so one that counts its calls sees an extra call.
        return isDone();
    }
    bool Has(std::string_view text) const { return Heard.find(text) != std::string::npos; }
    void End() {
        // Unsubscribes before disposing, so that a loss reported by Dispose isn't recorded.
        CommsEvents::OnCommsDisconnection.RemoveAll(this);
        Gateway->Dispose();
        EndFrame();
    }
    std::string Heard;
    const Ref<GatewayConnection> Gateway = New<GatewayConnection>();
private:
    void HearLoss(std::string_view message, std::string_view code) { Heard += fmt::format("{}: {}\n", code, message); }
    void HearConnected() { Heard += "connected\n"; }
    void HearLogin(const proto::AuthenticationResponse& response) {
        Heard += fmt::format("login {}\n", *response.authenticated);
    }
    void HearError(proto::ErrorCodes, std::string_view message) { Heard += fmt::format("error {}\n", message); }
    void HearAction(const proto::Action& action) {
        // Throws before anything is written, so this action leaves no line in Heard.
        if (action.actionId == 666) throw std::runtime_error("a handler's own fault");
        Heard += fmt::format("action {} {}\n", *action.actionId, *action.payload);
    }
    Clock::Manual& mClock;
};

}  // namespace qd
