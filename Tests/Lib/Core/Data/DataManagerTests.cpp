/*
 * Checks how requests for documents and assets are answered, how descriptor packs are read and how
 * paths of smaller pictures are derived. In the fixture, content built in memory stands behind
 * DataManager; a ContentUser asks for an address, Content.Load() delivers, and the user's Heard
 * text records the answers in order. The manager is a singleton, so two tests also check that no
 * request stays pending.
 */
#include "Lib/Core/Data/BinaryDescriptorPack.h"
#include "Platform/Images/Image.h"
#include "Tests/Support/BuiltInContent.h"
#include "Tests/Support/CapturedConsole.h"
#include "Tests/Support/CapturedLog.h"
#include "Tests/Support/ContentUser.h"
#include <gtest/gtest.h>

namespace qd {

static const std::string CONFIG_PACK = BinaryDescriptorPack::Write(
    {{"config/a.txt", "one"}, {"config/load/b.json", "two"}, {"config/empty.txt", ""}});

struct DataManagerTest : testing::Test {
    CapturedLog Log;
    CapturedConsole mConsole;
    // old/a.png refers on to ui/a.png, while old/circle.png refers to itself, a chain that must
    // end in an error and not in an endless loop.
    BuiltInContent Content{
        {{"descriptors/config/config_.bytes", CONFIG_PACK}, {"data/ui/a.png", WritePng(StandInImage())},
            {"old/a.png.asset", R"({"is": "GameAssetReference", "Asset": "ui/a.png"})"},
            {"old/circle.png.asset", R"({"is": "GameAssetReference", "Asset": "old/circle.png"})"}}};
    Ref<ContentUser> User = New<ContentUser>();
};

TEST_F(DataManagerTest, AnswersEachRequestOnce) {
    // Heard is the exact text of the answers, so a second answer to the same request would fail
    // the row too. Names of assets, unlike those of documents, match in any case and with
    // backslashes.
    const struct {
        const char* Url;
        std::string Heard;
    } ROWS[] = {
        // clang-format off
        {"config/a.txt", "one "}, {"config/load/b.json", "two "},
        {"config/A.txt", "no config/A.txt "},  // upper and lower case matter in names of documents
        {"config/empty.txt", "no config/empty.txt "}, {"nowhere/a.txt", "no nowhere/a.txt "}, {"descriptors/config/config_.bytes", CONFIG_PACK + " "},
        {"ui/a.png", "asset "}, {"UI\\A.png", "asset "}, {"old/a.png", "asset "}, {"old/circle.png", "no old/circle.png "},
        {"ui/b.png", "no ui/b.png "}, {"ui/a", "no ui/a "}, {"", "no  "},
        // clang-format on
    };

    for (const auto& row : ROWS) {
        SCOPED_TRACE(row.Url);
        User->Ask(row.Url);
        Content.Load();
        EXPECT_EQ(User->Heard, row.Heard);
        EXPECT_EQ(DataManager::Inst().PendingCount(), 0u);
        User->Heard.clear();
    }
}

TEST_F(DataManagerTest, CallbacksMayRequestAgainOrThrow) {
    auto throws = New<ContentUser>(), gone = New<ContentUser>();
    throws->Throws = true;
    throws->AsksAgain = "config/a.txt";
    User->AsksAgain = "ui/none.png";
    throws->Ask("config/a.txt");
    gone->Ask("config/a.txt");
    User->Ask("config/a.txt");
    // Disposed while its request is pending, so it must hear nothing, and the users before and
    // after it must still be answered.
    gone->Dispose();
    Content.Load();
    EXPECT_EQ(throws->Heard, "one one ");
    EXPECT_EQ(gone->Heard, "");
    EXPECT_EQ(User->Heard, "one no ui/none.png ");
    User->AsksAgain = "ui/none.png";  // asks again while it handles the error
    User->Ask("ui/none.png");
    Content.Load();
    EXPECT_EQ(User->Heard, "one no ui/none.png no ui/none.png no ui/none.png ");
    EXPECT_EQ(DataManager::Inst().PendingCount(), 0u);
    EXPECT_NE(Log.Reports().find("a fault in a dialog"), std::string::npos);
}

TEST_F(DataManagerTest, AnswersAtOnceIfTheAssetIsInUse) {
    User->Ask("ui/a.png");
    EXPECT_EQ(User->Heard, "");
    Content.Load();
    auto other = New<ContentUser>();
    other->Ask("UI/a.png");
    // No Load() lies between the request and this answer: the asset loaded for User is handed over
    // inside Ask().
    EXPECT_EQ(other->Heard, "asset ");
    EXPECT_EQ(other->Last, User->Last);
    EXPECT_EQ(DataManager::Inst().LoadFromResourcesImmediately("ui/a.png"), User->Last);
    EXPECT_TRUE(DataManager::Inst().FileExists("ui/a.png"));
    EXPECT_FALSE(DataManager::Inst().FileExists("ui/b.png"));
}

TEST_F(DataManagerTest, RequestsWaitForTheAddressOfTheContent) {
    Config::Inst().WAIT_FOR_CDN_PATH = true;
    User->Ask("ui/a.png");
    Content.Load();
    EXPECT_EQ(User->Heard, "");
    // Reset() answers requests that still wait with an error, so no caller is left without an
    // answer.
    DataManager::Inst().Reset();
    EXPECT_EQ(User->Heard, "no ui/a.png ");
}

TEST(BinaryDescriptorPack, RefusesBrokenFiles) {
    const CapturedLog log;
    const std::string good = BinaryDescriptorPack::Write({{"a/b.txt", "text"}});
    std::string other = good, problem, document;
    other[4] ^= 1;  // changes the version
    const auto pack = BinaryDescriptorPack::Read(other);
    ASSERT_TRUE(pack && pack->Find("a/b.txt", document));
    EXPECT_EQ(document, "text");
    EXPECT_NE(log.Reports().find("invalid descriptor version"), std::string::npos);
    // The first byte is the lowest of the number at the start, so flipping its last bit turns
    // 721077 into 721076.
    other[0] ^= 1;
    EXPECT_FALSE(BinaryDescriptorPack::Read(other, &problem));
    EXPECT_EQ(problem, "it begins with 721076, not 721077");
    // A cut pack may be refused by Read() or lack the document, but Find() must never report a
    // shortened one as found.
    for (size_t size = 0; size < good.size(); ++size) {
        const auto cut = BinaryDescriptorPack::Read(good.substr(0, size));
        EXPECT_FALSE(cut && cut->Find("a/b.txt", document)) << size;
    }
}

TEST(ContentAddress, DerivesPathsOfSmallerPictures) {
    using namespace ContentAddress;
    EXPECT_EQ(GetMipUrl("data/ui/a.png"), "data/ui/mips/a_2.png");
    EXPECT_EQ(GetMipUrl("data/ui/b_alpha.png"), "data/ui/mips/b_2_alpha.png");
    // The dot belongs to the folder, so the address has no extension and stays unchanged.
    EXPECT_EQ(GetMipUrl("data.old/a"), "data.old/a");
    EXPECT_EQ(GetMidLevelTextureUrl("data/ui/a.png"), "data/ui/lodmedium/a_lodmedium.png");
    EXPECT_EQ(GetResourceType("a.PNG"), ResourceType::Image);
    EXPECT_EQ(GetResourceType("stars_cube.png"), ResourceType::Cubemap);
    EXPECT_EQ(GetResourceType("a.jpg"), ResourceType::None);
}

}  // namespace qd
