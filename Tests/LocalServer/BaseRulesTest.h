#pragma once
#include "LocalServer/Base/BaseRules.h"
#include "Platform/Base/Clock.h"
#include "Platform/Base/Random.h"
#include "Tests/LocalServer/Veteran.h"
#include <gtest/gtest.h>

namespace qd {

// For tests of the game's rules on the local server: a new player's base, without a connection. Time only passes when
// the test says so, and random contents are the same in each run.
struct BaseRulesTests : testing::Test {
    BaseRulesTests() {
        std::string problem;
        EXPECT_TRUE(mDefinitions.Load("Content/definitions", "LocalServer/World.json", problem)) << problem;
        EXPECT_TRUE(mWorld.Load("LocalServer/World.json", "", problem)) << problem;
        const server::Base beginner = mWorld.Starter();
        BeginAsVeteran(mWorld.Starter());
        Begin();
        mWorld.Starter() = beginner;  // the next player begins anew, too
        for (const auto& [resource, amount] : {std::pair("Ore", 2000), {"Rads", 2000}, {"Zyn", 500}, {"Coins", 500}})
            mBase->Find(resource)->Values[0].second = amount;
    }
    void Begin() {  // as a new player
        Random::Shared().SetSeed(1);
        mPlayer = mWorld.Add("mockid", ToText(mWorld.PlayerCount()));
        mBase = &mPlayer->Base;
        mRules.Show(*mPlayer);
    }
    std::string Say(std::string_view line) { return mRules.Run(*mBase, line); }
    std::string Finish() {
        int64_t next = INT64_MAX;
        return mRules.Finish(*mBase, next);
    }
    std::string Wait(double seconds) {
        mClock.Advance(seconds);
        return Finish();
    }
    int Has(std::string_view type) { return server::BaseChange(*mBase, mDefinitions).Available(type); }
    void Give(std::string_view type, int count) { server::BaseChange(*mBase, mDefinitions).Grant(type, count); }
    std::string IdOf(std::string_view type) { return ToText(mBase->Find(type) ? mBase->Find(type)->Id : 0); }
    // Returns everything that a client is sent, without values that change with time.
    std::string World() { return mRules.Show(*mPlayer); }

    Clock::Manual mClock;
    server::Definitions mDefinitions;
    server::World mWorld;
    server::BaseRules mRules{mDefinitions};
    server::Player* mPlayer = nullptr;
    server::Base* mBase = nullptr;
};

}  // namespace qd
