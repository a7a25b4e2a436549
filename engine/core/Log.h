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

	/// Inside a catch block only: what was thrown, after what was being done
	void				CaughtException(std::string_view inDoing);

	std::string			Format(const Line &inLine);							///< As the terminal shows it: with its moment and its kind

	/// While it lives, all lines go to the last one made and no longer to the terminal
	class Recorder
	{
	public:
							Recorder();
		virtual				~Recorder();
		virtual void		OnLine(const Line &)							{ }	///< At once, for who passes it on
							Recorder(const Recorder &) = delete;
		std::vector<std::string> GetErrors() const;							///< Texts of errors and exceptions
		void				Clear()											{ m_Lines.clear(); }

		std::vector<Line>	m_Lines;

	private:
		Recorder *			m_Before;
	};
}
