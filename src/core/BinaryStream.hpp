#pragma once
#include "engine/core/Bytes.hpp"
#include <cstring>
#include <stdexcept>
#include <type_traits>

// Numbers as their bytes: little-endian, like every machine this runs on.

struct BinaryWriter {
    Bytes bytes;

    void WriteBytes(ByteView more) { bytes.insert(bytes.end(), more.begin(), more.end()); }
    template <class T> void Write(std::type_identity_t<T> value) {
        WriteBytes({reinterpret_cast<const uint8_t*>(&value), sizeof value});
    }
};

// The bytes are not what the reader expects, or there are too few.
struct BinaryError : std::runtime_error {
    using runtime_error::runtime_error;
};

// Borrows the bytes and never reads beyond them.
class BinaryReader {
public:
    explicit BinaryReader(ByteView bytes) : bytes(bytes) {}
    size_t Position() const { return position; }
    size_t Left() const { return bytes.size() - position; }

    ByteView ReadBytes(size_t count) {
        if (count > Left()) throw BinaryError("The data ends in the middle of a value");
        return bytes.subspan(std::exchange(position, position + count), count);
    }
    template <class T> T Read() {
        T value;
        std::memcpy(static_cast<void*>(&value), ReadBytes(sizeof value).data(), sizeof value);
        return value;
    }
    bool ReadBool() { return Read<uint8_t>() != 0; }

private:
    ByteView bytes;
    size_t position = 0;
};
