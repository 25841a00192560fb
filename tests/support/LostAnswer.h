#pragma once

#include "connector/HttpExecutor.h"

// What the game hears when the way to the backend is broken, or the way back.
struct LostAnswer : OstrelConnector::HttpResponse {
    bool Done() const override { return true; }
    bool Error() const override { return true; }
    std::string ErrorMessage() const override { return "lost"; }
    int Status() const override { return 0; }
    const std::string& Body() const override { return m_body; }
    std::string m_body;
};
