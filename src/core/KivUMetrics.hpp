#pragma once
#include "engine/device/Analytics.hpp"

struct KivUMetricDef {
    int Id = 0;
    std::string Name;   // of its event
    Analytics::Parameters Parameters;

    std::string ToString() const { return Name; }
};

// Sends named events to the analytics service. What is unknown is not sent; what fails is logged.
struct KivUMetrics {
    static inline std::vector<Ptr<KivUMetricDef>> MetricData;

    static void Init(std::vector<Ptr<KivUMetricDef>> metrics) { MetricData = std::move(metrics); }
    static Ptr<KivUMetricDef> GetDefCleared(int metricId);   // without the parameters of its last use

    static void Submit(int metricId) { Submit(GetDefCleared(metricId)); }
    static void Submit(int metricId, const std::string& paramName, Value paramValue);
    static void Submit(const Ptr<KivUMetricDef>& metric);
    static void Submit(std::string_view metricName, const Analytics::Parameters& parameters);
};
