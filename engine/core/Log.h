#pragma once
#include "engine/core/Text.h"
#include <vector>

enum class ELog : uint8_t { Info, Warning, Error, Exception };

namespace Log
{
	struct Line
	{
		ELog			m_Kind;
		double			m_Moment;											///< Game time
		std::string		m_Text;
	};

	void				Write(ELog inKind, std::string inText);
	template <class... Parts> void Info(const Parts &...inParts)			{ Write(ELog::Info, Text(inParts...)); }
	template <class... Parts> void Warning(const Parts &...inParts)			{ Write(ELog::Warning, Text(inParts...)); }
	template <class... Parts> void Error(const Parts &...inParts)			{ Write(ELog::Error, Text(inParts...)); }

	/// Logs inDoing and the current exception. Call it only inside a catch block
	void				CaughtException(std::string_view inDoing);

	std::string			Format(const Line &inLine);							///< The line with its time and kind, as the terminal shows it

	/// Captures the log. While recorders exist, the newest one gets all lines and the terminal none
	class Recorder
	{
	public:
							Recorder();
		virtual				~Recorder();
		virtual void		OnLine(const Line &)							{ }	///< Called for each line as it is written
							Recorder(const Recorder &) = delete;
		std::vector<std::string> GetErrors() const;							///< Texts of errors and exceptions
		void				Clear()											{ m_Lines.clear(); }

		std::vector<Line>	m_Lines;

	private:
		Recorder *			m_Before;
	};
}
