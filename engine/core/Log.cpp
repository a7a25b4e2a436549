#include "engine/core/Log.h"
#include "engine/core/Clock.h"
#include <cstdio>
#include <exception>

static Log::Recorder *sRecorder = nullptr;

void Log::Write(ELog inKind, std::string inText)
{
	Line line{ inKind, Clock::Now(), std::move(inText) };
	if (sRecorder == nullptr) std::fprintf(inKind == ELog::Info? stdout : stderr, "%s\n", Format(line).c_str());
	else sRecorder->OnLine(sRecorder->m_Lines.emplace_back(std::move(line)));
}

std::string Log::Format(const Line &inLine)
{
	static constexpr const char *cMarks[] = { "", "warning: ", "ERROR: ", "EXCEPTION: " };
	char moment[32];
	std::snprintf(moment, sizeof(moment), "%9.3f  ", inLine.m_Moment);
	return Text(moment, cMarks[int(inLine.m_Kind)], inLine.m_Text);
}

void Log::CaughtException(std::string_view inDoing)
{
	try { throw; }
	catch (const std::exception &e) { Write(ELog::Exception, Text(inDoing, ": ", e.what())); }
	catch (...) { Write(ELog::Exception, Text(inDoing, ": unknown exception")); }
}

Log::Recorder::Recorder() : m_Before(sRecorder) { sRecorder = this; }
Log::Recorder::~Recorder() { sRecorder = m_Before; }

std::vector<std::string> Log::Recorder::GetErrors() const
{
	std::vector<std::string> errors;
	for (const Line &line : m_Lines)
		if (line.m_Kind >= ELog::Error) errors.push_back(line.m_Text);
	return errors;
}
