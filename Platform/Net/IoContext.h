// Only source files of this folder include this file.
#pragma once

namespace asio {
class io_context;
}

namespace qd {

asio::io_context& IoContext();

}  // namespace qd
