#pragma once
#include "Platform/Base/Disposable.h"
#include "Platform/Net/Ping.h"
#include <vector>

namespace qd {

// Tests whether this device can reach the internet, or one server. Main thread.
class InternetConnectionTest : public Disposable {
public:
    enum class TestState { Inactive, Working, Successful, Failed };
    static constexpr int NUM_SERVERS_TO_PING_TEST = 3;

    void Init();                            // pings a few of the internet's name servers; only once for each object
    void Init(std::string_view ipaddress);  // pings this address
    // Call it once a frame, until the result isn't `Working` any more.
    TestState Update();
    void Dispose() override;
    int TestTimeMillis() const { return mTestTimeMillis; }  // the time until the first answer; -1 without an answer

    // Addresses that answer pings. A client that plays without the internet replaces them.
    static std::vector<std::string> KnownServers;
    inline static Ref<Ping> (*StartPing)(const std::string& address) = &Ping::Start;  // a function that tests replace
private:
    void Add(const std::string& address);
    int mTestTimeMillis = -1;
    std::vector<Ref<Ping>> mInternetTest;
};

}  // namespace qd
