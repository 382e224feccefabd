// For the sources of this folder.
#pragma once

namespace asio {
class io_context;
}

namespace qd {

asio::io_context& IoContext();

}  // namespace qd
