#include "engine/core/Layers.h"
#include "engine/core/Random.h"
#include "engine/core/World.h"
#include "engine/input/Input.h"
#include "tools/fuzz/FuzzTarget.h"
#include <fstream>

namespace fs = std::filesystem;

extern "C" int LLVMFuzzerRunDriver(int *ioNum, char ***ioTexts, int (*inRun)(const uint8_t *inBytes, size_t inSize));

/// Replaces the system's fsync: waiting for the disk would take most of the time, and the fuzzer's files needn't survive a power failure
extern "C" int fsync(int) { return 0; }

static std::vector<FuzzTarget> &GetTargets()
{
	static std::vector<FuzzTarget> targets;
	return targets;
}

static const FuzzTarget *sTarget = nullptr;
static std::string sFolder;

bool Fuzz::AddTargets(std::initializer_list<FuzzTarget> inTargets)
{
	GetTargets().insert(GetTargets().end(), inTargets);
	return true;
}

const std::string &Fuzz::GetFolder() { return sFolder; }

std::string Fuzz::Write(std::string_view inFile, std::string_view inBytes)
{
	const fs::path path = fs::path(sFolder) / inFile;
	fs::create_directories(path.parent_path());
	std::ofstream(path, std::ios::binary) << inBytes;
	return path;
}

void Fuzz::RunScene(const std::string &inScene, int inNumFrames)
{
	World::LoadScene(inScene);
	for (int i = 0; i < inNumFrames; ++i) World::Frame(0.05);
}

static void Reset()
{
	World::Restart();
	fs::remove_all(sFolder);
	fs::create_directories(sFolder);
	Resources::SetRoots({ sFolder, PROJECT_CONTENT, PROJECT_MADE });
	Input::Play::LetGo();
	Layers::Load();
	Random::Seed(1);
}

static int RunInput(const uint8_t *inBytes, size_t inSize)
{
	const Log::Recorder log;
	Reset();
	sTarget->m_Run({ reinterpret_cast<const char *>(inBytes), inSize });
	World::Restart();
	if (std::getenv("FUZZ_LOG") == nullptr) return 0;
	for (const Log::Line &line : log.m_Lines) std::puts(Log::Format(line).c_str());
	return 0;
}

static void WriteSeeds(const fs::path &inCorpus)
{
	const Log::Recorder log;
	Reset();
	fs::create_directories(inCorpus);
	int number = 0;
	for (const std::string &seed : sTarget->m_GetSeeds()) std::ofstream(inCorpus / Text("seed-", ++number), std::ios::binary) << seed;
}

/// fuzz TARGET FOLDER [OPTION...] fills the folder with seeds and starts from them; fuzz TARGET FILE tries one input; fuzz alone lists the targets
int main(int inNum, char **inTexts)
{
	if (inNum == 1)
	{
		for (const FuzzTarget &target : GetTargets()) std::puts(target.m_Name);
		return 0;
	}
	const auto target = std::ranges::find(GetTargets(), std::string_view(inTexts[1]), &FuzzTarget::m_Name);
	if (target == GetTargets().end() || inNum < 3)
	{
		std::fputs("fuzz TARGET FOLDER-OR-FILE [OPTION OF LIBFUZZER...]\nWithout arguments it lists the targets\n", stderr);
		return 2;
	}
	sTarget = &*target;
	sFolder = Text(PROJECT_MADE "/../fuzz/", sTarget->m_Name, "-files");
	if (!fs::is_regular_file(inTexts[2])) WriteSeeds(inTexts[2]);
	--inNum;
	inTexts[1] = inTexts[0];
	++inTexts;
	return LLVMFuzzerRunDriver(&inNum, &inTexts, &RunInput);
}
