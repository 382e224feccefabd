#pragma once
#include "Game/Comms/GameServiceProvider.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Event/Scheduler.h"
#include "Lib/Engine/GameData/Context.h"
#include "Platform/Base/Clock.h"
#include "Tests/Support/CapturedLog.h"
#include <gtest/gtest.h>

namespace qd {

// The common part of `BaseTest` and `MapTest`: definitions, time, and the player's orders.
class ScopeTest : public testing::Test {
protected:
    ~ScopeTest() override { Provider->Dispose(); }
    // Adds the definition "objects.TYPE".
    static void Define(
        const std::string& type, std::initializer_list<std::pair<std::string_view, ContextValue>> values) {
        const Ref<Context> definition = Context::Root().Get("objects." + type);
        if (!definition->Item("type")) definition->SetItem("type", type);
        for (const auto& [key, value] : values) definition->SetItem(key, value);
    }
    void Wait(double seconds) {  // lets time pass in a single frame
        Time.Advance(seconds);
        MainThread::RunPosted();
        TimeManager::Update();
        Scheduler::Inst().Update();
    }
    // returns the text as a label would show it
    static std::string Shown(std::string_view text) { return Context::Root().Process(text); }
    // Returns the player's orders since the last call, one on each line. They are taken from lines of the log that
    // contain `beginning`; everything up to its end is removed.
    std::string TakeOrders(std::string_view beginning) const {
        const std::string lines = Log.Lines();
        std::string orders;
        for (const std::string_view line : Split(lines, '\n'))
            if (const size_t at = line.find(beginning); at != line.npos)
                (orders += line.substr(at + beginning.size())) += '\n';
        Log.Clear();
        return orders;
    }

    Clock::Manual Time;
    mutable CapturedLog Log;
private:
    // Declared before the members below, since they need what it sets up.
    struct Beginning {
        Beginning() {
            Context::Init();
            Scheduler::RecreateSingleton();
            TimeManager::Update();
        }
    } mBeginning;
protected:
    const Ref<GameServiceProvider> Provider = New<GameServiceProvider>();
};

}  // namespace qd
