/*
 * Checks what lies between raw content and its users: a queue that limits and times out requests,
 * preloading, shared parameter records, the choice of atlases by memory level, and avatar
 * pictures. The fixture serves documents from memory, and a Card writes down its callbacks as
 * text. Answers arrive as the tests run Content.Load() and the queue's Update() by hand, so the
 * order of these calls decides what a Card has heard.
 */
#include "Lib/Core/Data/AtlasManifestLoader.h"
#include "Lib/Core/Data/BinaryDescriptorPack.h"
#include "Lib/Core/Data/ImageProcessing.h"
#include "Lib/Core/Data/RealtimeParameters.h"
#include "Lib/Core/Data/ThrottledDataLoader.h"
#include "Lib/Core/GfxQualitySettings.h"
#include "Lib/Engine/Graphics/EntityParams.h"
#include "Platform/Base/Clock.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Scene/SceneObject.h"
#include "Tests/Support/BuiltInContent.h"
#include "Tests/Support/CapturedConsole.h"
#include "Tests/Support/CapturedLog.h"
#include <numeric>

namespace qd {

struct TestShapeParams : ParamsBase {
    DESCRIBED(TestShapeParams, ParamsBase)
public:
    FIELD(float, Width) = 1;

    DESCRIBED_END
    void OnInit() override { ++Inits; }

    int Inits = 0;
};
DESCRIBE(TestShapeParams)

struct Card : Disposable {
    void OnPicture(Ref<ZelObject> asset, std::string_view url) {
        (Heard += asset ? "got " : "lost ") += std::string(url) + " ";
    }

    void OnError(std::string_view url) { Heard += "no " + std::string(url) + " "; }

    void OnAll() { Heard += "all "; }

    Ref<ThrottledRequest> Ask(std::string_view url) {
        return ThrottledDataLoader::Inst().AddToLoadQueue(url,
            ThrottledRequest::SuccessCall::Make<&Card::OnPicture>(this),
            DataManager::ErrorCall::Make<&Card::OnError>(this));
    }

    std::string Heard;
};

struct LoadingTest : testing::Test {
    // The queue is a singleton, so it is made anew before and after a test; otherwise requests
    // left over would count against the limit of the next one.
    LoadingTest() { ThrottledDataLoader::RecreateSingleton(); }

    ~LoadingTest() override { ThrottledDataLoader::RecreateSingleton(); }

    void LoadAll() {
        // A request that Update() takes from the queue is answered by a later Load(), so one round
        // is not enough for requests that had to wait.
        for (int i = 0; i < 3; ++i) {
            Content.Load();
            ThrottledDataLoader::Inst().Update();
        }
    }

    CapturedLog Log;
    CapturedConsole mConsole;
    BuiltInContent Content{
        {{"descriptors/cards/cards_.bytes", BinaryDescriptorPack::Write({{"cards/a.txt", "A"}, {"cards/b.txt", "B"}})},
            {"shapes/ring.template", R"({"id": "Ring", "components": [{"is": "TestShapeParams", "Width": 3}]})"}}};
    Ref<Card> User = New<Card>(), Other = New<Card>();
};

TEST_F(LoadingTest, LimitsTheNumberOfSimultaneousRequests) {
    for (size_t i = 0; i < ThrottledDataLoader::MAX_REQUESTS - 1; ++i)
        Other->Ask("cards/none" + std::to_string(i) + ".txt");
    // This request takes the last free place, so the two below must wait: the pending count stays
    // at MAX_REQUESTS though MAX_REQUESTS + 2 were asked.
    const auto cancelled = User->Ask("cards/b.txt");
    const auto waits = User->Ask("cards/a.txt"), neverAsked = User->Ask("cards/c.txt");
    EXPECT_EQ(DataManager::Inst().PendingCount(), ThrottledDataLoader::MAX_REQUESTS);
    // One request is cancelled while it waits and one after it was started. Neither may call back,
    // and cards/a.txt must still get its turn.
    ThrottledDataLoader::Inst().CancelRequest(neverAsked.Get());
    ThrottledDataLoader::Inst().CancelRequest(cancelled.Get());
    LoadAll();
    EXPECT_EQ(User->Heard, "got cards/a.txt ");
    EXPECT_TRUE(Other->Heard.starts_with("no cards/none0.txt no "));
}

TEST_F(LoadingTest, RequestsTimeOutAfterHalfAMinute) {
    Clock::Manual clock;
    Config::Inst().WAIT_FOR_CDN_PATH = true;  // the address is never sent
    ThrottledDataLoader::Inst().Update();
    User->Ask("cards/a.txt");
    // 29 s is just inside the limit; the next step reaches 30.5 s and ends the request with an
    // error.
    clock.Advance(29);
    ThrottledDataLoader::Inst().Update();
    EXPECT_EQ(User->Heard, "");
    clock.Advance(1.5);
    ThrottledDataLoader::Inst().Update();
    EXPECT_EQ(User->Heard, "no cards/a.txt ");
    Config::Inst().WAIT_FOR_CDN_PATH = false;
    // Now the document can arrive, but its request has already ended, so the user must not hear a
    // second answer.
    LoadAll();
    EXPECT_EQ(User->Heard, "no cards/a.txt ");
}

TEST_F(LoadingTest, PreloadingEndsDespiteMissingFiles) {
    const auto done = Call::Make<&Card::OnAll>(User.Get());
    New<Preloader>()->Init(done, {});
    EXPECT_EQ(User->Heard, "all ");
    // The list holds a missing file and a repeated one; either could upset the count of files
    // still awaited, yet OnAll must be called exactly once.
    New<Preloader>()->Init(done, {"cards/a.txt", "cards/none.png", "cards/a.txt"});
    EXPECT_EQ(User->Heard, "all ");
    LoadAll();
    EXPECT_EQ(User->Heard, "all all ");
}

TEST_F(LoadingTest, RealtimeParametersShareOneRecord) {
    auto first = std::make_unique<RealtimeParameters<TestShapeParams>>("Shapes/Ring");
    const RealtimeParameters<TestShapeParams> second("Shapes/Ring"), missing("Shapes/None"), wrong("");
    ASSERT_TRUE(first->Data() && !missing.Data() && !wrong.Data());
    EXPECT_EQ(first->Data(), second.Data());
    first.reset();
    EXPECT_EQ(second.Data()->Width, 3);  // still in memory
    EXPECT_EQ(second.Data()->Inits, 2);
    EXPECT_EQ(second.Data()->ResourceName, "Shapes/Ring");
}

TEST(AtlasManifestLoader, FindsTheAtlasesThatFitTheDevice) {
    const std::pair<std::string, std::string> manifest(
        "data/atlasmanifest.txt", "ui/game:a\r\nui/game_min_spec:a\nno colon\nui/small_min_spec:b\n");
    const BuiltInContent content({manifest});

    struct Levels {
        ~Levels() { GfxQualitySettings::Inst().MemoryLevel = GfxQuality::Level::High; }
    } levels;

    AtlasManifestLoader::RecreateSingleton();
    AtlasManifestLoader& atlases = AtlasManifestLoader::Inst();
    EXPECT_EQ(atlases.GetAtlas("a"), "");  // nothing has been loaded yet
    // ImageToAtlas() loads the manifest on first use, which GetAtlas() doesn't. At the high level
    // the min_spec lines are skipped, so b is missing and only a is counted.
    EXPECT_EQ(atlases.ImageToAtlas().size(), 1u);
    EXPECT_EQ(atlases.GetAtlas("a"), "ui/game");
    GfxQualitySettings::Inst().MemoryLevel = GfxQuality::Level::Low;
    atlases.Load("data/atlasmanifest");
    EXPECT_EQ(atlases.GetAtlas("a") + " " + atlases.GetAtlas("b"), "ui/game_min_spec ui/small_min_spec");
    AtlasManifestLoader::RecreateSingleton();
}

TEST(ImageProcessing, CropsAndEncodesAvatars) {
    Image wide(5, 2, PixelFormat::COVERAGE), high(1, 4, PixelFormat::COVERAGE), read;
    std::iota(wide.Pixels.begin(), wide.Pixels.end(), uint8_t{0});
    std::iota(high.Pixels.begin(), high.Pixels.end(), uint8_t{0});
    // The rows are 0 to 4 and 5 to 9. Of the three surplus columns one is cut on the left and two
    // on the right, which leaves 1, 2 and 6, 7.
    EXPECT_EQ(ImageProcessing::SquareCropAndCenterImage(wide).Pixels, (std::vector<uint8_t>{1, 2, 6, 7}));
    EXPECT_EQ(ImageProcessing::SquareCropAndCenterImage(high).Pixels, std::vector<uint8_t>{2});
    EXPECT_EQ(ImageProcessing::EncodeByteArrayToBase64("ab"), "YWI=");
    ASSERT_TRUE(ImageProcessing::Base64StringToTexture(
        ImageProcessing::EncodeByteArrayToBase64(WritePng(StandInImage())), read));
    EXPECT_EQ(read, StandInImage());
    EXPECT_FALSE(ImageProcessing::Base64StringToTexture("no picture", read));
}

}  // namespace qd
