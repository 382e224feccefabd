#include "LocalServer/World/Record.h"
#include "LocalServer/World/Start.h"
#include "LocalServer/World/World.h"
#include "Platform/Base/Files.h"
#include "Platform/Base/Random.h"
#include "Tests/Support/CapturedConsole.h"
#include <csignal>
#include <filesystem>
#include <fmt/format.h>
#include <gtest/gtest.h>
#include <openssl/evp.h>
#include <ranges>
#include <sys/resource.h>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

namespace qd {

using server::Start;
using server::World;
using namespace std::string_literals;

TEST(LocalWorld, StartObjectsHaveTheirIdsAndTypes) {
    World world;
    std::string problem;
    ASSERT_TRUE(world.Load("LocalServer/World.json", "", problem)) << problem;
    const auto typeOf = [&](int id) { return world.Starter().Find(id) ? world.Starter().Find(id)->Type : ""; };
    for (const auto& [id, type] : {std::pair(Start::EMPTY_HULL, "EmptyHull"), {Start::BRIDGE, "MOD_REB_POP_01"},
             {Start::REPAIR_YARD, "RepairYardA"}, {Start::SHIP_FACTORY, "ShipFactoryA"}, {Start::LAB, "MOD_REB_WEL_01"},
             {Start::ORE_MINE, "OreMineA"}, {Start::FIRST_ASTEROID, "AST_REB_01"}, {Start::FIRST_SHIP, "HullA"},
             {Start::SECOND_SHIP, "HullA"}, {Start::FIRST_FLEET, "Fleet"}, {Start::SECOND_FLEET, "Fleet"},
             {Start::HULL_DESIGN, "HullA"}})
        EXPECT_EQ(typeOf(id), type) << id;
    for (const server::BaseObject& object : world.Starter().Objects)  // objects with a position belong to the player
        EXPECT_TRUE(object.At.empty() || (object.Id >= Start::FIRST_OWN && object.Id <= Start::LAST_OWN)) << object.Id;
}

// In each saved state, two of the bases have the same number, and the other bases never change. If the server is
// killed, the file must contain one of these states, and none that is older than the last one that was saved.
TEST(LocalWorld, SavedFileIsCompleteIfTheServerIsKilled) {
    const std::string folder = testing::TempDir() + "qd-world-" + std::to_string(getpid()),
                      progress = folder + "/players.json";
    std::filesystem::remove_all(folder);
    std::filesystem::create_directories(folder);
    const auto amount = [](server::Player& player) -> Value& { return player.Base.Find("Ore")->Values[0].second; };
    const auto written = [&] {
        std::error_code isMissing;
        return std::filesystem::last_write_time(progress, isMissing);
    };
    constexpr size_t PLAYERS = 8, CHANGING = 2;  // with so few changes, every other save only adds them to the file
    Random random(3);
    int last = 0;
    for (int round = 0; round < 12; ++round) {
        const pid_t saver = fork();
        if (saver == 0) {
            World world;
            std::string problem;
            if (!world.Load("LocalServer/World.json", progress, problem)) _exit(1);
            while (world.PlayerCount() < PLAYERS) world.Add("mockid", std::to_string(world.PlayerCount()));
            for (int state = last + 1;; ++state) {
                for (const auto& player : world.Players() | std::views::take(CHANGING))
                    amount(*player) = state, player->IsSaved = false;
                while (!world.Save()) std::this_thread::yield();
            }
        }
        const auto isSaved = [&, before = written()] { return written() != before; };
        for (int i = 0; i < 5000 && !isSaved(); ++i) std::this_thread::sleep_for(std::chrono::milliseconds(1));
        // kills the server at a random moment
        std::this_thread::sleep_for(std::chrono::milliseconds(random.Range(0, 60)));
        kill(saver, SIGKILL);
        int status = 0;
        waitpid(saver, &status, 0);
        ASSERT_TRUE(WIFSIGNALED(status));

        World world;
        std::string problem;
        ASSERT_TRUE(world.Load("LocalServer/World.json", progress, problem)) << problem;
        ASSERT_FALSE(std::filesystem::exists(progress + ".broken"));
        if (last == 0 && world.PlayerCount() == 0) continue;  // killed before there was a file
        ASSERT_EQ(world.PlayerCount(), PLAYERS);
        int state = 0;
        ASSERT_TRUE(amount(*world.Players()[0]).Read(state));
        EXPECT_GE(state, last);
        for (const auto& player : world.Players() | std::views::take(CHANGING))
            ASSERT_EQ(amount(*player), Value(state));
        last = state;
    }
    EXPECT_GT(last, 3) << "or it has saved hardly anything";
}

// The file "players.json" comes from an earlier version, and contains forms that aren't written any more. It must be
// readable, and its players must get all newer features.
TEST(LocalWorld, ReadsFilesOfEarlierVersions) {
    const std::string folder = testing::TempDir() + "qd-world-earlier-" + std::to_string(getpid()),
                      progress = folder + "/players.json";
    std::filesystem::create_directories(folder);
    std::filesystem::copy_file(
        "Tests/LocalServer/players.json", progress, std::filesystem::copy_options::overwrite_existing);
    std::string problem, first;
    const auto written = [](const auto& record) { return server::WriteRecord(record); };
    for (const char* time : {"as it was", "as it is saved now"}) {
        SCOPED_TRACE(time);
        World world;
        ASSERT_TRUE(world.Load("LocalServer/World.json", progress, problem)) << problem;
        ASSERT_EQ(world.Damage, "");
        ASSERT_EQ(world.PlayerCount(), 1u);
        server::Player& player = *world.Players().front();
        const server::Base& base = player.Base;
        EXPECT_EQ(world.Find("mockid", "1"), &player);
        EXPECT_EQ(base.Find("GameFeatures")->Values, world.Starter().Find("GameFeatures")->Values);
        const std::string way = R"("map":101,"way":{"fromX":1000.0,"fromY":105.0,"toX":1100.5,"toY":105.0},)"
                                R"("begin":1000,"end":2000,"warpsTo":100,"order":"m,1100,105","wish":"rc","battle":61,)"
                                R"("against":2024,"safeUntil":3000,"stays":true,"cargo":{"Ore":30},"digs":)";
        for (const auto& [is, was] :
            {std::pair(
                 written(base.Home), R"({"at":[1000,105],"size":[4000,210],"look":"PlanetA;8899AA;3;StarA;FFEEAA"})"s),
                {written(base.LastHunt), R"({"begin":1,"end":2,"closes":3})"},
                {written(base.Unrest), R"({"phase":2,"victories":5,"end":1234567890123})"},
                {written(base.Today), R"({"day":20000,"done":{"FLT_01":2}})"},
                {written(base.Fights),
                    R"([{"fleet":60,"enemy":"FLT_01","seed":4000000000,"whose":"","captain":0},)"
                    R"({"fleet":0,"enemy":"BASE_2","seed":7,"whose":"Ann","captain":2001}])"},
                {written(base.Voyages), R"([{"fleet":60,)" + way + R"(true},{"fleet":61,)" + way + "false}]"},
                {written(base.Reports), R"([[90,"501 won"]])"},
                {written(*base.Find(Start::BRIDGE)),
                    R"({"id":30,"type":"MOD_REB_POP_01","at":[12,4],"props":[["powered",["i",1]],["health",["f",1.0]]],)"
                    R"("work":{"tag":"upgrade","seconds":50.5,"end":1234567890123,"about":"MOD_REB_POP_02",)"
                    R"("paid":[["Ore",100]],"help":{"id":7,"next":99,"helpers":[2001,2002]}},"rotation":1})"},
                {written(*base.Find(110)),
                    R"({"id":110,"type":"TurretA","props":[["a",["b",true]],["b",["l",5]],["c",["f",0.5]],)"
                    R"(["d",["s","x,y"]],["e",["i",3]]],"fitted":[50],"slots":["LB_01"],"toPlace":true})"},
                {written(base.Types.front()), R"(["TimeTokenUpgrade",[["cur",["i",2]]]])"},
                {fmt::format("{} {} {} {}", base.PowerDistance, base.NextRaid, base.RaidWave, base.IsRaidSeen),
                    "2 1234567890123 3 false"},
                {fmt::format("{} {} {} {} {}", player.HomePlanet, player.AccountSettings, player.ClientSettings,
                     player.InvitedBy, fmt::join(player.News, ",")),
                    R"(101 {"email":"a@b.c"} {"x":1} 1005 vp 1,vp 2)"},
                {fmt::format("{} {} {}", player.Social.Visits, player.Social.Shop.Had.at("scrap.plates"),
                     world.Community.NextId),
                    "4 3 1000007"}})
            EXPECT_EQ(is, was);
        EXPECT_GE(base.NextId, 123);
        if (first.empty()) first = written(player);
        EXPECT_EQ(written(player), first);
        player.IsSaved = false;
        while (!world.Save()) std::this_thread::yield();
        world.FinishSaving();
    }
}

// The last file is damaged in several ways. Each player must still be there, as in one of the last two saves. The
// damaged file must be kept.
TEST(LocalWorld, RestoresAllPlayersIfOneFileIsDamaged) {
    const CapturedConsole console;
    const std::string folder = testing::TempDir() + "qd-world-damaged-" + std::to_string(getpid()),
                      last = folder + "/players.json", before = last + ".before";
    constexpr int PLAYERS = 3;
    const auto ore = [](server::Player& player) -> Value& { return player.Base.Find("Ore")->Values[0].second; };
    const auto save = [&](int amount) {
        World world;
        std::string problem;
        ASSERT_TRUE(world.Load("LocalServer/World.json", last, problem)) << problem;
        while (world.PlayerCount() < PLAYERS) world.Add("mockid", std::to_string(world.PlayerCount()));
        for (const auto& player : world.Players()) ore(*player) = amount, player->IsSaved = false;
        while (!world.Save()) std::this_thread::yield();
        world.FinishSaving();
        EXPECT_EQ(world.Problem(), "");
    };
    Random random(5);
    const auto place = [&](const std::string& text) {
        return static_cast<size_t>(random.Range(0, static_cast<int>(text.size()) - 1));
    };
    using Damage = std::function<void(std::string & text)>;
    const Damage none = [](std::string&) {}, cut = [&](std::string& text) { text.resize(place(text)); },
                 zeros =
                     [&](std::string& text) {
                         const size_t at = place(text);
                         std::fill(text.begin() + static_cast<long>(at), text.end(), '\0');
                     },
                 bit = [&](std::string& text) { text[place(text)] ^= static_cast<char>(1 << random.Range(0, 7)); },
                 empty = [](std::string& text) { text.clear(); },
                 // A wrong record without a checksum, as after an error in the program.
        player = [&](std::string& text) {
            text.erase(0, text.find(',') + 1).insert(0, "{");
            const std::string part = "\"home\":{\"at\"";
            text.replace(text.rfind(part), part.size(), "\"home\":{\"no\"");
        };
    const struct {
        const char* Name;
        const Damage &Last, &Before;
        int Rounds, Least;
        bool IsTold;
    } ROWS[] = {{"the last one is cut", cut, none, 8, 1, true}, {"it ends in zeros", zeros, none, 8, 1, true},
        {"one bit is another", bit, none, 40, 1, true}, {"it is empty", empty, none, 1, 1, true},
        {"one player is none", player, none, 1, 1, true}, {"the copy is cut", none, cut, 3, 2, false},
        {"the copy has another bit", none, bit, 3, 2, false}};
    for (const auto& row : ROWS)
        for (int round = 0; round < row.Rounds; ++round) {
            SCOPED_TRACE(row.Name + (" in round " + std::to_string(round)));
            std::filesystem::remove_all(folder);
            save(1);
            save(2);
            for (const auto& [path, damage] : {std::pair(last, row.Last), {before, row.Before}}) {
                std::string text;
                ASSERT_TRUE(ReadFile(path, text));
                damage(text);
                ASSERT_TRUE(WriteFile(path, text));
            }
            World world;
            std::string problem;
            ASSERT_TRUE(world.Load("LocalServer/World.json", last, problem)) << problem;
            EXPECT_EQ(world.Damage.empty(), !row.IsTold) << world.Damage;
            EXPECT_EQ(std::filesystem::exists(last + ".broken"), row.IsTold);
            ASSERT_EQ(world.PlayerCount(), PLAYERS);
            for (const auto& one : world.Players()) {
                int amount = 0;
                EXPECT_TRUE(ore(*one).Read(amount) && amount >= row.Least && amount <= 2) << amount;
                EXPECT_EQ(world.Find("mockid", std::to_string(one->Id - 1001)), one.get());
            }
        }
    save(3);  // saving must still work
    EXPECT_TRUE(std::filesystem::exists(last));
}

// If only a few players have changed, only they are added to the file. One of the added lines is damaged. Its players
// must return to their last state, and all others must stay as they are.
TEST(LocalWorld, DamagedLineLosesOnlyTheLastSaveOfItsPlayers) {
    const CapturedConsole console;
    const std::string folder = testing::TempDir() + "qd-world-lines-" + std::to_string(getpid()),
                      file = folder + "/players.json";
    constexpr int PLAYERS = 8;
    const auto ore = [](server::Player& player) -> Value& { return player.Base.Find("Ore")->Values[0].second; };
    const struct {
        const char* Name;
        int Line;  // the number of the added line; -1 for the line about the world
        void (*Damage)(std::string& line);
        std::string_view Amounts;  // the first players' amounts of ore afterwards
        bool IsTold;
    } ROWS[] = {{"nothing", 0, [](std::string&) {}, "342", false},
        {"killed in the middle", 2, [](std::string& line) { line.resize(line.size() / 2); }, "242", false},
        {"the last one has another bit", 2, [](std::string& line) { line[line.size() / 2] ^= 1; }, "242", true},
        {"the second one has", 1, [](std::string& line) { line[line.size() / 2] ^= 1; }, "322", true},
        {"the world has", -1, [](std::string& line) { line[line.size() / 2] ^= 1; }, "341", true}};
    for (const auto& row : ROWS) {
        SCOPED_TRACE(row.Name);
        std::filesystem::remove_all(folder);
        {
            World world;
            std::string problem;
            ASSERT_TRUE(world.Load("LocalServer/World.json", file, problem)) << problem;
            while (world.PlayerCount() < PLAYERS) world.Add("mockid", std::to_string(world.PlayerCount()));
            const auto save = [&](std::initializer_list<size_t> changed, int amount) {
                for (const size_t player : changed)
                    ore(*world.Players()[player]) = amount, world.Players()[player]->IsSaved = false;
                while (!world.Save()) std::this_thread::yield();
                world.FinishSaving();
            };
            save({0, 1, 2}, 1);
            ASSERT_TRUE(world.Load("LocalServer/World.json", file, problem)) << problem;  // loading begins a new file
            save({0, 1, 2, 3, 4, 5}, 2);
            save({0}, 2);
            save({1}, 4);
            save({0}, 3);
        }
        std::string text;
        ASSERT_TRUE(ReadFile(file, text));
        std::vector<size_t> begins;
        for (size_t at = 0; at != text.npos; at = text.find("\n{\"sum\"", at + 1)) begins.push_back(at);
        ASSERT_EQ(begins.size(), 4U);
        const size_t begin = begins[static_cast<size_t>(row.Line + 1)];
        std::string line = text.substr(
            begin, row.Line == 2 ? text.npos : begins[static_cast<size_t>(row.Line + 2)] - begin);
        const size_t size = line.size();
        row.Damage(line);
        ASSERT_TRUE(WriteFile(file, text.replace(begin, size, line)));
        World world;
        std::string problem;
        ASSERT_TRUE(world.Load("LocalServer/World.json", file, problem)) << problem;
        EXPECT_EQ(world.Damage.empty(), !row.IsTold) << world.Damage;
        ASSERT_EQ(world.PlayerCount(), PLAYERS);
        std::string amounts;
        for (const auto& player : world.Players() | std::views::take(3)) amounts += ToText(ore(*player));
        EXPECT_EQ(amounts, row.Amounts);
    }
}

// Older versions of the server expect one checksum at the beginning, for everything that follows.
TEST(LocalWorld, OlderVersionsCanReadFilesWithFewPlayers) {
    const std::string folder = testing::TempDir() + "qd-world-older-" + std::to_string(getpid()),
                      file = folder + "/players.json";
    World world;
    std::string problem, text;
    ASSERT_TRUE(world.Load("LocalServer/World.json", file, problem)) << problem;
    world.Add("mockid", "1");
    while (!world.Save()) std::this_thread::yield();
    world.FinishSaving();
    ASSERT_TRUE(ReadFile(file, text));
    const size_t end = text.find(',') + 1;
    unsigned char digest[EVP_MAX_MD_SIZE];
    EVP_Digest(text.data() + end, text.size() - end, digest, nullptr, EVP_sha256(), nullptr);
    EXPECT_TRUE(text.starts_with(fmt::format("{{\"sum\":\"{:02x}\",", fmt::join(digest, digest + 32, ""))));
}

// The change of one player is only added to the file if all others are still in it. Otherwise, everything must be
// written anew.
TEST(LocalWorld, SavesAllPlayersIfTheFileWasChangedMeanwhile) {
    const std::string folder = testing::TempDir() + "qd-world-meanwhile-" + std::to_string(getpid()),
                      file = folder + "/players.json";
    constexpr size_t PLAYERS = 8;
    const auto ore = [](server::Player& player) -> Value& { return player.Base.Find("Ore")->Values[0].second; };
    const struct {
        const char* Name;
        void (*Change)(const std::string& file);
    } ROWS[] = {{"removed", [](const std::string& file) { std::filesystem::remove(file); }},
        {"emptied", [](const std::string& file) { std::filesystem::resize_file(file, 0); }},
        {"cut in the last line",
            [](const std::string& file) { std::filesystem::resize_file(file, std::filesystem::file_size(file) - 9); }},
        {"replaced by the one before", [](const std::string& file) {
             std::filesystem::copy_file(file + ".before", file, std::filesystem::copy_options::overwrite_existing);
         }}};
    for (const auto& row : ROWS) {
        SCOPED_TRACE(row.Name);
        std::filesystem::remove_all(folder);
        World world, next;
        std::string problem;
        ASSERT_TRUE(world.Load("LocalServer/World.json", file, problem)) << problem;
        const auto save = [&](size_t count, int amount) {
            while (world.PlayerCount() < PLAYERS) world.Add("mockid", std::to_string(world.PlayerCount()));
            for (const auto& player : world.Players() | std::views::take(count))
                ore(*player) = amount, player->IsSaved = false;
            while (!world.Save()) std::this_thread::yield();
            world.FinishSaving();
        };
        save(PLAYERS, 1);
        ASSERT_TRUE(world.Load("LocalServer/World.json", file, problem)) << problem;  // loading begins a new file
        save(PLAYERS, 2), save(1, 3);
        row.Change(file);
        save(1, 4);
        ASSERT_TRUE(next.Load("LocalServer/World.json", file, problem)) << problem;
        EXPECT_EQ(next.Damage, "");
        ASSERT_EQ(next.PlayerCount(), PLAYERS);
        for (const auto& player : next.Players())
            EXPECT_EQ(ore(*player), Value(player == next.Players().front() ? 4 : 2)) << player->Id;
    }
}

// An unusual value of a player or a clock mustn't make the rest of the file unreadable.
TEST(LocalWorld, ReadsEveryValueThatItWrites) {
    server::BaseObject object{.Id = 7, .Type = "\"\\\n\x01\x7f\u00fc\U0001F600"};
    constexpr float INFINITE = std::numeric_limits<float>::infinity();
    const std::pair<Value, Value> VALUES[] = {{"\t\"a\",\\", "\t\"a\",\\"}, {"\xff", "\uFFFD"}, {"", ""}, {Value(), ""},
        {0.5, 0.5f}, {INT_MIN, INT_MIN}, {INT64_MAX, INT64_MAX}, {INT64_MIN, INT64_MIN}, {true, true}, {3.0f, 3.0f},
        {0.1f, 0.1f}, {-1e-38f, -1e-38f}, {3e38f, 3e38f}, {INFINITE, 0.0f}, {std::nanf(""), 0.0f}};
    for (const auto& [written, read] : VALUES) object.Values.emplace_back("\"", written);
    Json json;
    std::string problem;
    ASSERT_TRUE(ParseJson(server::WriteRecord(object), json, &problem)) << problem;
    const auto back = server::ReadRecord<server::BaseObject>(json);
    EXPECT_EQ(back.Type, object.Type);
    ASSERT_EQ(back.Values.size(), std::size(VALUES));
    for (size_t i = 0; i < std::size(VALUES); ++i) {
        EXPECT_EQ(back.Values[i].first, "\"");
        EXPECT_EQ(back.Values[i].second, VALUES[i].second) << i;
        EXPECT_EQ(back.Values[i].second.GetKind(), VALUES[i].second.GetKind()) << i;
    }
}

TEST(LocalWorld, KeepsBothFilesIfTheDiskIsFull) {
    const CapturedConsole console;
    const std::string folder = testing::TempDir() + "qd-world-full-" + std::to_string(getpid()),
                      last = folder + "/players.json", before = last + ".before";
    World world;
    std::string problem, lastText, beforeText, text;
    ASSERT_TRUE(world.Load("LocalServer/World.json", last, problem)) << problem;
    server::Player& player = *world.Add("mockid", "1");
    const auto save = [&] {
        player.IsSaved = false;
        while (!world.Save()) std::this_thread::yield();
        world.FinishSaving();
        return world.Problem();
    };
    for (int i = 0; i < 2; ++i) EXPECT_EQ(save(), "");
    ASSERT_TRUE(ReadFile(last, lastText) && ReadFile(before, beforeText));
    rlimit usual{};
    getrlimit(RLIMIT_FSIZE, &usual);
    const auto signal = std::signal(SIGXFSZ, SIG_IGN);
    for (const rlim_t room : {size_t(0), size_t(1), lastText.size() / 2, lastText.size() - 1}) {
        const rlimit full{room, usual.rlim_max};
        setrlimit(RLIMIT_FSIZE, &full);
        EXPECT_NE(save(), "") << room;
        setrlimit(RLIMIT_FSIZE, &usual);
        EXPECT_TRUE(ReadFile(last, text) && text == lastText) << room;
        EXPECT_TRUE(ReadFile(before, text) && text == beforeText) << room;
        EXPECT_FALSE(std::filesystem::equivalent(last, before)) << "one damage would take both";
        EXPECT_EQ(std::distance(std::filesystem::directory_iterator(folder), {}), 2) << "what couldn't be written";
    }
    std::signal(SIGXFSZ, signal);
    EXPECT_EQ(save(), "");
}

TEST(LocalWorld, KeepsBrokenFilesAndReportsMistakesInWorldJson) {
    const std::string folder = testing::TempDir() + "qd-world-broken-" + std::to_string(getpid()),
                      progress = folder + "/players.json";
    std::filesystem::remove_all(folder);
    World world;
    std::string problem;
    for (std::string_view broken : {"", "{\"players\": [", "{\"version\": 2, \"players\": [{\"id\": 1001}]}", "[]"}) {
        ASSERT_TRUE(WriteFile(progress, broken));
        EXPECT_TRUE(world.Load("LocalServer/World.json", progress, problem));
        EXPECT_EQ(world.PlayerCount(), 0u);
        EXPECT_TRUE(std::filesystem::exists(progress + ".broken")) << broken;
        std::filesystem::remove(progress + ".broken");
    }
    ASSERT_TRUE(WriteFile(folder + "/World.json",
        R"({"home": {"at": [1, 2], "size": [3, 4], "look": ""}, "powerDistance": 2, "types": {}, "objects": [{"id": 1, "type": "A", "props": {"x": ["q", 1]}}]})"));
    EXPECT_FALSE(world.Load(folder + "/World.json", "", problem));
    EXPECT_NE(problem.find("no such kind of value: [\"q\",1]"), problem.npos) << problem;
    // A file that can't be opened mustn't be renamed, since it may be undamaged.
    std::filesystem::remove_all(progress);
    std::filesystem::create_directory(progress);
    EXPECT_FALSE(world.Load("LocalServer/World.json", progress, problem));
    EXPECT_TRUE(std::filesystem::exists(progress));
}

}  // namespace qd
