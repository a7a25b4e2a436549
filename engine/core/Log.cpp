#include "engine/core/Log.h"
#include "engine/core/Clock.h"
#include <cstdio>
#include <exception>

static Log::Recorder *sRecorder = nullptr;

void Log::Write(ELog inKind, std::string inText)
{
	if (sRecorder != nullptr) { sRecorder->m_Lines.push_back({ inKind, Clock::Now(), std::move(inText) }); return; }
	static constexpr const char *cMarks[] = { "", "warning: ", "ERROR: ", "EXCEPTION: " };
	std::fprintf(inKind == ELog::Info? stdout : stderr, "%9.3f  %s%s\n", Clock::Now(), cMarks[int(inKind)], inText.c_str());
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
	for (const Line &line : m_Lines) if (line.m_Kind >= ELog::Error) errors.push_back(line.m_Text);
	return errors;
}
