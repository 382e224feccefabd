#include "Lib/Engine/GameData/BindableObject.h"
#include "Lib/Engine/GameData/ContextList.h"
#include "Lib/Engine/GameData/ContextMap.h"
#include "Lib/Engine/GameData/ContextUtils.h"
#include "Lib/Engine/GameData/ExpressionManager.h"
#include "Lib/Engine/GameData/RedirectedContextNode.h"
#include "Platform/Base/Random.h"
#include "Platform/Base/TypeInfo.h"
#include "Tests/Support/Allocations.h"
#include "Tests/Support/CapturedLog.h"
#include <gtest/gtest.h>

namespace qd {

struct ContextTest : testing::Test {
    ~ContextTest() override { Context::ResetStaticDataContext(); }

    CapturedLog Log;
    Context& Root = (Context::ResetStaticDataContext(), Context::Root());
};

template <class T>
concept Storable = std::constructible_from<ContextValue, T>;
static_assert(Storable<int> && Storable<int64_t> && Storable<float> && Storable<const char*> && !Storable<bool>
    && !Storable<double> && !Storable<size_t> && !Storable<void*>);

template <class T> std::string ReadAs(const Context& context) {
    T value;
    return context.TryGetValue("k", value) ? ToText(value) : "-";
}

TEST_F(ContextTest, ValuesCanBeReadAsOtherTypes) {
    const struct {
        const char* Name;
        ContextValue Written;
        const char *Int, *Long, *Float, *Text;
    } ROWS[] = {
        {"an int that a float can't hold", 16777217, "16777217", "-", "1.677722E+07", "16777217"},
        {"a long beyond int", (int64_t{1} << 32) + 2, "2", "4294967298", "4.294967E+09", "4294967298"},
        {"a negative float", -2.5f, "-2", "-", "-2.5", "-2.5"},
        {"a float beyond int", 1e20f, "2147483647", "-", "1E+20", "1E+20"},
        {"a whole number as text", "123456789", "123456789", "-", "1.234568E+08", "123456789"},
        {"a number as text", "3.75", "3", "-", "3.75", "3.75"},
        {"a text", "abc", "-", "-", "-", "abc"},
        {"an empty text", "", "-", "-", "-", ""},
        {"nothing", {}, "-", "-", "-", "-"},
    };

    for (const auto& row : ROWS) {
        SCOPED_TRACE(row.Name);
        Root.ClearData("k");
        Root.SetItem("k", row.Written);
        EXPECT_EQ(ReadAs<int>(Root), row.Int);
        EXPECT_EQ(ReadAs<int64_t>(Root), row.Long);
        EXPECT_EQ(ReadAs<float>(Root), row.Float);
        EXPECT_EQ(ReadAs<std::string>(Root), row.Text);
    }
    EXPECT_EQ(Root.GetNonEmptyStringOrElse("missing", "or"), "or");
}

TEST_F(ContextTest, PathsFollowMapsRedirectsAndPrototypes) {
    Root.SetItem("/a.b.c", 5);
    Root.SetItem("s", 6);
    Root.SetItem("proto.x", 1);
    Root.SetItem("proto.child.y", 2);
    Root.SetItem("middle._inherits", ">!/proto");
    Root.SetItem("object._inherits", ">/middle");
    Root.SetItem("object.type", ">!/definition");
    Root.SetItem("definition.type", "HULL");
    Root.SetItem("definition.name", "Lance");

    const struct {
        const char* Path;
        const char* Value;
    } ROWS[] = {
        // clang-format off
        {"a.b.c", "5"}, {"/a.b.c", "5"}, {"//a.b.c", "5"}, {"a.b", "none"}, {"a.b.c.d", "none"}, {"a.x.c", "none"},
        {"a..a.b.c", "5"},  // an empty step begins again at this object
        {"a./a.b.c", "5"}, {"a.b./s", "6"},  // a step with a slash begins at the root
        {"object.x", "1"}, {"object.child.y", "2"}, {"object.z", "none"},
        {"object.type.name", "Lance"}, {"object.type.type", "HULL"},
        // clang-format on
    };

    for (const auto& row : ROWS) {
        const ContextPath kept(row.Path);
        for (const ContextValue value : {Root.Item(row.Path), Root.Item(kept), Root.Item(kept)})
            EXPECT_EQ(value ? ToText(value) : "none", row.Value) << row.Path;
    }
    EXPECT_EQ(Root.GetValueOrElse("object.type", ""), "HULL") << "a typed read of a container reads the same key there";
    EXPECT_EQ(Root.Exists("object.child"), Root.Exists("proto.child"));
    EXPECT_EQ(Root.Exists("a.b.c"), nullptr);
    EXPECT_THROW(Root.At("a.b.c"), Error);
    EXPECT_EQ(Root.Exists(""), &Root);
    EXPECT_EQ(Root.Exists("a..b"), nullptr);
    EXPECT_EQ(ToText(Root.GetRawValue("object.type")), ">!/definition");
    EXPECT_EQ(Root.GetRawValue("a.b").Node(), Root.Exists("a.b"));

    // Values can be written through an object into its prototype's containers, but the prototype's own values never
    // change.
    Root.SetItem("object.x", 7);
    Root.SetItem("object.child.y", 8);
    EXPECT_EQ(Root.GetValueOrElse("proto.x", 0), 1);
    EXPECT_EQ(Root.GetValueOrElse("proto.child.y", 0), 8);

    static const ContextPath KEPT("/object.type.name");
    const size_t before = CountAllocations();
    EXPECT_EQ(Root.Item(KEPT).Text(), "Lance");
    EXPECT_EQ(Root.Item("object.type.name").Text(), "Lance");
    EXPECT_FALSE(Root.Item("object.nobody.ever.used.this"));
    EXPECT_EQ(CountAllocations(), before);
    EXPECT_EQ(InternedKey::Find("nobody"), nullptr) << "looking for a key doesn't make it";
}

TEST_F(ContextTest, WritingKeepsTheTypeOfAValue) {
    const struct {
        const char* Name;
        ContextValue First, Second;
        const char* Result;
        const char* Logged;
    } ROWS[] = {
        // clang-format off
        {"int again", 1, 2, "2", ""},
        {"text to an int", 1, "2", "1!", ""},
        {"float to an int", 1, 1.5f, "1!", ""},
        {"nothing to an int", 1, {}, "1!", ""},
        {"int to nothing", {}, 3, "3", ""},
        {"redirect to nothing", {}, ">/x", ">/x", ""},
        {"redirect to an int", 1, ">/x", "1!", ""},
        {"redirect to a text", "t", ">/x", ">/x", "[WARN] [ContextNode] Changing property 'k' from a string context node to a redirect. Original: t, New: >/x\n"},
        {"another kind of redirect", ">/x", ">!/x", ">!/x", "[WARN] [ContextNode] Changing property 'k' from Normal Redirect (>/x) to Constant Redirect (>!/x)\n"},
        {"another path", ">!/x", ">!/y", ">!/y", ""},
        {"text to a redirect", ">/x", "t", "t", "[WARN] [ContextNode] Changing property 'k' from a redirect to a string. Original: >/x, New: t\n"},
        {"int to a redirect", ">/x", 1, ">/x!", ""},
        {"a player's text", "t", ContextValue::Plain(">/x"), ">/x", ""},
        // clang-format on
    };

    static const ContextPath KEPT("k");
    for (const auto& row : ROWS) {
        SCOPED_TRACE(row.Name);
        Root.ClearData("k");
        Root.SetItem("k", row.First);
        Log.Clear();
        std::string thrown;
        try {
            Root.SetItem(KEPT, row.Second);
        } catch (const std::exception&) {
            thrown = "!";
        }
        EXPECT_EQ(ToText(Root.GetRawValue("k")) + thrown, row.Result);
        EXPECT_EQ(Log.Lines(), row.Logged);
    }
    Root.SetItem("a.b", 1);
    try {
        Root.SetItem("/a.b", "text");
        FAIL();
    } catch (const Error& error) {
        EXPECT_STREQ(error.what(), "can't write a text to 'a.b', which holds an int");
    }
    try {
        Root.SetItem("a.b.c", 1);
        FAIL();
    } catch (const Error& error) {
        EXPECT_STREQ(error.what(), "can't write 'a.b.c': 'b' holds a value");
    }
    Log.Clear();
    for (const char* nothing : {"", "None"}) {
        Root.SetItem("queue.work", nothing);
        EXPECT_FALSE(Root.Item("queue.work.price"));
        EXPECT_EQ(Log.Lines(), "") << "it stands for nothing";
    }
    Root.SetItem("a", "text");
    EXPECT_EQ(Log.Lines(), "[ERROR] [ContextNode] set value on a non-context name [] value [text]\n");
    Root.SetItem("a", New<ContextList>());
    EXPECT_NE(dynamic_cast<ContextList*>(Root.Exists("a")), nullptr);
}

TEST_F(ContextTest, CircularRedirectsAreReported) {
    Root.SetItem("a", ">/b");
    Root.SetItem("b", ">/a");
    EXPECT_FALSE(Root.Item("a.x"));
    EXPECT_EQ(Log.Reports(),
        "CRITICAL.RedirectedContextNode.RecursiveLoop: Recursive context redirect detected. Context path: >/a\n");

    Root.SetItem("p._inherits", ">!/q");
    Root.SetItem("q._inherits", ">!/p");
    Root.SetItem("q.there", 1);
    EXPECT_EQ(Root.GetValueOrElse("p.there", 0), 1);
    EXPECT_EQ(Root.GetValueOrElse("p.missing", 0), 0);
    EXPECT_EQ(Root.Exists("p.missing.more"), nullptr);

    Root.SetItem("self.self", ">/self");
    EXPECT_EQ(Root.GetValueOrElse("self.self", 3), 3);

    auto map = New<ContextMap>();
    map->SetItem("in", map);
    std::string text;
    EXPECT_THROW(ContextUtils::GetDebugString(*map, text), ContextPathException);
    map->ClearData("in");
}

TEST_F(ContextTest, ConstantRedirectsDoNotKeepTheirTargetAlive) {
    Root.SetItem("to", ">!/target");
    EXPECT_EQ(Root.Exists("to"), nullptr);
    Root.SetItem("target.x", 1);
    const WeakRef<Context> old = Root.Exists("to");
    EXPECT_EQ(Root.GetValueOrElse("to.x", 0), 1);
    Root.SetItem("target", New<ContextMap>());
    Root.SetItem("target.x", 2);
    EXPECT_FALSE(old);
    EXPECT_EQ(Root.GetValueOrElse("to.x", 0), 2);
    const Ref<Context> held = Root.Exists("to");
    Root.ClearData("target");
    EXPECT_EQ(Root.Exists("to"), nullptr) << "though somebody still holds it";
}

TEST_F(ContextTest, MapsKeepTheOrderOfInsertion) {
    Ref<Context> map = Root.Get("map");
    const auto keys = [&] {
        std::string all;
        for (std::string_view key : map->Keys()) (all += key) += ' ';
        return all;
    };
    for (int i = 0; i < 12; ++i) map->SetItem("k" + ToText(i), i);
    for (int i : {0, 3, 11}) map->ClearData("k" + ToText(i));
    map->SetItem("k3", 3);
    EXPECT_EQ(keys(), "k1 k2 k4 k5 k6 k7 k8 k9 k10 k3 ");
    for (std::string_view key : map->Keys()) map->ClearData(key);
    EXPECT_EQ(keys(), "");
    map->SetItem("again", 1);
    EXPECT_EQ(keys(), "again ");
    map->ClearData("again");
    EXPECT_EQ(InternedKey::Find("again"), nullptr) << "a key ends with its last user";

    std::vector<std::pair<std::string, int>> model;  // many keys are added and removed
    Random random(1);
    for (int i = 0; i < 5000; ++i) {
        const std::string key = "id" + ToText(random.Range(0, 300));
        const auto found = std::ranges::find(model, key, &std::pair<std::string, int>::first);
        ASSERT_EQ(map->GetValueOrElse(key, -1), found == model.end() ? -1 : found->second);
        if (i % 5 < 3) {
            map->SetItem(key, i);
            if (found == model.end()) model.emplace_back(key, i);
            else found->second = i;
        } else if (found != model.end()) {
            map->ClearData(key);
            model.erase(found);
        }
    }
    std::string expected;
    for (const auto& [key, value] : model) (expected += key) += ' ';
    EXPECT_EQ(keys(), expected);
}

TEST_F(ContextTest, ExpandsTextsWithPlaceholders) {
    Root.SetItem("a", 5);
    Root.SetItem("s", "x");
    Root.SetItem("f", 1.5f);
    Root.SetItem("two", 2.0f);
    Root.SetItem("n", "a");
    Root.SetItem("m.a", 7);
    Root.SetItem("t", "[a]");
    Root.SetItem("o.v", 3);
    Root.SetItem("o.t", "[v]");
    Root.SetItem("r", "[r]");
    Root.SetItem("r4", "[r4][r4][r4][r4]");
    Root.SetItem("key", New<ContextKeyAsValue>());
    Root.SetPlainText("player", "[r4] >/x");
    Root.SetPlainText("other", "שלום");
    using enum Context::Expansion;

    const struct {
        const char* Template;
        const char* Result;
        Context::Expansion Expansion;
    } ROWS[] = {
        // clang-format off
        {"a=[a], s=[s]", "a=5, s=x", DONE},
        {"x[missing]y", "x y", HAS_ERROR},
        {"[m.[n]]", "7", DONE},
        {"[m.[missing]]", "[m. ]", HAS_ERROR},
        {"[t]", "5", DONE},
        {"[v@o] [t@o]", "3 3", DONE},
        {"[v@nowhere]", " ", HAS_ERROR},
        {"[missing] [v@o]", "  3", HAS_ERROR},
        {"[s:U] [missing:LE=3]", "X III", DONE},
        {"[f:s(!s,x,y)]", "x", DONE},  // a format can return a placeholder
        {"[player:U]", "[R4] >/X", DONE},
        {"[s:K] [s:,] [s:<1~9>]", "x x x", DONE},  // there is a word in place of a number
        {"[other]", "שלום", DONE},
        // without these characters, the time would be shown before the name
        {"[other]: 3:45", "\u2068שלום\u2069: 3:45", DONE},
        {"[f:+?{two}]", "3.5", DONE},
        {"[f:+?{missing}]", "1.5", HAS_ERROR},
        {"[key.abc]", "abc", DONE},
        {"none", "none", DONE}, {"[", "[", DONE}, {"]a[", "]a[", DONE}, {"a]", "a]", DONE},
        {"[TAG [a]", "[TAG [a]", DONE},
        {"[a] [TAG [a]", "5 [TAG [a]", DONE},
        {"[]", " ", HAS_ERROR}, {"[m]", " ", HAS_ERROR},
        {"[player]", "[r4] >/x", DONE},
        {"[m.[player]]", " ", HAS_ERROR},
        {"-[r]-", "--", TOO_DEEP},
        {"[r4]", "", TOO_DEEP},
        // clang-format on
    };

    for (const auto& row : ROWS) {
        SCOPED_TRACE(row.Template);
        Log.Clear();
        std::string text;
        EXPECT_EQ(Root.AppendProcessed(text, row.Template), row.Expansion);
        EXPECT_EQ(text, row.Result);
        EXPECT_EQ(std::ranges::count(Log.Reports(), '\n'), row.Expansion == TOO_DEEP) << Log.Reports();
    }
    bool hasError = true;
    EXPECT_EQ(Root.Process("none", hasError), "none");
    EXPECT_TRUE(hasError);
    EXPECT_EQ(Root.Process("[a]", hasError), "5");
    EXPECT_FALSE(hasError);
    EXPECT_EQ(Root.Process("[m.a] [f] [s]", 0.5f), "3 0.75 x");
    EXPECT_EQ(Root.ProcessOrElse("[a]", 9), 5);
    EXPECT_EQ(Root.ProcessOrElse("[missing]", 9), 9);
}

TEST_F(ContextTest, ListsAcceptPositionsAndSpecialKeys) {
    auto list = Root.Get<ContextList>("list");
    const auto texts = [&] {
        std::string all;
        for (const ContextValue value : list->GetValueIterator()) (all += ToText(value)) += ' ';
        return all;
    };
    for (const char* text : {"a", "b", "c"}) Root.SetItem("list.NEW", text);
    list->SetItem("NEW_DISTINCT", "b");
    list->SetItem("", "d");
    list->SetItem("4", "e");
    list->SetItem("-1", "f");
    EXPECT_EQ(texts(), "a b c d e f ");
    list->SetItem("01", "B");
    list->SetItem("9", "no");
    EXPECT_EQ(Log.Lines(), "[ERROR] [ContextNode] Failed to insert at index 9, Current length: 6\n");
    EXPECT_THROW(list->SetItem("word", "no"), Error);
    EXPECT_EQ(texts(), "a B c d e f ");
    EXPECT_EQ(list->GetValueOrElse("count", 0), 6);
    EXPECT_FALSE(list->Item("count"));
    list->Sort([](const ContextValue& a, const ContextValue& b) { return b.Text().compare(a.Text()); });
    EXPECT_EQ(texts(), "f e d c a B ");
    list->ClearData("0");
    list->RemoveValue("d");
    EXPECT_EQ(texts(), "e c a B ");
    list->Clear();
    Root.SetItem("objects.x.name", "X");
    for (const char* text : {">!/objects.x", ">!/objects.x", ">/objects.x"}) list->SetItem("NEW_DISTINCT", text);
    EXPECT_EQ(list->ListCount(), 2);
    EXPECT_EQ(list->ValueAt(0).Node(), Root.Exists("objects.x"));
    list->Get("NEW")->SetItem("made", 1);
    EXPECT_EQ(Root.GetValueOrElse("list.2.made", 0), 1);

    auto items = New<ContextListWithPrefix>("item");
    items->SetItem("itemNEW", 1);
    items->SetItem("", 2);
    items->SetItem("NEW", 3);
    EXPECT_EQ(items->GetValueOrElse("item1", 0), 2);
    EXPECT_FALSE(items->Item("1"));
    items->Clear();
    EXPECT_EQ(items->ListCount(), 0);
}

TEST_F(ContextTest, StaticListsConvertTheirItems) {
    auto rows = Root.Get<ContextStaticStringList>("rows", "row", 1);
    for (const ContextValue& value : {ContextValue("12"), ContextValue(7), ContextValue("x")})
        Root.SetItem("rows.NEW", value);
    Root.SetItem("rows.row4", "3.75");
    Root.SetItem("rows.row3", "y");
    EXPECT_EQ(rows->GetValueOrElse("row1", 0), 12);
    EXPECT_EQ(rows->GetValueOrElse("row4", 0), 0);
    EXPECT_EQ(rows->GetValueOrElse("row4", 0.0f), 3.75f);
    EXPECT_FALSE(rows->Item("row0"));
    EXPECT_EQ(Root.Process("[rows.row2] [rows.row3]"), "7 y");
    EXPECT_THROW(rows->SetItem("row9", "no"), Error);
    std::string keys;
    for (std::string_view key : rows->Keys()) keys += key;
    rows->ForEachListValue([&](int key, const ContextValue&) { AppendText(keys, key); });
    for (auto [index, value] : rows->GetKeyValueIterator()) AppendText(keys, index);
    EXPECT_EQ(keys, "row1row2row3row412340123");
    rows->ClearData("row9");
    rows->ClearData("2");
    EXPECT_EQ(Log.Lines(),
        "[ERROR] [ContextNode] ContextList: Unable to find index: row9\n"
        "[ERROR] [ContextNode] ContextList: Invalid key '2, key must start with: row\n");
    rows->ClearData("CLEARALL");
    EXPECT_EQ(rows->ListCount(), 0);

    auto numbers = New<ContextStaticIntList>();
    numbers->SetItem("NEW", "12");
    EXPECT_THROW(numbers->SetItem("NEW", "abc"), Error);
    numbers->SetItem("NEW_DISTINCT", 12.0f);
    EXPECT_EQ(numbers->ListCount(), 1);
}

TEST_F(ContextTest, LockedMapsRefuseAndReport) {
    auto map = Root.Get<ImmutableContextMapWithDefault>("static");
    map->SetItem("a", 1);
    map->SetItem("_default", 9);
    map->Lock();
    Root.SetItem(ContextPath("static.a"), 2);
    Root.SetItem("static.new", 2);
    Root.ClearData("static.a");
    EXPECT_EQ(Root.GetValueOrElse("static.a", 0), 1);
    EXPECT_EQ(Root.GetValueOrElse("static.new", 0), 9);
    EXPECT_EQ(Log.Lines(),
        "[ERROR] [ContextNode] Attempted to update locked context key 'a' with value: 2\n"
        "[ERROR] [ContextNode] Attempted to update locked context key 'new' with value: 2\n");
    EXPECT_EQ(Log.Reports(),
        "ERROR.ImmutableContextMap.TryUpdate: Attempting to update context key 'a' when context is locked\n"
        "ERROR.ImmutableContextMap.TryUpdate: Attempting to update context key 'new' when context is locked\n"
        "ERROR.ImmutableContextMap.RemoveKey: Attempting to remove context key 'a' when context is locked\n");
    auto plain = New<ImmutableContextMap>();
    plain->Lock();
    plain->SetItem("child.x", 1);
    EXPECT_EQ(plain->Count(), 0);
}

TEST_F(ContextTest, TheWholeTreeCanBeSavedAndRead) {
    Root.SetItem("objects.a.int", 1);
    Root.SetItem("objects.a.long", int64_t{2});
    Root.SetItem("objects.a.float", 3.5f);
    Root.SetItem("objects.a.text", "four");
    Root.SetItem("objects.a.nothing", ContextValue());
    Root.SetItem("objects.b._inherits", ">!/objects.a");
    Root.SetItem("objects.b.to", ">/objects.a");
    Root.Get<ContextMapWithDefault>("default")->SetItem("_default", 5);
    Root.Get<ContextList>("list")->SetItem("NEW", 6);
    Root.Get<ContextListWithPrefix>("items", "item");
    Root.Get<ContextStaticFloatList>("floats", "f", 1)->SetItem("NEW", 7.5f);
    Root.Get<ContextStaticStringList>("texts");
    Root.SetItem("key", New<ContextKeyAsValue>());
    auto locked = Root.Get<ImmutableContextMap>("locked");
    locked->SetItem("x", 8);
    locked->Lock();
    std::string before, after;
    ContextUtils::GetDebugString(Root, before);
    Ref<Context> root = &Root;
    Writer writer;
    writer.SerializeClass(root);

    Reader reader(writer.Bytes());
    reader.SerializeClass(root);
    EXPECT_EQ(reader.Problem(), "");
    EXPECT_EQ(reader.BytesLeft(), 0u);
    ContextUtils::GetDebugString(*root, after);
    EXPECT_EQ(before, after);
    EXPECT_TRUE(dynamic_cast<ImmutableContextMap*>(root->Exists("locked"))->IsLocked());

    for (size_t length = 0; length < writer.Bytes().size(); ++length) {
        Reader cut(std::string_view(writer.Bytes()).substr(0, length));
        cut.SerializeClass(root);
        ASSERT_TRUE(cut.HasFailed() && !root) << length;
    }
}

TEST_F(ContextTest, WritesDebugTextsAndReadsReferences) {
    Ref<Context> map = New<ContextMap>();
    map->SetItem("a", 1);
    map->SetItem("s", "x");
    map->Get("m");
    map->SetItem("f", 2.0f);
    std::string text;
    EXPECT_EQ(ContextUtils::GetDebugString(*map, text),
        "{\n\t\"a\": 1,\n\t\"s\": \"x\",\n\t\"m\":\n\t{\n\t},\n\t\"f\": 2.0000\n}");

    const struct {
        const char* Text;
        const char* Plain;
        const char* Object;
    } ROWS[] = {
        {"[abc]", "abc", ""},
        {"x[abc]", "x[abc]", ""},
        {"[abc", "[abc", ""},
        {"hull1", "hull1", "/objects.hull1"},
        {"objects.hull1", "objects.hull1", "/objects.hull1"},
        {"/objects.hull1", "/objects.hull1", "/objects.hull1"},
    };

    for (const auto& row : ROWS) {
        EXPECT_EQ(ContextUtils::RemoveContextStringBrackets(row.Text), row.Plain);
        if (*row.Object) {
            EXPECT_EQ(ContextUtils::GetObjectContextStringFromStr(row.Text), row.Object);
        }
    }
    std::vector<std::string> keys;
    ContextUtils::GetUniqueKeysFromContextString("[a] and [b] then [a] [m.[n]] [] [", keys);
    EXPECT_EQ(keys, (std::vector<std::string>{"a", "b", "m.[n"}));

    Root.SetItem("dialog.saleTagThemes.SALE_TAG_NONE.bannerMessage", "no sale");
    Root.SetItem("dialog.saleTagThemes.HOT.bannerMessage", "[s0] off");
    for (auto [tag, banner] : {std::pair("HOT", "20% off"), {"", "no sale"}, {"GONE", "no sale"}}) {
        ContextUtils::CreateSaleTagContext(*map, tag, "20%");
        EXPECT_EQ(map->GetValueOrElse("saleBannerText", ""), banner);
    }
}

struct SalePrices {
    DESCRIBED_RECORD(SalePrices)
    FIELD(int, coins) = 5;
    FIELD(bool, isSale) = true;
    DESCRIBED_END
};

struct SaleOffer {
    DESCRIBED_RECORD(SaleOffer)
    FIELD(std::string, title);
    FIELD(SalePrices, prices);
    DESCRIBED_END
};
DESCRIBE_RECORD(SalePrices)
DESCRIBE_RECORD(SaleOffer)

TEST_F(ContextTest, WritesRecordsIntoTheTree) {
    SaleOffer offer;
    offer.title = "Lance";
    Root.WriteTypeReflected(&offer);
    EXPECT_EQ(Root.Process("[title] [prices.coins] [prices.isSale]"), "Lance 5 1");
    Root.WriteTypeReflected<SaleOffer>(nullptr);
    EXPECT_EQ(Log.Lines(), "[WARN] [ContextNode] Unable to write reflected data for a null object\n");
}

// Each session must delete as many nodes as it creates, no matter what was bound and where redirects have led.
TEST_F(ContextTest, SessionsLeakNoNodes) {
    struct Label : BindableObject {
        std::string GetBindString() const override { return "[a.to.value] [list.0.value]"; }

        void UpdateBind() override {}
    };

    int alive = 0;
    for (int session = 0; session < 100; ++session) {
        Context::Init();
        Context& root = Context::Root();
        for (auto [from, to] : {std::pair("a", "b"), {"b", "a"}}) {
            root.SetItem(std::string(from) + ".to", std::string(">!/") + to);
            root.SetItem(std::string(from) + ".value", session);
        }
        root.Get<ContextList>("list")->SetItem("NEW", ">!/a");
        const auto label = New<Label>();
        label->RecreateBinds();
        EXPECT_EQ(root.Process("[a.to.to.value]"), ToText(session));
        EXPECT_GT(BindList::ActiveBinds, 0);
        if (session % 2) label->Dispose();  // the other ones aren't disposed
        Context::ResetStaticDataContext();
        EndFrame();
        if (session == 1) alive = ContextNode::Counter - ContextNode::Deleted;
    }
    EXPECT_EQ(ContextNode::Counter - ContextNode::Deleted, alive);
    EXPECT_EQ(BindList::ActiveBinds, 0);
}

// A label shows one of two texts. It must change if the choice changes, and also if a value inside the text changes.
TEST_F(ContextTest, ChoicesBetweenTextsUpdateWithEveryValue) {
    struct Label : BindableObject {
        std::string GetBindString() const override { return "[waits:s(!/s.sent,!/s.member,)]"; }

        void UpdateBind() override { Shown = Context::Root().Process(GetBindString()); }

        std::string Shown;
    };

    Root.SetItem("s.sent", "On its way");
    Root.SetItem("s.member", "Rank [rank]");
    for (const char* key : {"rank", "waits"}) Root.SetItem(key, 0);
    const auto label = New<Label>();
    label->RecreateBinds();
    Root.SetItem("rank", 2);
    EXPECT_EQ(label->Shown, "Rank 2");
    Root.SetItem("waits", 1);
    EXPECT_EQ(label->Shown, "On its way");
}

// The last value with a name is removed while a binding searches for others. If this uses deleted memory, only the
// sanitizers notice it.
TEST_F(ContextTest, ListenersMayRemoveValuesThatAreBeingBound) {
    struct Remover : BindableObject {
        std::string GetBindString() const override { return "[a.b.c.d.e.f.only_once]"; }

        void UpdateBind() override { Context::Root().ClearData("a.b.c.d.e.f"); }
    };

    struct Teller : BindableObject {
        std::string GetBindString() const override { return "[a.b.c.d.e.f.only_once]"; }

        void UpdateBind() override {
            if (!Other) (Other = New<Remover>())->RecreateBinds();
        }

        Ref<Remover> Other;
    };

    Root.SetItem("a.b.c.d.e.f.only_once", 1);
    const auto teller = New<Teller>();
    teller->RecreateBinds();
    Root.SetItem("a.b.c.d.e.f.only_once", 2);
    EXPECT_TRUE(teller->Other);
}

TEST_F(ContextTest, FindsRegisteredExpressions) {
    auto expressions = New<ExpressionManager>();
    expressions->Register("a", [](const Context& context) { return context.GetValueOrElse("a", 0) == 1; });
    Root.SetItem("a", 1);
    EXPECT_TRUE(expressions->Lookup("a").Holds(Root));
    EXPECT_THROW(expressions->Register("a", ExpressionManager::FailedLookupFunction), Error);
    for (int i = 0; i < 2; ++i) EXPECT_FALSE(expressions->Lookup("b").Holds(Root));
    EXPECT_EQ(Log.Reports(), "ERROR.ExpressionManager.Lookup: Expression not found: b\n");
    EXPECT_EQ(Log.Lines(), "[ERROR] [ExpressionManager] Expression not found: b\n");
    expressions->UnRegisterAll();
    EXPECT_FALSE(expressions->Lookup("a").Holds(Root));
}

}  // namespace qd
