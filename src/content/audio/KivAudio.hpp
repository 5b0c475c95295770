#pragma once
struct KivAudio { static void PlaySound(int) {} };
