#pragma once

// What buttons and flows of the hub wait for before they act.
bool ScreensAreChanging();   // a screen or popup opens or closes, or the overlay changes its parts
bool HubIsMoving();          // that, or the pages slide
