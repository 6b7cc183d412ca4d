#pragma once
// What runs queries. The game has no database that takes them, only the stub.
#include <any>
#include <exception>
#include <stdexcept>
#include <vector>

#include "base/Collections.h"
#include "base/serialization/BinaryForms.h"
#include "base/text/IPAddressUtils.h"
#include "kit/serialization/DatabaseMarks.h"

namespace base {

/// A parameter of a query. Queries name their parameters; no value is ever written into a query's text.
struct DBValue {
    const std::any Data;
    const DBType Type{};
};
using DBValues = ZKDictionary<std::string, DBValue>;
using DBRow = ZKDictionary<std::string, std::any>;   // by the names of the columns

/// Something that happened to an account.
struct EventData {
    StampedTime EventTime;
    std::int32_t AccountID = 0;
    IPAddress RemoteAddress;
    std::string EventName;
    std::vector<std::any> Arguments;
};

class IDBProviderSlim {
public:
    static constexpr int kOwnTimeout = -1;   // the provider's
    virtual ~IDBProviderSlim() = default;

    /// The only value that the query gives.
    virtual std::any ExecuteScalar(const std::string& query, const DBValues& values = {},
                                   int commandTimeout = kOwnTimeout) = 0;
    virtual void LoadData(const std::string& query, ZKList<DBRow>& results, const DBValues& values = {},
                          int commandTimeout = kOwnTimeout) = 0;
    virtual void LoadSingleRow(const std::string& query, DBRow& result, const DBValues& values = {},
                               int commandTimeout = kOwnTimeout) = 0;
    virtual std::int32_t NonQuery(const std::string& query, const DBValues& values = {},
                                  int commandTimeout = kOwnTimeout) = 0;
    template <class T>
    T ExecuteScalar(const std::string& query, const DBValues& values = {}, int commandTimeout = kOwnTimeout) {
        return std::any_cast<T>(ExecuteScalarOf(typeid(T), query, values, commandTimeout));
    }
    virtual std::int32_t InsertBulk(const std::string& query, const std::string& bulkParam, const ZKList<DBRow>& values,
                                    int commandTimeout = kOwnTimeout) = 0;
    virtual std::int32_t InsertBulk(const std::string& query, const std::string& bulkParam,
                                    const ZKList<DBValues>& values, int commandTimeout = kOwnTimeout) = 0;
    virtual std::int32_t InsertData(const std::string& query, const DBValues& values = {},
                                    int commandTimeout = kOwnTimeout) = 0;

protected:
    /// A value of exactly that type.
    virtual std::any ExecuteScalarOf(const std::type_info& type, const std::string& query, const DBValues& values,
                                     int commandTimeout) = 0;
};

class IDBProvider : public IDBProviderSlim {
public:
    virtual std::int32_t DeleteData(const std::string& query, const DBValues& values = {},
                                    int commandTimeout = kOwnTimeout) = 0;
    virtual std::int32_t UpdateData(const std::string& query, const DBValues& values = {},
                                    int commandTimeout = kOwnTimeout) = 0;
};

/// Runs nothing. Whoever wants data from it gets an error.
class IDBProviderSlimStub final : public IDBProviderSlim {
public:
    std::any ExecuteScalar(const std::string&, const DBValues&, int) override { return std::int32_t{0}; }
    void LoadData(const std::string&, ZKList<DBRow>&, const DBValues&, int) override { Refuse(); }
    void LoadSingleRow(const std::string&, DBRow&, const DBValues&, int) override { Refuse(); }
    std::int32_t NonQuery(const std::string&, const DBValues&, int) override { return 0; }
    std::int32_t InsertBulk(const std::string&, const std::string&, const ZKList<DBRow>&, int) override { return 0; }
    std::int32_t InsertBulk(const std::string&, const std::string&, const ZKList<DBValues>&, int) override { return 0; }
    std::int32_t InsertData(const std::string&, const DBValues&, int) override { return 0; }

protected:
    std::any ExecuteScalarOf(const std::type_info&, const std::string&, const DBValues&, int) override { Refuse(); }

private:
    [[noreturn]] static void Refuse() { throw std::logic_error("There is no database behind this provider"); }
};

class DBConnectionException : public std::runtime_error {
public:
    DBConnectionException(const std::string& message, std::exception_ptr innerException)
        : std::runtime_error(message), _inner(std::move(innerException)) {}
    /// What led to it.
    const std::exception_ptr& Inner() const noexcept { return _inner; }

private:
    std::exception_ptr _inner;
};

/// The connection stood, and is gone.
class BrokenDBConnectionException final : public DBConnectionException {
public:
    static constexpr std::string_view DatabaseConnectionBrokenText = "The Connection is broken.";
    using DBConnectionException::DBConnectionException;
};

}   // namespace base
