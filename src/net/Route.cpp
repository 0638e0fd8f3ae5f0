#include "net/Route.h"

#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/udp.hpp>

namespace vorlan {

Route Route::To(const std::string& there) {
    namespace asio = boost::asio;
    boost::system::error_code error;
    asio::io_context context;
    asio::ip::udp::socket socket(context);
    const asio::ip::udp::endpoint end(asio::ip::make_address(there, error), 9);
    if (!error) socket.connect(end, error);  // sends nothing, but the system chooses the way
    const asio::ip::udp::endpoint start = error ? asio::ip::udp::endpoint() : socket.local_endpoint(error);
    return {there, error ? "" : start.address().to_string()};
}

bool Route::IsOver() const {
    const std::string now = To(There).Here;
    return !now.empty() && now != Here;  // without any network, the old one may come back
}

}  // namespace vorlan
