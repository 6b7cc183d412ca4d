#pragma once
#include <boost/describe/class.hpp>
#include <string>

#include "platform/device/IDevice.h"

namespace meta {

/// content/config/StorePage.json: where the game is updated and judged.
class StorePage final : public virtual base::Object {
public:
    std::string Address;   // the id of the game follows
    BOOST_DESCRIBE_CLASS(StorePage, (), (Address), (), ())

    void OpenOn(platform::IDevice& device) const { device.OpenAddress(Address + device.AppId()); }
};

}   // namespace meta
