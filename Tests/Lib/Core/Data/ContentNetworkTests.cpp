#include "Lib/Core/Config.h"
#include "Lib/Core/Data/BinaryDescriptorPack.h"
#include "Lib/Core/Profile/ResourceProfiler.h"
#include "Platform/Assets/DownloadCache.h"
#include "Platform/Device/Paths.h"
#include "Platform/Http/Transfer.h"
#include "Platform/Images/Image.h"
#include "Tests/Support/CapturedConsole.h"
#include "Tests/Support/CapturedLog.h"
#include "Tests/Support/ContentUser.h"
#include "Tests/Support/HttpsServer.h"
#include <filesystem>
#include <gtest/gtest.h>

namespace qd {

// Imitates the servers from which the game downloads its files: four bundles, and the manifests that list them.
struct ContentNetworkTest : testing::Test {
    ContentNetworkTest() {
        HttpTransfer::SetRootCertificates(TlsServer::RootCertificate());
        Paths::Cache = testing::TempDir() + "cache" + std::to_string(getpid());
        std::filesystem::remove_all(Paths::Cache);
        Config::RecreateSingleton();
        Add("preload.kapsel", {{"assets/ui/logo.png", WritePng(StandInImage())}, {"assets/text/boot.txt", "welcome"}});
        Add("ships/red.kapsel",
            {{"assets/ships/red/a.png", WritePng(StandInImage())},
                {"assets/ships/red/b.png", WritePng(StandInImage())}});
        Add("config.kapsel",
            {{"assets/descriptors/config/config_apk_etc.bytes",
                BinaryDescriptorPack::Write({{"config/a.txt", "one"}})}});
        Add("odd.kapsel", {{"assets/odd/broken.bytes", "x"}});
        Publish();
        NewSession();
    }

    ~ContentNetworkTest() override {
        DataManager::RecreateSingleton();
        Config::RecreateSingleton();
        std::filesystem::remove_all(Paths::Cache);
        Paths::Cache.clear();
    }

    static std::string PathOf(std::string url) {
        std::ranges::replace(url, '/', '_');
        return "/assets/bundles/apk_etc_" + url;
    }

    void Add(const std::string& url, const std::vector<PackedFile>& files, int cuts = 0) {
        const std::string bytes = Bundle::Pack(files);
        auto info = New<AssetBundleInfo>();
        info->Url = url;
        info->UrlWithPrefix = "apk_etc/" + url;
        info->Hash = DigestOf(bytes);
        info->LengthBytes = static_cast<int64_t>(bytes.size());
        Server.Serve(PathOf(url), bytes, cuts);
        std::vector<std::string> assets;
        for (const PackedFile& file : files) assets.push_back(file.Name.substr(7));
        std::erase_if(Infos, [&](const auto& other) { return other.first->Url == url; });
        Infos.emplace_back(info, assets);
    }

    void Publish() {
        std::vector<BundleManifest::Entry> entries;
        for (const auto& [info, assets] : Infos) entries.push_back({*info, assets});
        Server.Serve(PathOf("manifest.kapsel"),
            Bundle::Pack(std::vector<PackedFile>{{"manifest.bytes", BundleManifest::WriteOld(entries)}}));
        Server.Serve(PathOf("manifest_new.kapsel"),
            Bundle::Pack(std::vector<PackedFile>{{"manifest.txt", BundleManifest::WriteNew(entries)}}));
    }

    void NewSession() {
        DataManager::RecreateSingleton();
        DataManager::Inst().OnManifestDownloadFailed.Add<&ContentUser::OnError>(Watcher.Get());
        DataManager::Inst().Init(Server.Url("/assets/bundles/apk_etc/"));
    }

    std::string Load(const std::string& url) {
        User->Heard.clear();
        User->Ask(url);
        RunFramesUntil([&] {
            DataManager::Inst().Update();
            return !DataManager::Inst().PendingCount();
        });
        return User->Heard;
    }

    size_t Asked(const std::string& url) {
        const auto requests = Server.Requests();
        return static_cast<size_t>(std::ranges::count_if(
            requests, [&](const std::string& request) { return request.starts_with("GET " + PathOf(url) + " "); }));
    }

    CapturedLog Log;
    CapturedConsole mConsole;
    HttpsServer Server;
    std::vector<std::pair<Ref<AssetBundleInfo>, std::vector<std::string>>> Infos;
    Ref<ContentUser> User = New<ContentUser>(), Watcher = New<ContentUser>();
};

TEST_F(ContentNetworkTest, AnswersEachRequestOnce) {
    const struct {
        const char* Url;
        const char* Heard;
    } ROWS[] = {{"config/a.txt", "one "}, {"config/b.txt", "no config/b.txt "}, {"other/a.txt", "no other/a.txt "},
        {"text/boot.txt", "welcome "}, {"ui/logo.png", "asset "}, {"Ships/Red/A.png", "asset "},
        {"ships/red/c.png", "no ships/red/c.png "}, {"odd.kapsel", "asset "}, {"nowhere.kapsel", "no nowhere.kapsel "}};

    for (const auto& row : ROWS) {
        EXPECT_EQ(Load(row.Url), row.Heard);
        EXPECT_EQ(Load(row.Url), row.Heard);  // the second request must get the same answer
    }
    EXPECT_EQ(Watcher->Heard, "");
}

TEST_F(ContentNetworkTest, DownloadsEachBundleOnceForAllRequests) {
    auto throws = New<ContentUser>();
    throws->Throws = true;
    throws->AsksAgain = "ships/red/b.png";
    throws->Ask("ships/red/a.png");
    throws->Ask("ships/red/b.png");
    EXPECT_EQ(Load("ships/red/a.png"), "asset ");
    EXPECT_EQ(throws->Heard, "asset asset asset ");
    EXPECT_EQ(Asked("ships/red.kapsel"), 1u);
    EXPECT_NE(ResourceProfiler::GetDownloadDataStatus().find("ships: "), std::string::npos);

    throws->Last = User->Last = nullptr;
    NewSession();  // the file is on the disk now
    EXPECT_EQ(Load("ships/red/b.png"), "asset ");
    EXPECT_TRUE(DataManager::Inst().IsFileOnDisk("ships/red/b.png"));
    EXPECT_EQ(Asked("ships/red.kapsel"), 1u);
    EXPECT_EQ(Asked("manifest.kapsel"), 2u);

    Add("ships/red.kapsel", {{"assets/ships/red/b.png", WritePng(StandInImage())}});  // a new version of the bundle
    Publish();
    User->Last = nullptr;
    NewSession();
    EXPECT_EQ(Load("ships/red/b.png"), "asset ");
    EXPECT_EQ(Asked("ships/red.kapsel"), 2u);
}

TEST_F(ContentNetworkTest, TriesDownloadsFourTimes) {
    const std::vector<PackedFile> files{{"assets/cut/a.txt", "whole"}};
    Add("cut/three.kapsel", files, 3);
    Add("cut/four.kapsel", {{"assets/cut/b.txt", "whole"}}, 4);
    Add("cut/wrong.kapsel", {{"assets/cut/c.txt", "good"}});
    Add("cut/page.kapsel", {{"assets/cut/d.txt", "good"}});
    Infos.back().first->Hash = DigestOf("<html>");
    Publish();
    Server.Serve(PathOf("cut/wrong.kapsel"), Bundle::Pack(std::vector<PackedFile>{{"assets/cut/c.txt", "bad"}}));
    Server.Serve(PathOf("cut/page.kapsel"), "<html>");
    NewSession();
    EXPECT_EQ(Load("cut/a.txt"), "whole ");
    auto other = New<ContentUser>();
    other->Ask("cut/b.txt");
    EXPECT_EQ(Load("cut/b.txt") + other->Heard, "no cut/b.txt no cut/b.txt ");
    EXPECT_EQ(Asked("cut/four.kapsel"), 4u);
    EXPECT_EQ(Load("cut/b.txt"), "whole ");  // the connection works again
    EXPECT_EQ(Load("cut/c.txt"), "no cut/c.txt ");
    EXPECT_EQ(Asked("cut/wrong.kapsel"), 4u);
    EXPECT_EQ(Load("cut/d.txt"), "no cut/d.txt ");  // this isn't a bundle at all, so no further attempt is made
    EXPECT_EQ(Asked("cut/page.kapsel"), 1u);
}

TEST_F(ContentNetworkTest, WorksWithAFullOrDamagedCache) {
    EXPECT_EQ(Load("config/a.txt"), "one ");
    for (const auto& entry : std::filesystem::recursive_directory_iterator(Paths::Cache))
        if (entry.is_regular_file()) std::filesystem::resize_file(entry.path(), entry.file_size() / 2);
    NewSession();
    EXPECT_EQ(Load("config/a.txt"), "one ");
    EXPECT_EQ(Asked("config.kapsel"), 2u);

    std::filesystem::remove_all(Paths::Cache);
    Paths::Cache = "/dev/null";  // nothing can be written there
    NewSession();
    EXPECT_EQ(Load("config/a.txt"), "one ");
    EXPECT_NE(Log.Lines().find("can't be stored"), std::string::npos);
    Paths::Cache = testing::TempDir() + "cache" + std::to_string(getpid());
}

TEST_F(ContentNetworkTest, RequestsWaitForTheManifest) {
    Server.Serve(PathOf("manifest_new.kapsel"), "no bundle");
    NewSession();
    User->Ask("config/a.txt");
    RunFramesUntil([&] {
        DataManager::Inst().Update();
        return !Watcher->Heard.empty();
    });
    EXPECT_EQ(Watcher->Heard, "no manifest_new.kapsel ");
    EXPECT_EQ(User->Heard, "");
    Publish();
    DataManager::Inst().Init(Server.Url("/assets/bundles/apk_etc/"));  // the next start tries again
    RunFramesUntil([&] {
        DataManager::Inst().Update();
        return !User->Heard.empty();
    });
    EXPECT_EQ(User->Heard, "one ");
}

TEST(BundleManifest, RefusesBrokenFiles) {
    auto info = New<AssetBundleInfo>();
    info->Url = "a.kapsel";
    info->Hash = "h1";
    const BundleManifest::Entry entry{*info, {"UI/a.png", "ui/b.png"}};
    const std::string old = BundleManifest::WriteOld({&entry, 1});
    const auto pack = [](std::string bytes) {
        return Bundle::Open(Bundle::Pack(std::vector<PackedFile>{{"m.txt", std::move(bytes)}}));
    };
    BundleManifest manifest;
    std::string problem;
    ASSERT_TRUE(
        manifest.Read(*pack(old), *pack("ui/b.png,b.kapsel,p/preload.kapsel,h2\r\nui/c.png,three,fields\n"), problem));
    EXPECT_EQ(manifest.Find("ui\\A.png")->Url, "a.kapsel");
    EXPECT_EQ(manifest.Find("ui/b.png")->Hash, "h2");  // the newer manifest counts
    EXPECT_FALSE(manifest.Find("ui/c.png"));
    EXPECT_EQ(manifest.Preload()->Url, "b.kapsel");
    for (size_t size = 1; size < old.size(); ++size)
        EXPECT_FALSE(manifest.Read(*pack(old.substr(0, size)), *pack(""), problem)) << size;
    EXPECT_EQ(manifest.Count(), 2u);  // unchanged
}

}  // namespace qd
