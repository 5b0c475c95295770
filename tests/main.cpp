#define DOCTEST_CONFIG_IMPLEMENT
#include "engine/core/Random.hpp"
#include <doctest/doctest.h>

int main(int argc, char** argv) {
    Random::shared.Seed(1);
    return doctest::Context(argc, argv).run();
}
