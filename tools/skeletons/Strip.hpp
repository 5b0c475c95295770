#pragma once
#include "content/Picture.hpp"
#include "engine/anim/SkeletonData.hpp"

// One animation as a row of pictures, to judge it without the game. `height`: pixels of a picture.
Picture DrawStrip(Ptr<SkeletonData> data, const std::string& resources, const std::string& animation,
                  const std::string& skin, int pictures, int height);
