#include "connector/FilePersistence.h"

#include "connector/ConnectorSettings.h"
#include "connector/Encryption.h"
#include "platform/log/Debug.h"
#include "platform/objects/World.h"

#include <utility>

namespace OstrelConnector {

bool MemoryPersistence::Remove(std::string_view key)
{
    const auto found = m_objects.find(key);
    if (found == m_objects.end()) return false;
    m_objects.erase(found);
    return true;
}

std::vector<std::string> MemoryPersistence::Keys() const
{
    std::vector<std::string> keys;
    for (const auto& [key, object] : m_objects)
        keys.push_back(key);
    return keys;
}

bool MemoryPersistence::PutObject(std::string_view key, Object object)
{
    m_objects.insert_or_assign(std::string(key), std::move(object));
    return true;
}

const IPersistence::Object* MemoryPersistence::GetObject(std::string_view key,
                                                         const std::function<Object(std::string_view)>&)
{
    const auto found = m_objects.find(key);
    return found == m_objects.end() ? nullptr : &found->second;
}

FilePersistence::FilePersistence(std::string_view basePath, std::string sharedKey)
    : m_folder(basePath.ends_with('/') ? basePath.substr(0, basePath.size() - 1) : basePath),
      m_writer(m_folder, /*hasThread=*/World::HasCurrent() && World::Current().Options().inRealTime),
      m_sharedKey(std::move(sharedKey)),
      m_fileIv(Encryption::StringToByteArray(ConnectorSettings::Current().fileIv))
{
}

bool FilePersistence::Remove(std::string_view key)
{
    m_writer.Delete(key);
    return MemoryPersistence::Remove(key);
}

std::vector<std::string> FilePersistence::Keys() const
{
    std::vector<std::string> keys = m_folder.List();
    for (std::string& key : MemoryPersistence::Keys())
        if (!m_folder.Has(key)) keys.push_back(std::move(key)); // not written yet
    return keys;
}

bool FilePersistence::Contains(std::string_view key) const
{
    return MemoryPersistence::Contains(key) || m_folder.Has(key);
}

bool FilePersistence::PutObject(std::string_view key, Object object)
{
    const bool written = m_writer.Write(key, Encryption::Encrypt(object.toJson(), m_sharedKey, m_fileIv));
    if (!written) Debug::LogWarning("can't store " + std::string(key));
    MemoryPersistence::PutObject(key, std::move(object));
    return written;
}

const IPersistence::Object* FilePersistence::GetObject(std::string_view key,
                                                       const std::function<Object(std::string_view)>& read)
{
    if (const Object* object = MemoryPersistence::GetObject(key, read)) return object;
    const std::optional<std::string> bytes = m_folder.Read(key);
    if (!bytes) return nullptr;
    try {
        MemoryPersistence::PutObject(key, read(Encryption::Decrypt(*bytes, m_sharedKey, m_fileIv)));
    } catch (const std::exception& exception) {
        Debug::LogWarning("can't read what is stored as " + std::string(key) + ": " + exception.what());
        return nullptr;
    }
    return MemoryPersistence::GetObject(key, read);
}

std::unique_ptr<IPersistence> PersistenceFactory::Create(std::string_view basePath, std::string sharedKey)
{
    return std::make_unique<FilePersistence>(basePath, std::move(sharedKey));
}

} // namespace OstrelConnector
