// Boost.JSON compiled into this library, so that every target machine needs its headers alone.
#include <boost/json/src.hpp>
