#include "engine/store/Store.h"
#include "engine/core/Enum.h"
#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "engine/store/StoreFile.h"
#include "engine/store/WholeFile.h"
#include <cerrno>
#include <fcntl.h>
#include <filesystem>
#include <map>
#include <sys/file.h>
#include <unistd.h>

namespace fs = std::filesystem;

ENUM(EKept, Nothing, Text, Int, Float)										///< Nothing: the value was deleted, but the file still has it

struct Value
{
	EKept			m_Kind;
	std::string		m_Text;
	bool			m_IsSaved = false;
};

using Values = std::map<std::string, Value, std::less<>>;

static Values sValues;
static std::string sFile, sProblem;
static bool sIsRead = false;												///< The file was read into the values. Otherwise nothing may be written over it
static bool sHasLostValues = false;
static bool sIsCleared = false;												///< Everything that the file still holds was deleted

// ---- Reading

/// A checksum for each value: the library notices broken pages, but not a value that has changed inside
static int64_t GetSum(std::string_view inKey, const Value &inValue)
{
	uint64_t sum = 0xcbf29ce484222325;
	for (std::string_view part : { inKey, std::string_view(ToName(inValue.m_Kind)), std::string_view(inValue.m_Text) })
	{
		for (char c : part) sum = (sum ^ uint8_t(c)) * 0x100000001b3;
		sum = (sum ^ 0x100) * 0x100000001b3;								// Marks the end of each part
	}
	return int64_t(sum);
}

/// Adds all undamaged values. Returns what is wrong with the others, or an empty text
static std::string ReadRows(StoreFile &ioFile, const char *inOrder)
{
	if (ioFile.Ask("PRAGMA page_count") == 0)								// The game was killed during its very first save
	{
		Log::Warning(sFile, " is empty: it holds no progress");
		return { };
	}
	std::string damage;
	for (Statement rows(ioFile, Text("SELECT key, kind, value, sum FROM store ORDER BY key ", inOrder).c_str()); rows.Step(); )
	{
		Value value{ .m_Kind = EKept::Nothing, .m_Text = rows.GetText(2), .m_IsSaved = true };
		const std::string key = rows.GetText(0);
		if (FromName(rows.GetText(1), value.m_Kind) && GetSum(key, value) == rows.GetInt(3)) sValues.emplace(key, std::move(value));
		else damage = Text("the value of ", key, " has changed by itself");
	}
	return damage;
}

static std::string CheckPages(StoreFile &ioFile)
{
	Statement check(ioFile, "PRAGMA integrity_check(1)");
	const std::string answer = check.Step()? check.GetText(0) : "ok";
	return answer == "ok"? "" : answer;
}

/// Returns the damage, or an empty text
static std::string Read(StoreFile &ioFile)
{
	std::string damage;
	for (const char *order : { "ASC", "DESC" })								// A broken page ends the reading, so it is read from both ends
		try
		{
			damage = ReadRows(ioFile, order);
			return damage.empty()? CheckPages(ioFile) : damage;
		}
		catch (const StoreError &e)
		{
			if (!e.IsDamage()) throw;
			damage = e.what();
		}
	return damage;
}

// ---- Writing

static void Write(StoreFile &ioFile)
{
	ioFile.Run("PRAGMA synchronous = EXTRA; PRAGMA fullfsync = ON; BEGIN IMMEDIATE");
	const bool isNew = ioFile.Ask("SELECT count(*) FROM sqlite_master") == 0;	// The old file may have been removed while the program ran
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

/// Replaces a damaged file by a new one with all values, and keeps a copy of the old one. There is a file at each moment
static void Replace(std::string_view inDamage)
{
	const std::string fresh = sFile + ".new";
	std::error_code noFile;
	for (const char *end : { "", "-journal" }) fs::remove(fresh + end, noFile);
	{
		StoreFile file(fresh, Store::cPatience);
		Write(file);
	}
	const std::string aside = WholeFile::GetNameAside(sFile);
	fs::copy_file(sFile, aside);
	fs::rename(sFile + "-journal", aside + "-journal", noFile);				// The old journal would spoil the new file
	fs::rename(fresh, sFile);
	Log::Error(sFile, " is damaged (", inDamage, "); it is kept as ", aside, ", and a new one holds what was whole");
}

static void WriteOrReplace(double inPatience)
{
	try
	{
		StoreFile file(sFile, inPatience);
		Write(file);
	}
	catch (const StoreError &e)
	{
		if (!e.IsDamage()) throw;
		Replace(e.what());
	}
}

// ---- One copy of the game at a time. The system ends the lock however the program dies

static int sLock = -1;

static bool TakeLock()
{
	sLock = ::open((sFile + ".lock").c_str(), O_RDONLY | O_CREAT | O_CLOEXEC, 0644);
	return sLock < 0 || ::flock(sLock, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK;	// Where files can't be locked at all, the game can still be played
}

static void EndLock()
{
	if (sLock < 0) return;
	::flock(sLock, LOCK_UN);												// Closing doesn't unlock it while a child process has the file open, too
	::close(std::exchange(sLock, -1));
}

// ---- What the game sees

static bool IsMissing()
{
	std::error_code problem;
	return !fs::exists(sFile, problem) && !problem;
}

static void ReadFile()
{
	std::string damage;
	if (!IsMissing())
	{
		StoreFile file(sFile, Store::cPatience);
		damage = Read(file);
	}
	sIsRead = true;
	sHasLostValues = !damage.empty();
	if (sHasLostValues) Replace(damage);
}

bool Store::Open(const std::string &inFile, const std::string &inWhyNone)
{
	Close();
	sFile = inFile;
	sProblem = inWhyNone;
	if (sFile.empty()) return true;
	std::error_code ignored;
	fs::create_directories(fs::path(sFile).parent_path(), ignored);			// A failure shows when the file is opened
	if (!TakeLock())
	{
		sProblem = "the game is already open";
		return false;
	}
	try { ReadFile(); }
	catch (const std::exception &e)
	{
		if (!sIsRead) sValues.clear();
		sProblem = e.what();
		const StoreError *const error = dynamic_cast<const StoreError *>(&e);
		if (error != nullptr && error->IsHeld()) return false;
		Log::Error(sFile, " can't be ", sIsRead? "replaced" : "read", ": ", sProblem);
	}
	return true;
}

void Store::Close()
{
	EndLock();
	sValues.clear();
	sFile.clear();
	sProblem.clear();
	sIsRead = sHasLostValues = sIsCleared = false;
}
static const bool sIsAdded = AddFacility(EMoment::Restart, &Store::Close);

const std::string &Store::GetProblem() { return sProblem; }
bool Store::HasLostValues() { return sHasLostValues; }

bool Store::Save(double inPatience)
{
	if (sFile.empty()) return sProblem.empty();
	try
	{
		if (!sIsRead) throw std::runtime_error(sProblem);
		WriteOrReplace(inPatience);
	}
	catch (const std::exception &e)
	{
		sProblem = e.what();
		Log::Error("Nothing is saved to ", sFile, ": ", sProblem);
		return false;
	}
	std::erase_if(sValues, [](const auto &inEntry) { return inEntry.second.m_Kind == EKept::Nothing; });
	for (auto &[key, value] : sValues) value.m_IsSaved = true;
	sIsCleared = false;
	sProblem.clear();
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

std::string Store::GetText(std::string_view inKey, std::string_view inDefault)
{
	const std::string *text = Find(inKey, EKept::Text);
	return text != nullptr? *text : std::string(inDefault);
}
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
