#pragma once

namespace qd::server {

class BaseChange;

// Reward both players when an invitation code has been used.
void ThankInviter(BaseChange& base);
void WelcomeInvited(BaseChange& base);

}  // namespace qd::server
