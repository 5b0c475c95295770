/*
 * Raises the shield on the overlay present at construction and lowers it on that same overlay at
 * destruction; without an overlay both do nothing.
 */
#include "hub/ClickShield.hpp"
#include "hub/ScreenOverlay.hpp"

ClickShield::ClickShield() : overlay(ScreenOverlay::instance) {
    if (overlay) overlay->EnableTutorialClickShield(true);
}

ClickShield::~ClickShield() {
    if (overlay) overlay->EnableTutorialClickShield(false);
}
