#pragma once

#include "platform/files/Resources.h"
#include "platform/json/Record.h"
#include "platform/log/Debug.h"

#include <memory>
#include <string>

// Reads a record that is authored in a file of its own. Null when there is none; a fault in it is logged with its
// place.
template <class T>
std::shared_ptr<T> LoadAuthored(const std::string& path)
{
    const auto resource = Resources::Load(path);
    if (!resource) return nullptr;
    std::string error;
    std::optional<T> record = ReadJson<T>(resource->Text(), &error);
    if (!record) {
        Debug::LogError(path + ": " + error);
        return nullptr;
    }
    return std::make_shared<T>(std::move(*record));
}
