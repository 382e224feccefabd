#include "Game/Controllers/Queries/ServerQuery.h"
#include "Tests/Game/Controllers/ScopeTest.h"

namespace qd {

struct Asking : Disposable {
    void Hear(const int* answer) { Heard += answer ? ToText(*answer) + " " : "none "; }
    void Fail(const int*) {
        Heard += "failed ";
        throw Error("a dialog's fault");
    }
    std::string Heard;
};

struct ServerQueryTest : ScopeTest {
    // Returns what two callbacks of a query are told after these events: "1" and "2" are answers, "w" is a long wait,
    // and "d" disposes the query.
    std::string After(std::string_view events) {
        const auto asking = New<Asking>();
        const auto query = New<ServerQuery<int>>();
        query->Join(ServerQuery<int>::Callback::Make<&Asking::Fail>(asking.Get()));
        query->Join(ServerQuery<int>::Callback::Make<&Asking::Hear>(asking.Get()));
        for (const char event : events) {
            const int answer = event - '0';
            if (event == 'w')
                for (int i = 0; i <= ServerQuery<int>::SECONDS; ++i) Wait(1);
            else if (event == 'd') query->Dispose();
            else query->End(&answer);
        }
        return asking->Heard;
    }
};

TEST_F(ServerQueryTest, CallsEachCallbackOnce) {
    EXPECT_EQ(After("12w"), "failed 1 ");    // the second answer has no effect
    EXPECT_EQ(After("w1"), "failed none ");  // the answer comes too late
    EXPECT_EQ(After("dw1"), "");             // the session has ended
    EXPECT_EQ(After("1dw"), "failed 1 ");
}

}  // namespace qd
