#pragma once
#include "LocalServer/Base/BaseRules.h"
#include "LocalServer/Fights/BattleGallery.h"
#include "LocalServer/Fights/Battles.h"
#include "LocalServer/Lessons.h"
#include "LocalServer/Maps/Maps.h"
#include "LocalServer/Social/Community.h"
#include "LocalServer/Transcript.h"
#include "LocalServer/World/ServerCore.h"
#include "Platform/Base/FileLock.h"
#include "Platform/Net/Network.h"
#include "Platform/Net/Stream.h"
#include <functional>
#include <list>

namespace qd::server {

class GatewaySession;
class ClientConnection;

// Replaces every server that the client knows, on the loopback address: a web server, the gateway, and a server for
// battles. Another web server, without TLS, has the pages for browsers, since they don't trust our certificate. All
// servers run on the network's thread; the public functions are for other threads.
class LocalServer : public ZelObject, public ServerCore {
public:
    struct Settings {
        std::string World = "LocalServer/World.json";
        std::string Definitions = "Content/definitions";
        std::string Lessons = "LocalServer/Lessons.json";
        std::string Community = "LocalServer/Community";
        std::string BattleGallery = {};  // the file of a prepared battle to show, see BattleGallery.json; empty: none
        // The folder where the players' progress is saved. Its subfolder "web" has the files of the web server. Empty:
        // nothing is saved.
        std::string Folder = {};
        int WebPort = 0, GatewayPort = 0, BattlePort = 0, PagePort = 0;  // 0: any free port
        bool IsGuestLost = false;  // whether a guest's device has lost its token; the server then creates a new one
        ServerOptions Options = {};
    };
    LocalServer();
    static Ref<LocalServer> Open(const Settings& settings, std::string& problem);
    ~LocalServer() { Close(); }
    void Close();  // also saves the world

    int GatewayPort() const { return mGateway->Port(); }
    int WebPort() const { return mWeb->Port(); }
    int BattlePort() const { return mBattlePort->Port(); }
    int PagePort() const { return mPages->Port(); }
    std::string WebAddress() const;
    std::string PageAddress() const;  // the address of pages for browsers
    // Clients trust this certificate in addition to the system's.
    const std::string& Certificate() const { return mIdentity.Certificate; }
    // The document that tells a client the addresses of all servers: JSON on one line.
    std::string ClientConfiguration() const;
    // the new token for a guest whose device has lost the old one; otherwise empty
    const std::string& GuestToken() const { return mGuestToken; }
    Transcript& GetTranscript() { return mTranscript; }
    // Changes the options or the world. The server handles no messages meanwhile.
    void Change(const std::function<void(ServerOptions& options, World& world)>& change);
    // Runs a function for each signed-in client. Tests use it to send lines or to cut connections.
    void ForPlayers(const std::function<void(GatewaySession& session)>& use);

    // ---- For its connections ----

    std::string TakeRedirect() {
        return mOptions.IsRedirectKept ? mOptions.RedirectNode : std::exchange(mOptions.RedirectNode, {});
    }
    const std::string& WebFolder() const { return mWebFolder; }
    void Add(ClientConnection& connection);
    void Remove(ClientConnection& connection) { mConnections.remove(&connection); }
    void SaveSoon(Player& changed) override;
    void SaveSoon();  // call this after a change of data that players share
    void SaveAtOnce() override;
    bool HoldsAnswers() const { return mHolding > 0 || mIsSavingAtOnce || mIsWritingAnswers; }
    const BaseRules& GetBaseRules() const { return mBaseRules; }
    Battles& GetBattles() { return mBattles; }
    Maps& GetMaps() { return mMaps; }
    Community& GetCommunity() { return mCommunity; }
    // Begins the event "hunt", "table", "war" or "campaign" now. Returns false if there is no such event.
    bool BeginEvent(std::string_view event, double minutes);
    const BattleGallery& GetBattleGallery() const { return mBattleGallery; }
    const LessonBook& GetLessons() const { return mLessons; }
    void TellDamage();  // tells players once that a saved file was damaged
    // The session whose lines the server is handling now.
    void SetAsking(const GatewaySession* session) { mAsking = session; }
    void TellPlayer(Player& player, const std::string& lines) override;
    void TellOtherDevices(const GatewaySession& asking, std::string_view answer);
    // Closes the connections of the account's other devices. Call this when the account was deleted or replaced by
    // another one.
    void EndOnOtherDevices(const GatewaySession& asking, const Player& givenUp);
    void TellSocial(const Player& player, std::string_view line, Devices devices) override;
    bool IsLearning(const Player& player) const override;
    // Ends all work in bases and on maps that is due, tells the players, and sets a timer for the next date, which it
    // also returns.
    int64_t RunDueWork();
private:
    void CatchUp();
    void SendHeld() override;
    void Save();
    void ResponseOnWritten();
    void ForEachKnown(const std::function<void(GatewaySession& session)>& use);
    // Tells players why the server doesn't answer now. An empty text says that it answers again.
    void Explain(const std::string& why);
    [[nodiscard]] bool OpenGallery(const Settings& settings, std::string& problem);
    static const std::span<const Community::MakeService> SERVICES;  // defined in Services.cpp
    static constexpr size_t MAX_CONNECTIONS = 300;
    static constexpr double SAVE_SECONDS = 0.5;  // changes within this time are saved together
    static constexpr double RETRY_SECONDS = 3;   // seconds until the next attempt after a file couldn't be written
    // Seconds to wait for the folder's lock. The server of a killed client may still be writing its last file.
    static constexpr double LOCK_SECONDS = 10;
    template <class Handler> Ref<StreamListener> Listen(int port, const TlsIdentity& identity, std::string& problem);

    std::unique_ptr<FileLock> mLock;
    std::optional<MonotonicDate> mDate;
    const TlsIdentity mIdentity = TlsIdentity::Make("localhost");
    Ref<StreamListener> mWeb, mGateway, mBattlePort, mPages;
    Transcript mTranscript;
    std::string mWebFolder, mGuestToken;

    const BaseRules mBaseRules{mDefinitions};
    Battles mBattles{*this};  // this member and all that follow are only used on the network's thread
    Maps mMaps{*this, mBattles};
    Community mCommunity{*this, mBattles, mMaps, SERVICES};
    BattleGallery mBattleGallery;
    LessonBook mLessons;
    std::list<ClientConnection*> mConnections;  // in the order in which they connected
    const GatewaySession* mAsking = nullptr;
    NetworkTimer mSaving, mWork;
    bool mIsSavingAtOnce = false, mIsSavingAgain = false, mIsWritingAnswers = false;
};

}  // namespace qd::server
