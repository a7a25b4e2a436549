#include "engine/store/Store.h"
#include "engine/core/Enum.h"
#include "engine/core/Log.h"
#include "engine/core/World.h"
#include <filesystem>
#include <map>
#include <sqlite3.h>
#include <stdexcept>

namespace fs = std::filesystem;

ENUM(EKept, Nothing, Text, Int, Float)										///< Nothing: deleted, which the file doesn't know yet

struct Value
{
	EKept			m_Kind;
	std::string		m_Text;
	bool			m_IsSaved = false;
};

using Values = std::map<std::string, Value, std::less<>>;

static Values sValues;
static std::string sFile;
static bool sIsRead = false;												///< What the file held is among the values
static bool sMustNotSave = false;											///< The file holds values that the game never saw
static bool sIsCleared = false;												///< All that the file still holds was deleted

// ---- The file. It is open only while it is read or written, so nobody is kept from it in between

class StoreError : public std::runtime_error
{
public:
					StoreError(int inCode, const char *inText) : std::runtime_error(inText), m_Code(inCode & 0xff) { }
	bool			IsDamage() const										{ return m_Code == SQLITE_CORRUPT || m_Code == SQLITE_NOTADB || m_Code == SQLITE_ERROR; }	///< Our statements are right: an error in one means that the file has another form

private:
	int				m_Code;
};

class StoreFile
{
public:
	explicit		StoreFile(const std::string &inName)
	{
		const int code = sqlite3_open_v2(inName.c_str(), &m_File, SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE, nullptr);
		if (code != SQLITE_OK)
		{
			const StoreError error(code, sqlite3_errmsg(m_File));
			sqlite3_close(m_File);
			throw error;
		}
		sqlite3_busy_timeout(m_File, cPatience);
	}
					StoreFile(const StoreFile &) = delete;
					~StoreFile()											{ sqlite3_close(m_File); }	///< Undoes what was not committed
	void			Run(const char *inSql)									{ Check(sqlite3_exec(m_File, inSql, nullptr, nullptr, nullptr)); }
	void			Check(int inCode) const									{ if (inCode != SQLITE_OK) throw StoreError(inCode, sqlite3_errmsg(m_File)); }

	sqlite3 *		m_File = nullptr;

private:
	static constexpr int cPatience = 250;									///< Milliseconds until a file held by another program counts as out of reach
};

class Statement
{
public:
					Statement(StoreFile &ioFile, const char *inSql) : m_File(ioFile) { m_File.Check(sqlite3_prepare_v2(m_File.m_File, inSql, -1, &m_Statement, nullptr)); }
					Statement(const Statement &) = delete;
					~Statement()											{ sqlite3_finalize(m_Statement); }

	bool			Step()													///< False after the last row
	{
		const int code = sqlite3_step(m_Statement);
		if (code != SQLITE_ROW) m_File.Check(sqlite3_reset(m_Statement));
		return code == SQLITE_ROW;
	}
	void			Set(int inAt, std::string_view inText)					{ m_File.Check(sqlite3_bind_text64(m_Statement, inAt, inText.data() != nullptr? inText.data() : "", inText.size(), SQLITE_STATIC, SQLITE_UTF8)); }
	void			Set(int inAt, int64_t inNumber)							{ m_File.Check(sqlite3_bind_int64(m_Statement, inAt, inNumber)); }
	std::string		GetText(int inAt) const									{ const auto *text = reinterpret_cast<const char *>(sqlite3_column_text(m_Statement, inAt)); return { text != nullptr? text : "", size_t(sqlite3_column_bytes(m_Statement, inAt)) }; }
	int64_t			GetInt(int inAt) const									{ return sqlite3_column_int64(m_Statement, inAt); }

private:
	StoreFile &		m_File;
	sqlite3_stmt *	m_Statement = nullptr;
};

/// The library notices broken pages, but not a value that has changed inside
static int64_t GetSum(std::string_view inKey, const Value &inValue)
{
	uint64_t sum = 0xcbf29ce484222325;
	for (std::string_view part : { inKey, std::string_view(ToName(inValue.m_Kind)), std::string_view(inValue.m_Text) })
	{
		for (char c : part) sum = (sum ^ uint8_t(c)) * 0x100000001b3;
		sum = (sum ^ 0x100) * 0x100000001b3;								// Where a part ends counts, too
	}
	return int64_t(sum);
}

static int64_t Ask(StoreFile &ioFile, const char *inSql)
{
	Statement question(ioFile, inSql);
	return question.Step()? question.GetInt(0) : 0;
}

static void Read(StoreFile &ioFile)
{
	if (Ask(ioFile, "PRAGMA page_count") == 0) return;						// Begun and not written yet
	Statement check(ioFile, "PRAGMA integrity_check(1)");
	if (check.Step() && check.GetText(0) != "ok") throw StoreError(SQLITE_CORRUPT, check.GetText(0).c_str());

	Values found;
	for (Statement rows(ioFile, "SELECT key, kind, value, sum FROM store"); rows.Step(); )
	{
		Value value{ .m_Kind = EKept::Nothing, .m_Text = rows.GetText(2), .m_IsSaved = true };
		const std::string key = rows.GetText(0);
		if (!FromName(rows.GetText(1), value.m_Kind) || GetSum(key, value) != rows.GetInt(3)) throw StoreError(SQLITE_CORRUPT, Text("the value of ", key, " has changed by itself").c_str());
		found.emplace(key, std::move(value));
	}
	sValues.merge(found);
}

/// For a file that was out of reach at the start. The game has worked with defaults since, which must not replace what the file holds
static void CheckIsEmpty(StoreFile &ioFile)
{
	const bool hasTable = Ask(ioFile, "SELECT count(*) FROM sqlite_master") > 0;
	sMustNotSave = hasTable && Ask(ioFile, "SELECT count(*) FROM store") > 0;
}

static void Write(StoreFile &ioFile)
{
	ioFile.Run("PRAGMA synchronous = EXTRA; PRAGMA fullfsync = ON; BEGIN IMMEDIATE");
	const bool isNew = Ask(ioFile, "SELECT count(*) FROM sqlite_master") == 0;	// Also when the old one was taken away while the program ran
	if (isNew) ioFile.Run("CREATE TABLE store (key TEXT PRIMARY KEY, kind TEXT, value TEXT, sum INTEGER) WITHOUT ROWID");
	else if (sIsCleared) ioFile.Run("DELETE FROM store");
	Statement put(ioFile, "REPLACE INTO store VALUES (?, ?, ?, ?)"), remove(ioFile, "DELETE FROM store WHERE key = ?");
	for (const auto &[key, value] : sValues)
		if (value.m_IsSaved && !isNew) continue;
		else if (value.m_Kind == EKept::Nothing)
		{
			remove.Set(1, key);
			remove.Step();
		}
		else
		{
			put.Set(1, key);
			put.Set(2, ToName(value.m_Kind));
			put.Set(3, value.m_Text);
			put.Set(4, GetSum(key, value));
			put.Step();
		}
	ioFile.Run("COMMIT");
}

/// A damaged file with its journal, which would spoil the new one
static bool SetAside(const char *inDamage)
{
	std::string aside = sFile + ".damaged";
	for (int i = 2; fs::exists(aside); ++i) aside = Text(sFile, ".damaged", i);
	std::error_code problem, noJournal;
	fs::rename(sFile, aside, problem);
	if (problem) Log::Error(sFile, " is damaged (", inDamage, ") and can't be set aside: ", problem.message());
	else
	{
		fs::rename(sFile + "-journal", aside + "-journal", noJournal);
		Log::Error(sFile, " is damaged (", inDamage, "); it is kept as ", aside, ", and a new one is begun");
	}
	return !problem;
}

/// On a new file when the old one is damaged
static bool WithFile(void (*inWork)(StoreFile &ioFile))
{
	for (bool mayRepeat : { true, false })
		try
		{
			StoreFile file(sFile);
			inWork(file);
			return true;
		}
		catch (const StoreError &e)
		{
			if (!e.IsDamage())
			{
				Log::Error(sFile, " is out of reach: ", e.what());
				return false;
			}
			if (!SetAside(e.what()) || !mayRepeat) return false;
		}
	return false;
}

static bool IsMissing()
{
	std::error_code problem;
	return !fs::exists(sFile, problem) && !problem;
}

static bool MaySave()
{
	if (sIsRead) return true;
	if (!sMustNotSave && !IsMissing() && !WithFile(&CheckIsEmpty)) return false;
	if (sMustNotSave) Log::Error(sFile, " could not be read at the start, so nothing is saved over it. Start the game again");
	sIsRead = !sMustNotSave;
	return sIsRead;
}

// ---- What the game sees

void Store::Open(const std::string &inFile)
{
	Close();
	sFile = inFile;
	sIsRead = sFile.empty() || IsMissing() || WithFile(&Read);
}

void Store::Close()
{
	sValues.clear();
	sFile.clear();
	sIsRead = sIsCleared = sMustNotSave = false;
}
static const bool sIsAdded = AddFacility(EMoment::Restart, &Store::Close);

bool Store::Save()
{
	if (sFile.empty()) return true;
	std::error_code ignored;
	fs::create_directories(fs::path(sFile).parent_path(), ignored);			// Opening tells what is wrong
	if (!MaySave() || !WithFile(&Write)) return false;
	std::erase_if(sValues, [](const auto &inEntry) { return inEntry.second.m_Kind == EKept::Nothing; });
	for (auto &[key, value] : sValues) value.m_IsSaved = true;
	sIsCleared = false;
	return true;
}

static const std::string *Find(std::string_view inKey, EKept inKind)
{
	const auto found = sValues.find(inKey);
	return found != sValues.end() && found->second.m_Kind == inKind? &found->second.m_Text : nullptr;
}

static void Set(std::string_view inKey, EKept inKind, std::string inText)
{
	const auto found = sValues.find(inKey);
	if (found == sValues.end()) sValues.emplace(inKey, Value{ inKind, std::move(inText) });
	else if (found->second.m_Kind != inKind || found->second.m_Text != inText) found->second = { inKind, std::move(inText) };
}

template <class T> static T GetNumber(std::string_view inKey, EKept inKind, T inDefault)
{
	if (const std::string *text = Find(inKey, inKind)) FromText(*text, inDefault);
	return inDefault;
}

std::string Store::GetText(std::string_view inKey, std::string_view inDefault)	{ const std::string *text = Find(inKey, EKept::Text); return text != nullptr? *text : std::string(inDefault); }
int32_t Store::GetInt(std::string_view inKey, int32_t inDefault)				{ return GetNumber(inKey, EKept::Int, inDefault); }
float Store::GetFloat(std::string_view inKey, float inDefault)					{ return GetNumber(inKey, EKept::Float, inDefault); }
void Store::SetText(std::string_view inKey, std::string_view inValue)			{ Set(inKey, EKept::Text, std::string(inValue)); }
void Store::SetInt(std::string_view inKey, int32_t inValue)						{ Set(inKey, EKept::Int, Text(inValue)); }
void Store::SetFloat(std::string_view inKey, float inValue)						{ Set(inKey, EKept::Float, Text(inValue)); }
void Store::Delete(std::string_view inKey)										{ Set(inKey, EKept::Nothing, { }); }

bool Store::Has(std::string_view inKey)
{
	const auto found = sValues.find(inKey);
	return found != sValues.end() && found->second.m_Kind != EKept::Nothing;
}

void Store::DeleteAll()
{
	sValues.clear();
	sIsCleared = true;
}
