#pragma once
#include "LocalServer/Base/BaseRules.h"
#include "LocalServer/Fights/Battles.h"
#include "LocalServer/Fights/Gallery.h"
#include "LocalServer/Social/Community.h"
#include "LocalServer/Social/Lessons.h"
#include "LocalServer/Maps/Maps.h"
#include "LocalServer/Transcript.h"
#include "LocalServer/World.h"
#include "Platform/Net/Network.h"
#include "Platform/Net/Stream.h"
#include <functional>
#include <list>
#include <optional>

namespace qd::server {

class GatewaySession;
class Visitor;

struct WebAnswer {
    int Status = 200;
    std::string Type = "text/html; charset=utf-8", Body = {};
    double DelaySeconds = 0;
};

// How the server answers when it isn't to say the usual thing.
struct Rules {
    std::string LoginAnswer;       // a code, such as "CLOSED_BETA"
    bool IsLoginAccepted = false;  // in spite of that code
    std::string RedirectNode;      // where the next one who signs in is sent
    bool IsRedirectKept = false;   // and all after them
    std::string JoinLines;         // what each base says besides when it is joined
    std::string Unanswered;        // "sign-in", a command of the base, "vb", or a request
    // What account services say to a request in place of the usual: "get_accountlink". None: they refuse.
    std::map<std::string, std::optional<std::string>, std::less<>> Requests;
    bool IsSilent = false;                            // the gateway hears nothing any more
    std::string Payment = "ok";                       // or "nostart", "noreceipt"
    int64_t MaintenanceAt = 0;                        // when the servers go down, in milliseconds; 0: they don't
    bool AreBattlesShort = false;                     // over as soon as they begin
    bool HasLessons = false;                          // new players are led through the first hours
    bool HasNeighbours = false;                       // captains speak, write and ask for things
    int MostRows = 0;                                 // in an answer to a search; 0: as many as were asked for
    int BoardRows = 0;                                // on the boards of maps, with strangers if need be
    enum class Translations { NONE, BEFORE, AFTER };  // of lines in another language than the reader's
    Translations ChatTranslations = Translations::NONE;
    bool AreWaysShort = false;                          // fleets are where they shall be at once
    double PlayMinutes = 0;                             // after which a session ends, with warnings before; 0: never
    std::map<std::string, WebAnswer, std::less<>> Web;  // by path, such as "/service/status"
};

// Every server that the client knows, on the loopback address: a web server and the gateway, each with TLS, and that of
// battles, which clients want plain. All of it runs on the network's thread; these members are for any other one.
class LocalServer : public ZelObject {
public:
    struct Settings {
        std::string World = "LocalServer/World.json";
        std::string Definitions = "Content/definitions";
        std::string Lessons = "LocalServer/Lessons.json";
        std::string Community = "LocalServer/Community";
        std::string Gallery = {};  // a written battle to show, see Gallery.json; empty: none
        // Keeps what players have done, and has files to serve in "web"; empty: nothing is kept.
        std::string Folder = {};
        int WebPort = 0, GatewayPort = 0, BattlePort = 0;  // 0: any that is free
    };
    // Null when it can't begin.
    static Ref<LocalServer> Open(const Settings& settings, std::string& problem);
    ~LocalServer() { Close(); }
    void Close();  // saves the world, too

    int GatewayPort() const { return mGateway->Port(); }
    int WebPort() const { return mWeb->Port(); }
    int BattlePort() const { return mBattlePort->Port(); }
    std::string WebAddress() const;
    const std::string& Certificate() const { return mIdentity.Certificate; }  // for the clients' list
    std::string ClientConfiguration() const;  // the document that leads a client here: JSON on one line
    Transcript& GetTranscript() { return mTranscript; }
    // While nothing else runs on the server.
    void Change(const std::function<void(Rules& rules, World& world)>& change);
    // For what a server does of itself, such as `session.SendLines("v,0,rv")`, `SendBroadcast` and `Cut`.
    void ForPlayers(const std::function<void(GatewaySession& session)>& use);

    // ---- For its connections ----

    World& GetWorld() { return mWorld; }
    const Rules& GetRules() const { return mRules; }
    std::string TakeRedirect() {
        return mRules.IsRedirectKept ? mRules.RedirectNode : std::exchange(mRules.RedirectNode, {});
    }
    const std::string& WebFolder() const { return mWebFolder; }
    void Enter(Visitor& visitor);
    void Leave(Visitor& visitor) { mVisitors.remove(&visitor); }
    void SaveSoon(Player& changed);
    void SaveSoon();  // what players share
    // People wait for each other: what was said or given isn't lost with the server. Nobody is told of it before it is
    // written, so whoever kills the server takes back nothing that a player has seen.
    void SaveAtOnce();
    bool HoldsAnswers() const { return mHolding > 0 || mIsSavingAtOnce || mIsWritingAnswers; }
    // While it exists, gateways keep what they are to say, in case that it must be saved first.
    class Hold {
    public:
        explicit Hold(LocalServer& server) : mServer(server) { ++mServer.mHolding; }
        ~Hold();
        Hold(const Hold&) = delete;
    private:
        LocalServer& mServer;
    };
    const Definitions& GetDefinitions() const { return mDefinitions; }
    const BaseRules& GetBaseRules() const { return mBaseRules; }
    Battles& GetBattles() { return mBattles; }
    Maps& GetMaps() { return mMaps; }
    Community& GetCommunity() { return mCommunity; }
    void BeginEvent(std::string_view event, double minutes);  // now: "hunt", "table", "war", "campaign"
    const Gallery& GetGallery() const { return mGallery; }
    const LessonBook& GetLessons() const { return mLessons; }
    void TellPlayer(Player& player, const std::string& lines);  // what has happened by itself
    void TellSocial(const Player& player, std::string_view line);
    bool IsLearning(const Player& player) const;  // a lesson goes on
    // Ends what is due in all bases, tells their players, and waits for the next.
    void FollowWork();
private:
    void Save();
    void ResponseOnWritten();
    [[nodiscard]] bool OpenGallery(const Settings& settings, std::string& problem);
    static constexpr size_t MAX_VISITORS = 300;
    static constexpr double SAVE_SECONDS = 0.5;  // what happens together is written together
    template <class Handler> Ref<StreamListener> Listen(int port, const TlsIdentity& identity, std::string& problem);

    const TlsIdentity mIdentity = TlsIdentity::Make("localhost");
    Ref<StreamListener> mWeb, mGateway, mBattlePort;
    Transcript mTranscript;
    std::string mWebFolder;

    Definitions mDefinitions;
    const BaseRules mBaseRules{mDefinitions};
    World mWorld;  // the network's thread alone uses these
    Battles mBattles;
    Maps mMaps{*this};
    Community mCommunity{*this};
    Gallery mGallery;
    LessonBook mLessons;
    Rules mRules;
    std::list<Visitor*> mVisitors;  // in the order of their arrival
    Deadline mSaving, mWork;
    int mHolding = 0;
    bool mIsSavingAtOnce = false, mIsSavingAgain = false, mIsWritingAnswers = false;
};

}  // namespace qd::server
