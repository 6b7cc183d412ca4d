#pragma once
#include <memory>
#include <string>

#include "base/JsonFwd.h"
#include "base/storage/IStorage.h"
#include "engine/Fwd.h"

namespace engine {

/// Marks a record of the save document that gets a provider of its own.
struct ISingletonState {};

class ISavable : public virtual Object {
public:
    virtual void Save() = 0;
};

/// Brings a document of an old version up to date, in place.
template <class T>
class ISaveVersionConverter {
public:
    virtual ~ISaveVersionConverter() = default;
    virtual void Convert(T& data, int& saveVersion, int buildSaveVersion) = 0;
};

/// Goes up version by version.
template <class T>
class DefaultConverter : public ISaveVersionConverter<T> {
public:
    void Convert(T& data, int& saveVersion, int buildSaveVersion) final {
        for (; saveVersion < buildSaveVersion; ++saveVersion) ConvertVersion(data, saveVersion);
    }

protected:
    /// From `saveVersion` to the next one.
    virtual void ConvertVersion(T& data, int saveVersion) = 0;
};

/// The way from one version to the next, as an object of its own.
template <class T>
class ISaveVersionConverterStep {
public:
    virtual ~ISaveVersionConverterStep() = default;
    virtual void Convert(T& data) = 0;
};

/// The same as `DefaultConverter` for those who keep each step in a class.
template <class T>
class SaveVersionConverter : public ISaveVersionConverter<T> {
public:
    void Convert(T& data, int& saveVersion, int buildSaveVersion) final {
        for (; saveVersion < buildSaveVersion; ++saveVersion) GetSaveVersionConverterStep(saveVersion).Convert(data);
    }

protected:
    /// From `saveStateVersion` to the next one.
    virtual ISaveVersionConverterStep<T>& GetSaveVersionConverterStep(int saveStateVersion) = 0;
};

/// How a start found the saved game.
enum class SaveCondition {
    None,      // there was none
    Whole,     // as it was saved last, or the time before
    InParts,   // without what could not be read
    Lost,      // nothing could be read
};

/// What a save slot does whatever its document is. A slot stands under four keys of the store: the document as text,
/// its version, whether there is one, and the document as it was saved the time before.
class SaveSlot : public ISavable {
public:
    static constexpr std::string_view VersionKeyPostfix = "###SaveVersio\tn###";   // existing saves have that tab
    static constexpr std::string_view HasSavePostfix = "###HasSave###";
    /// A line for the present document (see `SaveSeal`), then the text of the one before.
    static constexpr std::string_view PreviousPostfix = "###Previous###";
    /// Followed by a number and "###": texts that could not be read are kept there, each with its version.
    static constexpr std::string_view DamagedPostfix = "###Damaged";

    int SaveCurrentVersion() const noexcept { return _version; }
    SaveCondition Condition() const noexcept { return _condition; }
    /// The version that this program writes.
    virtual int BuildSaveVersion() const = 0;

    /// Writes the whole document at once. Game code asks a SaveProvider instead, which gathers the requests of a frame.
    void Save() override;
    /// Puts another document in the place of the saved one, for the next start. This one goes on, and its next save
    /// takes the place back.
    void Replace(const std::string& text, int version);

protected:
    SaveSlot(std::string saveKey, IStorage& storage);

    /// Loads the document, or begins a new one when there is none. The text of a damaged one is kept, and the game goes
    /// back to the one before; if that is damaged, too, what cannot be read begins anew. A text that can be read and
    /// has lost a member is damaged as well. What only a newer version of the program knows stays in the text.
    void LoadData();

    virtual void BeginDocument() = 0;
    virtual void ReadDocument(const std::string& text, int& version) = 0;
    virtual std::string WriteDocument() const = 0;

private:
    SaveCondition LoadStored();
    bool TryRead(const std::string& text, int version);
    bool TryRepair(const std::string& text, int version);
    void SetAside(const std::string& text, int version);

    std::string _saveKey, _saveVersionKey, _hasSaveKey, _previousKey;
    IStorage& _storage;
    int _version = 0;
    SaveCondition _condition = SaveCondition::None;
    std::string _lastText;    // as it stands in the store, once this program has written it
    std::string _newerText;   // as a newer version of the program wrote it
};

/// The player's whole state as one document, loaded once. A derived class names its key, its version and a converter,
/// and calls `Initialize` as the last thing in its constructor. Its .cpp includes "base/Json.h".
///
/// Services hold records inside `Data`: change them in place and never replace them.
template <class T>
class SaveStorage : public SaveSlot {
public:
    using Document = T;
    T& Data() noexcept { return _data; }

protected:
    SaveStorage(std::string saveKey, IStorage& storage, std::unique_ptr<ISaveVersionConverter<T>> versionConverter)
        : SaveSlot(std::move(saveKey), storage), _versionConverter(std::move(versionConverter)) {}

    void Initialize() { LoadData(); }
    virtual T GetDefaultData() = 0;

private:
    void BeginDocument() override { _data = GetDefaultData(); }
    void ReadDocument(const std::string& text, int& version) override {
        // What is missing is as in a new game. The converter fills what an older document could not have.
        T data = version < BuildSaveVersion() ? T() : GetDefaultData();
        ReadJsonInto(data, text, "the saved game");
        if (version < BuildSaveVersion()) _versionConverter->Convert(data, version, BuildSaveVersion());
        _data = std::move(data);
    }
    std::string WriteDocument() const override { return WriteJson(_data); }

    T _data;
    std::unique_ptr<ISaveVersionConverter<T>> _versionConverter;
};

}   // namespace engine
