#pragma once

#include "connector/HttpExecutor.h"

// The game's answer to a request if the connection breaks, before or after the backend has received the request.
struct LostAnswer : OstrelConnector::HttpResponse {
    bool Done() const override { return true; }
    bool Error() const override { return true; }
    std::string ErrorMessage() const override { return "lost"; }
    int Status() const override { return 0; }
    const std::string& Body() const override { return m_body; }
    std::string m_body;
};
