/*
 * Keeps each value as a small file of its own in the "phone" folder below the device's data
 * folder.
 */
#include "desktop/memory.h"

#include <filesystem>
#include <fstream>

#include "engine/host/device.h"

namespace {

std::filesystem::path folder() {
    return engine::Device::dataFolder() + "/phone";
}

}  // namespace

std::string PhoneMemory::read(const std::string& name) {
    std::string value;
    // A missing file reads as "", and only the first line counts, so values must not contain line
    // breaks.
    std::getline(std::ifstream(folder() / name), value);
    return value;
}

void PhoneMemory::write(const std::string& name, const std::string& value) {
    std::filesystem::create_directories(folder());
    std::ofstream(folder() / name) << value;
}
