/*
 * Raises std::out_of_range for both storages when Get finds nothing, which keeps the throwing out
 * of the header's templates.
 */
#include "engine/precedents/NamedDataStorage.h"

#include <stdexcept>

namespace engine {

void NamedDataStorage::FailMissing(const std::string& name) {
    throw std::out_of_range("There is no data \"" + name + "\"; set it with SetData before the start");
}
void TypedDataStorage::FailMissing(std::string_view typeName) {
    throw std::out_of_range("There is no data of the type " + std::string(typeName));
}

}   // namespace engine
