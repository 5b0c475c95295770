/*
 * Looks up metrics by id and passes their name and parameters on to the analytics service. The
 * overloads of Submit lead into one another, down to the one that sends.
 */
#include "core/KivUMetrics.hpp"
#include "core/KivLogger.hpp"
#include "core/ListExtensions.hpp"

Ptr<KivUMetricDef> KivUMetrics::GetDefCleared(int metricId) {
    const auto metric = FindElement(MetricData, [&](const auto& def) { return def && def->Id == metricId; });
    // The definition is the shared one from MetricData, so parameters set on it earlier are lost
    // here. Add new ones after this call, as Submit does.
    if (metric) metric->Parameters.clear();
    return metric;
}

void KivUMetrics::Submit(int metricId, const std::string& paramName, Value paramValue) {
    const auto metric = GetDefCleared(metricId);
    if (metric) metric->Parameters[paramName] = std::move(paramValue);
    Submit(metric);
}

void KivUMetrics::Submit(const Ptr<KivUMetricDef>& metric) {
    if (metric) Submit(metric->Name, metric->Parameters);
}

void KivUMetrics::Submit(std::string_view metricName, const Analytics::Parameters& parameters) {
    if (metricName.empty()) return;
    const eAnalyticsResult result = Analytics::CustomEvent(metricName, parameters);
    if (result != eAnalyticsResult::Ok)
        KivLogger::LogError("Error updating metric type {0} with result {1}", metricName, result);
}
