#pragma once
#include "Platform/Base/Disposable.h"
#include "Platform/Net/Ping.h"
#include <vector>

namespace qd {

// Finds out whether this device can reach the internet, or one server. Main thread.
class InternetConnectionTest : public Disposable {
public:
    enum class TestState { Inactive, Working, Successful, Failed };
    static constexpr int NUM_SERVERS_TO_PING_TEST = 3;

    void Init();  // pings some of `KnownServers`; call it only once
    void Init(std::string_view ipaddress);
    // Call this once a frame while it returns `Working`.
    TestState Update();
    void Dispose() override;
    int TestTimeMillis() const { return mTestTimeMillis; }  // how long the first answer took; -1 if there was none

    // Servers on the internet that answer pings. A client that plays offline replaces this list.
    static std::vector<std::string> KnownServers;
    inline static Ref<Ping> (*StartPing)(const std::string& address) = &Ping::Start;  // tests replace this function
private:
    void Add(const std::string& address);
    int mTestTimeMillis = -1;
    std::vector<Ref<Ping>> mInternetTest;
};

}  // namespace qd
