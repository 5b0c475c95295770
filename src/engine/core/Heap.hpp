#pragma once

// Touching fresh memory, page by page, is most of what pictures cost while they are decoded and handed to the driver.
// After this call, made before threads start, all of the program and its libraries take their memory from one heap of
// large pages, where what is freed serves the next picture.
void UseLargePages();
