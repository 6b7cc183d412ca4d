#include "kit/serialization/Streams.h"

#include <fstream>
#include <iterator>
#include <stdexcept>

namespace base {

Bytes ReadToEnd(std::istream& stream) {
    Bytes data{std::istreambuf_iterator<char>(stream), std::istreambuf_iterator<char>()};
    if (stream.bad()) throw std::runtime_error("A stream cannot be read to its end");
    return data;
}

void WriteBytes(std::ostream& stream, std::span<const std::uint8_t> data) {
    stream.write(reinterpret_cast<const char*>(data.data()), static_cast<std::streamsize>(data.size()));
    if (!stream) throw std::runtime_error("A stream does not take what is written");
}

void Close(std::ios& stream) {
    auto* file = dynamic_cast<std::filebuf*>(stream.rdbuf());
    if (file && file->is_open() && !file->close()) throw std::runtime_error("A file could not be written to its end");
}

void CloseAfterFailure(std::ios& stream) noexcept {
    try {
        if (auto* file = dynamic_cast<std::filebuf*>(stream.rdbuf())) file->close();
    } catch (...) {}
}

}   // namespace base
