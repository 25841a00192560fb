#pragma once

#include "platform/json/Record.h"
#include "platform/log/Debug.h"

#include <cstdint>
#include <memory>
#include <string>

// What this build was made for: assets/settings/BuildEnvironment.json.
class BuildEnvironment {
public:
    // The store that an Android build is sold in.
    enum class AndroidPlatform : int32_t { Google = 0, Amazon = 1, Samsung = 2 };

    bool m_IsProduction = !Debug::ShowLogs(); // unless the file says otherwise
    // The game uses none of these three. Players' e-mails go to the address in assets/settings/help_centre.json.
    bool m_DebugEnabled = Debug::ShowLogs();
    std::string m_DownloadableURL;
    std::string m_SupportEmail;

    AndroidPlatform m_AndroidPlatform = AndroidPlatform::Google;
    FIELDS(BuildEnvironment, m_IsProduction, m_DebugEnabled, m_DownloadableURL, m_SupportEmail, m_AndroidPlatform)

    // Read at the first use.
    static const BuildEnvironment& Instance();
    static AndroidPlatform Get_AndroidPlatform() { return Instance().m_AndroidPlatform; }
    static bool IsForAmazon() { return Get_AndroidPlatform() == AndroidPlatform::Amazon; }
    static bool Get_IsProduction() { return Instance().m_IsProduction; }
    static bool Get_DebugEnabled() { return Instance().m_DebugEnabled; }
    static const std::string& Get_DownloadableURL() { return Instance().m_DownloadableURL; }
    static const std::string& Get_SupportEmail() { return Instance().m_SupportEmail; }

private:
    // Null if the build lacks the file.
    static std::shared_ptr<const BuildEnvironment> FetchEnvironment();
};
ENUMERATORS(BuildEnvironment::AndroidPlatform, Google, Amazon, Samsung)
