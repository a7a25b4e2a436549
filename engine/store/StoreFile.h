#pragma once
#include <cstdint>
#include <stdexcept>
#include <string>
#include <string_view>

struct sqlite3;
struct sqlite3_stmt;

class StoreError : public std::runtime_error
{
public:
					StoreError(int inCode, const char *inText);
	bool			IsHeld() const;											///< By another program
	bool			IsDamage() const;

private:
	int				m_Code;
};

/// The store's database, open only while it is read or written, so nobody is kept from it in between. What fails throws a StoreError
class StoreFile
{
public:
					StoreFile(const std::string &inName, double inPatience);	///< Seconds to wait for another program that holds it
					StoreFile(const StoreFile &) = delete;
					~StoreFile();											///< Undoes what was not committed
	void			Run(const char *inSql);
	int64_t			Ask(const char *inSql);									///< The first number of the answer; 0 without any
	void			Check(int inCode) const;

	sqlite3 *		m_File = nullptr;
};

class Statement
{
public:
					Statement(StoreFile &ioFile, const char *inSql);
					Statement(const Statement &) = delete;
					~Statement();
	bool			Step();													///< False after the last row
	void			Set(int inAt, std::string_view inText);
	void			Set(int inAt, int64_t inNumber);
	std::string		GetText(int inAt) const;
	int64_t			GetInt(int inAt) const;

private:
	StoreFile &		m_File;
	sqlite3_stmt *	m_Statement = nullptr;
};
