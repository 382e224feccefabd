#pragma once

namespace qd::server {

class BaseChange;

void ThankInviter(BaseChange& base);
void WelcomeInvited(BaseChange& base);

}  // namespace qd::server
