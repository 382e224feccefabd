#pragma once
#include "LocalServer/Base/BaseRules.h"
#include "LocalServer/Fights/Battles.h"
#include "LocalServer/Fights/Gallery.h"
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

// Every server that the client knows, on the loopback address: a web server and the gateway, each with TLS, and that of
// battles, to which clients connect without TLS. So does the player's browser for its pages, as it doesn't trust our
// certificate. All of it runs on the network's thread; these members are for any other one.
class LocalServer : public ZelObject, public ServerCore {
public:
    struct Settings {
        std::string World = "LocalServer/World.json";
        std::string Definitions = "Content/definitions";
        std::string Lessons = "LocalServer/Lessons.json";
        std::string Community = "LocalServer/Community";
        std::string Gallery = {};  // a written battle to show, see Gallery.json; empty: none
        // Keeps what players have done, and has files to serve in "web"; empty: nothing is kept.
        std::string Folder = {};
        int WebPort = 0, GatewayPort = 0, BattlePort = 0, PagePort = 0;  // 0: any that is free
        bool IsGuestLost = false;                                        // see `World::FindLostGuest`
    };
    LocalServer();  // connects the server's parts by their callbacks
    // Null when it can't begin.
    static Ref<LocalServer> Open(const Settings& settings, std::string& problem);
    ~LocalServer() { Close(); }
    void Close();  // saves the world, too

    int GatewayPort() const { return mGateway->Port(); }
    int WebPort() const { return mWeb->Port(); }
    int BattlePort() const { return mBattlePort->Port(); }
    int PagePort() const { return mPages->Port(); }
    std::string WebAddress() const;
    std::string PageAddress() const;                                          // of "/page/…" for browsers
    const std::string& Certificate() const { return mIdentity.Certificate; }  // for the clients' list
    std::string ClientConfiguration() const;  // the document that leads a client here: JSON on one line
    const std::string& GuestToken() const { return mGuestToken; }  // see `World::FindLostGuest`
    Transcript& GetTranscript() { return mTranscript; }
    // Changes them while nothing else runs on the server.
    void Change(const std::function<void(ServerOptions& options, World& world)>& change);
    // For what a server does of itself, such as `session.SendLines("v,0,rv")`, `SendBroadcast` and `Cut`.
    void ForPlayers(const std::function<void(GatewaySession& session)>& use);

    // ---- For its connections ----

    std::string TakeRedirect() {
        return mOptions.IsRedirectKept ? mOptions.RedirectNode : std::exchange(mOptions.RedirectNode, {});
    }
    const std::string& WebFolder() const { return mWebFolder; }
    void Add(ClientConnection& connection);
    void Remove(ClientConnection& connection) { mConnections.remove(&connection); }
    void SaveSoon(Player& changed) override;
    void SaveSoon();  // what players share
    void SaveAtOnce() override;
    bool HoldsAnswers() const { return mHolding > 0 || mIsSavingAtOnce || mIsWritingAnswers; }
    const BaseRules& GetBaseRules() const { return mBaseRules; }
    Battles& GetBattles() { return mBattles; }
    Maps& GetMaps() { return mMaps; }
    Community& GetCommunity() { return mCommunity; }
    bool BeginEvent(std::string_view event, double minutes);  // now: "hunt", "table", "war", "campaign"; false: no such
    const Gallery& GetGallery() const { return mGallery; }
    const LessonBook& GetLessons() const { return mLessons; }
    void TellDamage();                                                    // that a saved file was damaged, once
    void SetAsking(const GatewaySession* session) { mAsking = session; }  // whose lines are being handled
    void TellPlayer(Player& player, const std::string& lines) override;
    void TellOtherDevices(const GatewaySession& asking, std::string_view answer);  // of the same player
    void EndOnOtherDevices(const GatewaySession& asking, const Player& givenUp);  // as what they do there would be lost
    void TellSocial(const Player& player, std::string_view line, Devices devices) override;
    bool IsLearning(const Player& player) const override;
    // Ends what is due in all bases, tells their players, and waits for the next.
    void RunDueWork();
private:
    void SendHeld() override;
    void Save();
    void ResponseOnWritten();
    void ForEachKnown(const std::function<void(GatewaySession& session)>& use);
    void Explain(const std::string& why);  // why no answer comes; empty: answers come again
    [[nodiscard]] bool OpenGallery(const Settings& settings, std::string& problem);
    static const std::span<const Community::MakeService> SERVICES;  // Services.cpp
    static constexpr size_t MAX_CONNECTIONS = 300;
    static constexpr double SAVE_SECONDS = 0.5;  // what happens together is written together
    static constexpr double RETRY_SECONDS = 3;   // after a file that couldn't be written
    // How long to wait for the folder: a server whose client was killed still writes its last file.
    static constexpr double LOCK_SECONDS = 10;
    template <class Handler> Ref<StreamListener> Listen(int port, const TlsIdentity& identity, std::string& problem);

    std::unique_ptr<FileLock> mLock;  // on the folder
    std::optional<MonotonicDate> mDate;
    const TlsIdentity mIdentity = TlsIdentity::Make("localhost");
    Ref<StreamListener> mWeb, mGateway, mBattlePort, mPages;
    Transcript mTranscript;
    std::string mWebFolder, mGuestToken;

    const BaseRules mBaseRules{mDefinitions};
    Battles mBattles{*this};  // the network's thread alone uses these
    Maps mMaps{*this, mBattles};
    Community mCommunity{*this, mBattles, mMaps, SERVICES};
    Gallery mGallery;
    LessonBook mLessons;
    std::list<ClientConnection*> mConnections;  // in the order of their arrival
    const GatewaySession* mAsking = nullptr;
    Deadline mSaving, mWork;
    bool mIsSavingAtOnce = false, mIsSavingAgain = false, mIsWritingAnswers = false;
};

}  // namespace qd::server
