#pragma once

// Puts the smallest page that does everything a page can into the Team's place, and lets the pages be swiped.
void InstallSamplePage();
