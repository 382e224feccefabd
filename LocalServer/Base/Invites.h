#pragma once

namespace qd::server {

class BaseChange;

// A code was taken: what both players get.
void ThankInviter(BaseChange& base);
void WelcomeInvited(BaseChange& base);

}  // namespace qd::server
