#pragma once
#include "content/KivDefinition.hpp"
#include "engine/core/DateTime.hpp"

enum class eSeasonSaleType { None, TierUp, Chest, COUNT };

// Some hours in which the season's shop is cheaper.
class SeasonSaleDef : public KivDefinition {
public:
    int seasonId = 0;
    std::string startDate;   // 2026-01-31 in UTC
    int startHour = 0;
    int durationMinutes = 0;
    eSeasonSaleType itemType = eSeasonSaleType::None;
    int salePrice = 0;   // of one level of a boost, or of the chest

    DateTime startDateTime, endDateTime;   // of enabled ones

    std::vector<std::string> ErrorCheck() const override;
};
