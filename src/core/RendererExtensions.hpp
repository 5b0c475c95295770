#pragma once
#include "engine/core/Ptr.hpp"
#include <string_view>
#include <vector>

class Material;
class SpriteRenderer;

void SetAlpha(const Ref<SpriteRenderer>& renderer, float value);   // nothing happens to none
void SetKeyword(const std::vector<Ptr<Material>>& materials, std::string_view keyword, bool enable);
