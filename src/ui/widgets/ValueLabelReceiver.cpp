/*
 * Stores a pair of callbacks by moving them in; a second registration replaces both, even one not
 * cleared yet.
 */
#include "ui/widgets/ValueLabelReceiver.hpp"
#include "engine/core/Record.hpp"

KV_RECORD(ValueLabelReceiver, Component)

void ValueLabelReceiver::RegisterOnValueChange(std::function<void()> newOnValueChange,
                                               std::function<void()> newOnSliderChange) {
    onValueChange = std::move(newOnValueChange);
    onSliderChange = std::move(newOnSliderChange);
}
