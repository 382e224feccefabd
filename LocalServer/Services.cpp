// The list of all services for players, such as chat, alliances and events.
#include "LocalServer/Events/AlliancePointsEvent.h"
#include "LocalServer/Events/Campaigns.h"
#include "LocalServer/Events/EventRanking.h"
#include "LocalServer/Events/Leaderboards.h"
#include "LocalServer/Events/PvpPointsEvent.h"
#include "LocalServer/Events/Siege.h"
#include "LocalServer/Events/Wars.h"
#include "LocalServer/LocalServer.h"
#include "LocalServer/Social/Alliances/Alliances.h"
#include "LocalServer/Social/BaseRelocation.h"
#include "LocalServer/Social/Chat/Chat.h"
#include "LocalServer/Social/Letters/Conversations.h"
#include "LocalServer/Social/Letters/Friends.h"
#include "LocalServer/Social/Letters/MessagesToNewPlayers.h"
#include "LocalServer/Social/Profiles.h"
#include "LocalServer/Store/LoyaltyRanks.h"
#include "LocalServer/Store/ShipSales.h"
#include "LocalServer/Store/Shop.h"
#include "LocalServer/Store/WelcomeGifts.h"

namespace qd::server {

template <class Service> static std::unique_ptr<SocialService> Make(Community& community) {
    return std::make_unique<Service>(community);
}

// Add each new service here.
static constexpr Community::MakeService MAKE_ALL[] = {&Make<Profiles>, &Make<WelcomeGifts>, &Make<LoyaltyRanks>,
    &Make<Shop>, &Make<ShipSales>, &Make<Alliances>, &Make<Chat>, &Make<Friends>, &Make<Conversations>,
    &Make<Leaderboards>, &Make<MessagesToNewPlayers>, &Make<EventRanking>, &Make<AlliancePointsEvent>, &Make<Wars>,
    &Make<BaseRelocation>, &Make<Campaigns>, &Make<Siege>, &Make<PvpPointsEvent>};

const std::span<const Community::MakeService> LocalServer::SERVICES = MAKE_ALL;

}  // namespace qd::server
