#include "LocalServer/LocalServer.h"
#include "LocalServer/Base/News.h"
#include "LocalServer/BattleSession.h"
#include "LocalServer/GatewaySession.h"
#include "LocalServer/Social/Alliances/Alliances.h"
#include "LocalServer/Social/Letters/Friends.h"
#include "LocalServer/Store/Shop.h"
#include "LocalServer/WebSession.h"
#include "Platform/Base/Clock.h"
#include "Platform/Base/Json.h"
#include <fmt/format.h>

namespace qd::server {

LocalServer::LocalServer() {
    mBattles.OnAttack = [this](Player& player) { mCommunity.Get<Shop>().EndRaidPause(player); };
    mBattles.OnBegin = [this](const Player& player, const Fight& fight) { mMaps.TellBattle(player, fight); };
    mBattles.OnEnd = [this](Player& player, const Fight& fight, const battle::Battle& battle) {
        // This comes before `EndFight`, which makes the map forget the computer player.
        const int captain = mMaps.CaptainAgainst(player, fight);
        if (const int outcome = battle.OutcomeFor(battle.Fleets[0].Side); fight.Fleet) {
            mMaps.EndFight(player, fight, outcome);
            mCommunity.EndFight(player, fight, outcome);
        }
        mCommunity.NoteFight(player, fight, battle, captain);
    };
    mMaps.FindAlliance = [this](int person) {
        const int alliance = mCommunity.AllianceOf(person);
        return alliance ? fmt::format("{}:{}", alliance, mCommunity.TagOf(alliance)) : std::string();
    };
    mMaps.AreTogether = [this](const Player& player, int captain) {
        return mCommunity.Get<Alliances>().IsOnSideOf(player.Id, captain)
            || mCommunity.Get<Friends>().AreFriends(player.Id, captain);
    };
}

void LocalServer::Add(ClientConnection& connection) {
    mConnections.push_back(&connection);
    if (mConnections.size() <= MAX_CONNECTIONS) return;
    // The oldest connection that hasn't signed in is closed. There always is one, since the newest client hasn't signed
    // in yet.
    (*std::ranges::find_if(mConnections, [&](ClientConnection* one) { return !one->IsKnown(); }))->Cut();
}

template <class Handler> Ref<StreamListener> LocalServer::Listen(
    int port, const TlsIdentity& identity, std::string& problem) {
    return StreamListener::Open(
        {.Port = port, .Identity = identity}, [this] { return std::make_unique<Handler>(*this); }, problem);
}

Ref<LocalServer> LocalServer::Open(const Settings& settings, std::string& problem) {
    auto server = New<LocalServer>();
    server->mOptions = settings.Options;
    if (!settings.Folder.empty()) {
        server->mWebFolder = settings.Folder + "/web";
        server->mLock = FileLock::Take(settings.Folder + "/lock", LOCK_SECONDS, problem);
        if (!server->mLock) return nullptr;
    }
    if (!server->mWorld.Load(settings.World, settings.Folder.empty() ? "" : settings.Folder + "/players.json", problem))
        return nullptr;
    if (server->mWorld.IsKept()) server->mDate.emplace(server->mWorld.LastDate);
    server->mWorld.CorrectDates();
    if (settings.IsGuestLost) server->mGuestToken = server->mWorld.FindLostGuest();
    // Saves at the start. If saving fails, players are told before they play.
    while (!server->mWorld.Save()) {}
    server->mWorld.FinishSaving();
    if (problem = server->mWorld.Problem(); !problem.empty()) return nullptr;
    server->mWorld.OnWritten = [&server = *server] { Network::Post([&server] { server.ResponseOnWritten(); }); };
    if (!server->mDefinitions.Load(settings.Definitions, settings.World, problem)
        || !server->mBattles.Load(settings.Definitions, server->mWebFolder, problem))
        return nullptr;
    if (!server->mPlan.Load(settings.World, problem) || !server->OpenGallery(settings, problem)) return nullptr;
    if (!server->mCommunity.Load(settings.Community, problem)) return nullptr;
    if (!settings.Lessons.empty() && !server->mLessons.Load(settings.Lessons, problem)) return nullptr;
    server->mWeb = server->Listen<WebSession>(settings.WebPort, server->mIdentity, problem);
    if (server->mWeb)
        server->mGateway = server->Listen<GatewaySession>(settings.GatewayPort, server->mIdentity, problem);
    if (server->mGateway) server->mBattlePort = server->Listen<BattleSession>(settings.BattlePort, {}, problem);
    if (server->mBattlePort) server->mPages = server->Listen<PageSession>(settings.PagePort, {}, problem);
    if (!server->mPages) return nullptr;
    Network::Run([&] { server->CatchUp(); });
    return server;
}

// Does all that became due while the server was off: in its order, and as if at its date. So what players have begun
// goes on in the same way whether the server runs or not. Battles that would still go on end at once.
void LocalServer::CatchUp() {
    const int64_t now = Clock::UnixMilliseconds(), last = mWorld.LastDate.Date ? mWorld.LastDate.Date : now;
    // Some work is due every few seconds, such as that of a fleet that escorts another one. The server must start
    // quickly even after a year, so the dates are the less exact the more time has passed.
    constexpr int64_t EXACTNESS = 5000, IN_BATTLE = 1000;
    for (int64_t date = last; date < now;) {
        const Clock::Past then(date);
        int64_t next = mCommunity.RunDueWork();  // first, since it can make work in bases due
        next = std::max(std::min(next, RunDueWork()), date + (date - last) / EXACTNESS + 1);
        // Other fleets can join a battle while it goes on.
        if (mBattles.SkipTime(0)) next = std::min(next, date + IN_BATTLE);
        mBattles.SkipTime(static_cast<double>(next - date) / 1000);
        date = next;
    }
    const bool areShort = std::exchange(mOptions.AreBattlesShort, true);
    while (mBattles.SkipTime(1)) {}
    RunDueWork();
    mCommunity.RunDueWork();
    mOptions.AreBattlesShort = areShort;
    mWorld.LastDate = {};
    SaveSoon();
}

// Loads a prepared battle with which developers check how battles look. Also saves it as a recording, which can be
// paused.
bool LocalServer::OpenGallery(const Settings& settings, std::string& problem) {
    if (settings.BattleGallery.empty()) return true;
    if (!mBattleGallery.Load(settings.BattleGallery, problem)) return false;
    Recording recording(mWebFolder.empty() ? "" : mWebFolder + "/replays", std::string(BattleGallery::NAME));
    for (int index = 0; index < mBattleGallery.Count(); ++index) {
        comms::BattleState state;
        mBattleGallery.Write(index, BattleGallery::PLAYER, state);
        recording.Add(state);
    }
    recording.Save();
    return true;
}

void LocalServer::Close() {
    for (const auto& listener : {mWeb, mGateway, mBattlePort, mPages})
        if (listener) listener->Close();
    Network::Run([this] {
        mWork.Clear();
        mBattles.Clear();
        mMaps.Clear();
        mCommunity.Clear();
        mWorld.FinishSaving();
        mWorld.OnWritten = nullptr;
        const bool isUnsaved = mSaving.IsSet() || mIsSavingAtOnce || mIsSavingAgain || !mWorld.Problem().empty();
        mSaving.Clear();
        mIsSavingAtOnce = mIsSavingAgain = false;
        while (isUnsaved && !mWorld.Save()) mWorld.FinishSaving();
        mWorld.FinishSaving();
        mDate.reset();
        mLock = nullptr;
    });
    Network::Run([] {});  // waits until all work that was posted earlier is done
}

void LocalServer::SaveSoon(Player& changed) {
    changed.IsSaved = false;
    changed.NextEnd = 0;
    if (mHolding > 0) SaveAtOnce();  // a client waits for the answer
    else SaveSoon();
}

bool LocalServer::BeginEvent(std::string_view event, double minutes) {
    if (event == "hunt") return mMaps.Open(mDefinitions.GetHunt().Sector, minutes), true;
    if (!mCommunity.GetCalendar().IsKnown(event)) return false;
    mCommunity.GetCalendar().Force(event, Clock::UnixMilliseconds(), minutes);
    return mCommunity.RunDueWorkSoon(), true;
}

void LocalServer::SaveSoon() {
    if (!mSaving.IsSet()) mSaving.Set(SAVE_SECONDS, [this] { Save(); });
}

void LocalServer::SaveAtOnce() {
    const bool isClosed = !mWorld.OnWritten;  // connections that end may call this function after `Close`
    if (!mWorld.IsKept() || isClosed || std::exchange(mIsSavingAtOnce, true)) return;
    mSaving.Clear();
    // Saves later, so that all changes of the same order are saved together.
    Network::Post([this] { Save(); });
}

void LocalServer::Save() {
    if (!mWorld.OnWritten) return;    // the server is closed
    mIsSavingAgain = !mWorld.Save();  // true: there is more to save
    if (mIsSavingAgain) {
        if (!mWorld.IsWriting()) Network::Post([this] { Save(); });
        return;
    }
    if (!std::exchange(mIsSavingAtOnce, false)) return;
    mIsWritingAnswers = true;
    for (ClientConnection* connection : mConnections) connection->NoteCopied();
}

void LocalServer::ResponseOnWritten() {
    mWorld.FinishSaving();
    if (!mWorld.Problem().empty()) {
        mIsSavingAgain = false;
        mSaving.Set(RETRY_SECONDS, [this] { Save(); });
        return Explain("What you do can't be saved: " + mWorld.Problem() + ". The game waits until it can.");
    }
    Explain({});
    if (std::exchange(mIsWritingAnswers, false))
        for (ClientConnection* connection : std::list(mConnections)) connection->SendHeld(HoldsAnswers());
    if (std::exchange(mIsSavingAgain, false)) Save();
}

void LocalServer::ForEachKnown(const std::function<void(GatewaySession& session)>& use) {
    for (ClientConnection* connection : std::list(mConnections))
        if (auto* session = dynamic_cast<GatewaySession*>(connection); session && session->IsKnown()) use(*session);
}

void LocalServer::Explain(const std::string& why) {
    ForEachKnown([&](GatewaySession& session) { session.Explain(why); });
}

void LocalServer::TellDamage() {
    if (mWorld.Damage.empty()) return;
    ForEachKnown([text = std::exchange(mWorld.Damage, {})](
                     GatewaySession& session) { session.SendBroadcast(GatewaySession::MESSAGE, text); });
}

void LocalServer::SendHeld() {
    if (!HoldsAnswers())
        for (ClientConnection* connection : std::list(mConnections)) connection->SendHeld(false);
}

int64_t LocalServer::RunDueWork() {
    int64_t next = BaseRules::NEVER;
    const int64_t now = Clock::UnixMilliseconds();
    for (const auto& player : mWorld.Players()) {
        int64_t& end = player->NextEnd;
        const std::string lines = end > now ? std::string() : mBaseRules.Finish(player->Base, end);
        // If the player has bought a truce, the next raid comes after it.
        if (int64_t& raid = player->Base.NextRaid; raid != 0) raid = std::max(raid, player->Social.Shop.NoRaidsUntil);
        next = std::min(next, end);
        if (!lines.empty()) TellPlayer(*player, lines);
        mBattles.Begin(*player);
    }
    const int64_t onMaps = mMaps.RunDueWork();
    mWork.Clear();
    if (next != BaseRules::NEVER)
        mWork.Set(static_cast<double>(next - Clock::UnixMilliseconds()) / 1000, [this] { RunDueWork(); });
    return std::min(next, onMaps);
}

// Returns the lines that the player's other devices need. Refusals, answers to questions, and lines that open a view or
// a dialog are only for the device that gave the order. Each device also has its own designs.
static std::string LinesForOtherDevices(std::string_view lines, Base& base) {
    static constexpr std::string_view ANSWERS[] = {"ad", "an", "anpf", "bc", "bps", "crf", "dpf", "dpff", "e", "eh",
        "er", "es", "fka", "fla", "fpl", "jf", "jr", "l", "mcd", "mrd", "ms", "pf", "pfm", "ppf", "qn", "ra", "rgp",
        "rh", "rlc", "rlm", "sr", "srd", "trd"};
    std::string changes;
    for (const std::string_view line : Split(lines, '\n')) {
        const Words words = Split(line, ',');
        int id = 0;
        const BaseObject* object = words.size() > 1 && words[0].size() == 1 && FromText(words[1], id) ? base.Find(id)
                                                                                                      : nullptr;
        const bool isAnswer = words.size() > 2 && words[0] == "v" && std::ranges::count(ANSWERS, words[2]);
        if (!line.empty() && !isAnswer && !(object && object->DraftOf)) (changes += line) += '\n';
    }
    return changes;
}

// Sends changes to all devices that show the player's base.
void LocalServer::TellPlayer(Player& player, const std::string& lines) {
    SaveSoon(player);
    mWork.Set(0, [this] { RunDueWork(); });  // the change may have made other work due
    KeepNews(player, lines);
    const bool isAnswer = mAsking && mAsking->ShowsBaseOf(player);
    for (ClientConnection* connection : std::list(mConnections))
        if (auto* session = dynamic_cast<GatewaySession*>(connection); session && session->ShowsBaseOf(player))
            session->SendChanges(isAnswer && session != mAsking ? LinesForOtherDevices(lines, player.Base) : lines);
}

void LocalServer::TellOtherDevices(const GatewaySession& asking, std::string_view answer) {
    const std::string changes = LinesForOtherDevices(answer, asking.GetPlayer().Base);
    if (changes.empty()) return;
    for (ClientConnection* connection : std::list(mConnections))
        if (auto* session = dynamic_cast<GatewaySession*>(connection);
            session && session != &asking && session->ShowsBaseOf(asking.GetPlayer()))
            session->SendChanges(changes);
}

void LocalServer::EndOnOtherDevices(const GatewaySession& asking, const Player& givenUp) {
    ForEachKnown([&](GatewaySession& session) {
        if (&session != &asking && &session.GetPlayer() == &givenUp) session.Cut();
    });
}

void LocalServer::TellSocial(const Player& player, std::string_view line, Devices devices) {
    const bool isForOne = devices == Devices::ASKING && mAsking && mAsking->ShowsBaseOf(player);
    for (ClientConnection* connection : std::list(mConnections))
        if (auto* session = dynamic_cast<GatewaySession*>(connection);
            session && session->ShowsBaseOf(player) && (!isForOne || session == mAsking))
            session->SendSocialLine(line);
}

bool LocalServer::IsLearning(const Player& player) const {
    return std::ranges::any_of(mConnections, [&](ClientConnection* connection) {
        auto* session = dynamic_cast<GatewaySession*>(connection);
        return session && session->ShowsBaseOf(player) && session->Lessons().IsGoingOn();
    });
}

void LocalServer::Change(const std::function<void(ServerOptions& options, World& world)>& change) {
    Network::Run([&] {
        change(mOptions, mWorld);
        for (const auto& player : mWorld.Players()) player->NextEnd = 0;
        mCommunity.RunDueWorkSoon();
    });
}

void LocalServer::ForPlayers(const std::function<void(GatewaySession& session)>& use) {
    Network::Run([&] { ForEachKnown(use); });
}

std::string LocalServer::WebAddress() const { return fmt::format("https://localhost:{}", WebPort()); }

std::string LocalServer::PageAddress() const { return fmt::format("http://localhost:{}", PagePort()); }

std::string LocalServer::ClientConfiguration() const {
    const std::string web = WebAddress(), pages = PageAddress();
    return WriteJson({{"BUILD_ENV", "local"}, {"EXTERNAL_FRAMEWORK_API_HOST", web},
        {"CLIENT_GATEWAY_PORTS_SSL", ToText(GatewayPort())}, {"COMBAT_SERVER_HOST", "localhost"},
        {"COMBAT_SERVER_PORTS", ToText(BattlePort())}, {"ZML_LOGIN_PAGE_URL", web + "/login/zml"},
        {"SUPPORT_API_URL", web + "/support/ticket"}, {"COMMUNITY_URL", pages + "/page/community"},
        {"PRIVACY_POLICY_URL", pages + "/page/privacy"}, {"FACEBOOK_PAGE_URL", pages + "/page/community"},
        {"TWITTER_PAGE_URL", pages + "/page/community"}, {"AWS_ROOT_URL", web.substr(web.find("localhost"))},
        {"AWS_TARGET_BUCKET", "/replays"}, {"ALLOW_FACEBOOK_APP_EVENTS", false}});
}

}  // namespace qd::server
