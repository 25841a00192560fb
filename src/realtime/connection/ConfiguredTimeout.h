#pragma once

#include "realtime/connection/Expression.h"

#include <optional>
#include <stdexcept>
#include <string>

namespace OstrelRTP {

// Evaluates a time-out from the server's configuration or, if there is none, from the built-in one. Once an expression
// of the server gives no number, the built-in configuration is used for good.
template <class Configuration>
class ConfiguredTimeout {
public:
    ConfiguredTimeout(std::optional<Configuration> configured, Configuration builtIn)
        : m_builtIn(std::move(builtIn)), m_configured(std::move(configured))
    {
    }

    const Configuration& Get() const { return m_configured ? *m_configured : m_builtIn; }

    // Returns seconds.
    float Evaluate(std::optional<std::string> Configuration::* expression, const Expression::Parameters& parameters)
    {
        if (m_configured) {
            if (const auto seconds = Expression::EvaluateSeconds((*m_configured).*expression, parameters))
                return *seconds;
            m_configured.reset();
        }
        if (const auto seconds = Expression::EvaluateSeconds(m_builtIn.*expression, parameters)) return *seconds;
        throw std::logic_error("invalid default timeout configuration, can't continue");
    }

private:
    Configuration m_builtIn;
    std::optional<Configuration> m_configured;
};

} // namespace OstrelRTP
