#pragma once

#include "connector/IPersistence.h"
#include "platform/files/DataFolder.h"
#include "platform/files/FileWriter.h"

#include <map>

namespace OstrelConnector {

// Keeps its objects in memory only.
class MemoryPersistence : public IPersistence {
public:
    bool Remove(std::string_view key) override;
    bool Contains(std::string_view key) const override { return m_objects.contains(key); }
    std::vector<std::string> Keys() const override;

protected:
    bool PutObject(std::string_view key, Object object) override;
    const Object* GetObject(std::string_view key, const std::function<Object(std::string_view)>& read) override;

private:
    std::map<std::string, Object, std::less<>> m_objects;
};

// Keeps each object as an encrypted file named after its key. A file is read once; after that its object is served from
// memory.
class FilePersistence : public MemoryPersistence {
public:
    FilePersistence(std::string_view basePath, std::string sharedKey);

    // Deletes the object and its file. Returns whether the object was in memory.
    bool Remove(std::string_view key) override;
    bool Contains(std::string_view key) const override;
    std::vector<std::string> Keys() const override;
    bool IsStuck() const override { return m_writer.IsStuck(); }
    bool IsBusy() const override { return m_writer.IsBusy(); }
    void RetryWrites() override { m_writer.RetryWrites(); }

protected:
    bool PutObject(std::string_view key, Object object) override;
    const Object* GetObject(std::string_view key, const std::function<Object(std::string_view)>& read) override;

private:
    const DataFolder m_folder;
    FileWriter m_writer;
    const std::string m_sharedKey;
    const std::string m_fileIv;
};

class PersistenceFactory {
public:
    static std::unique_ptr<IPersistence> Create(std::string_view basePath, std::string sharedKey);
};

} // namespace OstrelConnector
