/*
 * Closes its number when it is destroyed; moving leaves -1 behind, which counts as none.
 */
#pragma once
#include <unistd.h>
#include <utility>

// Owns a file or socket number.
class UniqueFd {
public:
    UniqueFd() = default;
    explicit UniqueFd(int number) : number(number) {}
    UniqueFd(UniqueFd&& other) noexcept : number(std::exchange(other.number, -1)) {}
    // `other` takes the old number and closes it on return, so moving onto itself keeps the
    // number.
    UniqueFd& operator=(UniqueFd other) noexcept {
        std::swap(number, other.number);
        return *this;
    }
    ~UniqueFd() {
        if (number >= 0) close(number);
    }

    int Get() const { return number; }
    explicit operator bool() const { return number >= 0; }

private:
    int number = -1;
};
