/*
 * Points both paths at the device's data folder; they start empty.
 */
#include "engine/runtime/Utils.h"

#include "platform/device/IDevice.h"

namespace engine {

void Utils::Init(const platform::IDevice& device) { s_applicationPath = s_savePath = device.DataFolder(); }

}   // namespace engine
