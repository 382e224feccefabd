#include "Platform/Assets/Assets.h"
#include "Platform/Assets/DownloadCache.h"
#include "Platform/Base/Disposable.h"
#include "Platform/Base/Files.h"
#include "Platform/Base/MainThread.h"
#include "Platform/Base/Workers.h"
#include "Tests/Support/CapturedConsole.h"
#include <filesystem>
#include <gtest/gtest.h>

namespace qd {

// ---- Bundles ----

TEST(Bundles, ReturnPackedFilesByName) {
    const std::string long1(100'000, 'x');
    const PackedFile files[] = {{"Assets/GameAssets/Ship.png", "picture"}, {"assets/other/ship.json", "{}"},
        {"assets/long.bytes", long1}, {"assets/empty.txt", ""}};
    const std::string packed = Bundle::Pack(files);
    EXPECT_LT(packed.size(), 2000u);
    EXPECT_EQ(packed, Bundle::Pack(files));

    std::string problem, bytes;
    const Ref<Bundle> bundle = Bundle::Open(packed, &problem);
    ASSERT_TRUE(bundle) << problem;
    EXPECT_EQ(bundle->Names(),
        (std::vector<std::string>{
            "assets/gameassets/ship.png", "assets/other/ship.json", "assets/long.bytes", "assets/empty.txt"}));

    const struct {
        const char* Name;
        const std::string& Bytes;
    } CASES[] = {{"assets/gameassets/SHIP.png", files[0].Bytes}, {"ship.png", files[0].Bytes}, {"Ship", files[0].Bytes},
        {"ship.json", files[1].Bytes}, {"long", long1}, {"empty", files[3].Bytes}};

    for (const auto& row : CASES) {
        EXPECT_TRUE(bundle->Read(row.Name, bytes, &problem)) << row.Name << ": " << problem;
        EXPECT_EQ(bytes, row.Bytes) << row.Name;
    }
    EXPECT_FALSE(bundle->Read("assets/ship.png", bytes, &problem));
    EXPECT_EQ(problem, "the bundle has no such file");
    EXPECT_THROW(Bundle::Pack(std::vector<PackedFile>{{"a", "1"}, {"a", "2"}}), Error);
}

TEST(Bundles, BrokenOnesAreReportedWithTheReason) {
    const std::string packed = Bundle::Pack(std::vector<PackedFile>{{"a.txt", std::string(5000, 'a')}});
    std::string problem, bytes = "before";
    EXPECT_FALSE(Bundle::Open(packed.substr(0, packed.size() - 30), &problem));
    EXPECT_NE(problem, "");

    std::string damaged = packed;  // one byte of the compressed text is changed
    damaged[45] ^= 0x55;
    Ref<Bundle> bundle = Bundle::Open(damaged);
    ASSERT_TRUE(bundle);
    EXPECT_FALSE(bundle->Read("a.txt", bytes, &problem));
    EXPECT_NE(problem, "");
    EXPECT_EQ(bytes, "before");

    std::string huge = packed;  // claims to contain nearly 4 GB
    huge.replace(packed.rfind("PK\1\2") + 24, 4, "\xF0\xFF\xFF\xFF");
    bundle = Bundle::Open(huge);
    EXPECT_TRUE(!bundle || !bundle->Read("a.txt", bytes, &problem));
}

// ---- Loading ----

struct Word : ZelObject {
    explicit Word(std::string text) : Text(std::move(text)) { ++sMade; }

    std::string Text;
    static inline std::atomic<int> sMade = 0;
};

static const AssetKind WORD{"word", {".word", ".txt"},
    [](std::string bytes, std::string& problem) -> Ref<ZelObject> {
        if (bytes.starts_with("broken")) return problem = "line 1: expected a word", nullptr;
        return New<Word>(std::move(bytes));
    },
    [](ZelObject& read) -> Ref<ZelObject> {
        static_cast<Word&>(read).Text += "!";
        return &read;
    },
    []() -> Ref<ZelObject> { return New<Word>("stand-in"); }};

struct Reader : Disposable {
    void OnLoaded(Ref<ZelObject> asset) {
        Heard += asset ? dynamic_cast<Word&>(*asset).Text + " " : "nothing ";
        Last = asset;
        if (AsksAgain) Assets::Load("Greeting", WORD, std::exchange(AsksAgain, nullptr));
        if (Throws) throw std::runtime_error("a fault in a dialog");
    }

    Ref<Assets::Answer> Answer() { return Assets::Answer::Make<&Reader::OnLoaded>(this); }

    std::string Heard;
    Ref<ZelObject> Last;
    Ref<Assets::Answer> AsksAgain;
    bool Throws = false;
};

class AssetsTest : public testing::Test {
protected:
    AssetsTest() {
        MainThread::SetHere();
        for (const auto& [name, text] : {std::pair("Data/Greeting.word", "hello"),
                 {"GameAssets/Sub.Folder/Name.txt", "name"}, {"bad.txt", "broken"}, {"Greeting.txt", "hi"}})
            EXPECT_TRUE(WriteFile(mFolder + "/" + name, text));
        Assets::SetFolder(mFolder);
        Word::sMade = 0;
    }

    ~AssetsTest() override {
        Assets::SetFolder("");
        std::filesystem::remove_all(mFolder);
    }

    static void Arrive() {
        Workers::Finish();
        MainThread::RunPosted();
        EndFrame();
    }

    const std::string mFolder = testing::TempDir() + "assets" + std::to_string(getpid());
    CapturedConsole mConsole;
};

TEST_F(AssetsTest, FindsFilesByAllSpellingsOfTheirNames) {
    const struct {
        const char* Path;
        const char* Text;
    } CASES[] = {{"Greeting", "hi!"}, {"data/greeting", "hello!"}, {"Assets/DATA/Greeting.word", "hello!"},
        {"data\\greeting.other", "hello!"}, {"gameassets/sub.folder/name", "name!"}, {"gameassets/sub", nullptr},
        {"../bad", nullptr}, {"", nullptr}};

    for (const auto& row : CASES) {
        SCOPED_TRACE(row.Path);
        const Ref<ZelObject> asset = Assets::LoadNow(row.Path, WORD);
        EXPECT_EQ(Assets::Has(row.Path, WORD), row.Text != nullptr);
        EXPECT_EQ(asset ? dynamic_cast<Word&>(*asset).Text : "", row.Text ? row.Text : "");
    }
}

TEST_F(AssetsTest, SharesOneObjectWhileItIsInUse) {
    auto first = New<Reader>(), second = New<Reader>();
    first->AsksAgain = second->Answer();
    Assets::Load("Greeting", WORD, first->Answer());
    Assets::Load("greeting.TXT", WORD, second->Answer());
    EXPECT_EQ(first->Heard + second->Heard, "");
    Arrive();
    EXPECT_EQ(first->Heard, "hi! ");
    EXPECT_EQ(second->Heard, "hi! hi! ");  // the first answer has asked for the same file, which came at once
    EXPECT_EQ(Word::sMade, 1);
    EXPECT_EQ(Assets::LoadNow("Greeting", WORD), first->Last);
    first->Last = second->Last = nullptr;
    Assets::LoadNow("Greeting", WORD);
    EXPECT_EQ(Word::sMade, 2);

    Assets::Load("Greeting", WORD, first->Answer());
    const Ref<ZelObject> early = Assets::LoadNow("Greeting", WORD);
    Arrive();
    EXPECT_EQ(first->Last, early);
}

TEST_F(AssetsTest, KeepsTheLastUnusedAssetsWithinALimit) {
    static const AssetKind KEPT = [] {
        AssetKind kind = WORD;
        kind.IsKept = true;
        kind.MemorySize = [](const ZelObject& asset) { return dynamic_cast<const Word&>(asset).Text.size(); };
        return kind;
    }();
    const auto read = [](std::initializer_list<const char*> paths) {  // returns how many of them had to be read
        Word::sMade = 0;
        for (const char* path : paths) Assets::LoadNow(path, KEPT), EndFrame();
        return Word::sMade.load();
    };
    Assets::KeepUnused(10);
    // the files have 3 and 6 bytes, so both can be kept
    EXPECT_EQ(read({"Greeting", "data/greeting", "Greeting", "data/greeting"}), 2);
    // 5 more bytes, so the other files must go
    EXPECT_EQ(read({"GameAssets/Sub.Folder/Name", "GameAssets/Sub.Folder/Name"}), 1);
    EXPECT_EQ(read({"Greeting"}), 1);
    const Ref<ZelObject> held = Assets::LoadNow("GameAssets/Sub.Folder/Name", KEPT);  // assets in use count, too
    EXPECT_EQ(read({"data/greeting", "Greeting", "data/greeting"}), 3);
    Assets::KeepUnused(0);
    EXPECT_EQ(read({"Greeting", "Greeting"}), 2);
}

TEST_F(AssetsTest, ListsLoadedAssets) {
    EndFrame();  // deletes objects of other tests
    const Ref<ZelObject> held = Assets::LoadNow("GameAssets/Sub.Folder/Name", WORD);
    Assets::LoadNow("Greeting", WORD);  // deleted at once, since nothing keeps it
    const std::vector<LoadedAsset> list = Assets::ListLoaded(WORD);
    ASSERT_EQ(list.size(), 1u);
    EXPECT_TRUE(list[0].Name.ends_with("Name.txt"));
    EXPECT_EQ(list[0].Bytes, 4u);
    EXPECT_TRUE(Assets::ListLoaded(BYTES_KIND).empty());
}

TEST_F(AssetsTest, AnswersEachRequestOnce) {
    auto throws = New<Reader>(), reader = New<Reader>(), gone = New<Reader>();
    throws->Throws = true;
    Assets::Load("Greeting", WORD, throws->Answer());
    Assets::Load("Greeting", WORD, reader->Answer());
    Assets::Load("bad", WORD, reader->Answer());
    Assets::Load("nowhere", WORD, reader->Answer());  // there is no such file, so the answer comes at once
    EXPECT_EQ(reader->Heard, "nothing ");
    Assets::Load("data/greeting", WORD, gone->Answer());
    gone->Dispose();
    Arrive();
    Arrive();
    EXPECT_EQ(throws->Heard, "hi! ");
    EXPECT_TRUE(reader->Heard == "nothing hi! stand-in " || reader->Heard == "nothing stand-in hi! ") << reader->Heard;
    EXPECT_EQ(gone->Heard, "");
    const std::string problems = mConsole.Lines();
    EXPECT_NE(problems.find("bad.txt can't be read: line 1: expected a word"), std::string::npos) << problems;
    EXPECT_NE(problems.find("a fault in a dialog"), std::string::npos) << problems;
}

TEST_F(AssetsTest, LoadsNeededAssetsInTheBackground) {
    static const AssetKind LETTER{"letter", {".txt"}, WORD.Read,
        [](ZelObject& read) -> Ref<ZelObject> {
            static_cast<Word&>(read).Text += " " + dynamic_cast<Word&>(*Assets::LoadNow("Greeting", WORD)).Text;
            return &read;
        },
        nullptr, nullptr,
        [](const ZelObject&) { return std::vector<AssetNeed>{{"Greeting", &WORD}, {"nowhere", &WORD}}; }};
    auto reader = New<Reader>();
    Assets::Load("GameAssets/Sub.Folder/Name", LETTER, reader->Answer());
    Arrive();
    EXPECT_EQ(reader->Heard, "");
    Workers::Finish();
    EXPECT_EQ(Word::sMade, 2);  // the file was read once, and isn't read again
    Arrive();
    EXPECT_EQ(reader->Heard, "name hi! ");
    EXPECT_EQ(Word::sMade, 2);
}

TEST_F(AssetsTest, LoadsFromBundlesAndBytes) {
    const Ref<Bundle> bundle = Bundle::Open(Bundle::Pack(std::vector<PackedFile>{{"assets/one.word", "one"}}));
    auto reader = New<Reader>();
    Assets::LoadFrom(bundle, "one", WORD, reader->Answer());
    Arrive();
    Assets::LoadFrom(bundle, "two", WORD, reader->Answer());
    Assets::Decode("avatar", "bytes", WORD, reader->Answer());
    Arrive();
    EXPECT_EQ(reader->Heard, "one! nothing bytes! ");
}

// ---- Downloads ----

TEST(DownloadCache, KeepsTheLatestVersionForEachAddress) {
    const std::string folder = testing::TempDir() + "downloads" + std::to_string(getpid());
    std::string bytes;
    {
        DownloadCache cache(folder);
        EXPECT_FALSE(cache.Has("https://cdn/../a", "1"));
        ASSERT_TRUE(cache.Write("https://cdn/../a", "1", "old"));
        ASSERT_TRUE(cache.Write("https://cdn/../a", "2", "new"));
        ASSERT_TRUE(cache.Write("https://cdn/b", "1", ""));
    }
    DownloadCache cache(folder);  // as at the next start of the program
    EXPECT_FALSE(cache.Read("https://cdn/../a", "1", bytes));
    EXPECT_TRUE(cache.Read("https://cdn/../a", "2", bytes));
    EXPECT_EQ(bytes, "new");
    EXPECT_TRUE(cache.Has("https://cdn/b", "1"));
    cache.Clear();
    EXPECT_FALSE(std::filesystem::exists(folder));
    EXPECT_FALSE(DownloadCache("/dev/null").Write("a", "1", "x", &bytes));
    EXPECT_NE(bytes.find("/dev/null"), std::string::npos) << bytes;
}

}  // namespace qd
