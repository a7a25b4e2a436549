#pragma once
#include "engine/core/Random.h"
#include "engine/store/Store.h"
#include "tests/support/OtherProgram.h"
#include <csignal>
#include <filesystem>
#include <functional>
#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

/// A program that saves one state after the other, killed at random moments. Now and then another program holds the store, or a second copy opens it
struct Killing
{
	std::string				m_File;											///< The store's
	std::function<bool (int32_t inNumber)> m_Save;							///< Brings the state of this number to the disk
	/// After a kill: checks that all is whole, and tells which state it is; 0 for none. Takes the last one of which m_Save has said that it is safe
	std::function<int32_t (int32_t inSafe)> m_Find;
	std::function<void ()>	m_Forget = []() { };							///< What was saved outside of the store, too

	void Run() const
	{
		const char *const given = std::getenv("KILLS");						// tools/torture kills
		int32_t safe = 0, last = 0, numSaves = 0;							// The last one may have come too late to tell
		for (int kill = given != nullptr? std::atoi(given) : 15; kill > 0 && !testing::Test::HasFatalFailure(); --kill)
		{
			int ends[2];
			ASSERT_EQ(pipe(ends), 0);
			const pid_t saver = fork();
			if (saver == 0) SaveForEver(ends[1]);
			close(ends[1]);
			if (kill % 2 == 0) EXPECT_EQ(read(ends[0], &safe, sizeof(safe)), ssize_t(sizeof(safe)));	// However slow the disk, some saves are done
			std::optional<OtherProgram> backup;
			if (kill % 6 == 0) EXPECT_FALSE(OtherProgram([this]() { return Store::Open(m_File) || Store::Save(); }).GetAnswer()) << "a second copy may save";
			if (kill % 6 == 2) backup.emplace([this]() { return OtherProgram::Hold(m_File); }, Random::Range(0.0f, 0.02f));
			usleep(Random::Range(0, 20000));
			::kill(saver, SIGKILL);
			int end;
			waitpid(saver, &end, 0);
			ASSERT_TRUE(WIFSIGNALED(end) || backup) << "it could not save";
			backup.reset();
			while (read(ends[0], &safe, sizeof(safe)) == sizeof(safe)) { }
			close(ends[0]);

			const int32_t found = m_Find(safe), least = std::max(safe, last);
			ASSERT_TRUE(found == least || found == least + 1) << found << " after " << least;
			numSaves += found - last;
			last = found;
			if (kill % 10 == 0)												// The first save of all can be hit, too
			{
				Forget();
				safe = last = 0;
			}
		}
		EXPECT_GT(numSaves, 0);
		if (given != nullptr) std::printf("%d saves survived\n", numSaves);
	}

private:
	void Forget() const
	{
		Store::Close();
		for (const char *end : { "", "-journal" }) std::filesystem::remove(m_File + end);
		m_Forget();
	}

	[[noreturn]] void SaveForEver(int inPipe) const							///< Tells each time that it is safe
	{
		for (int32_t number = m_Find(0) + 1; m_Save(number) && write(inPipe, &number, sizeof(number)) == sizeof(number); ++number) { }
		_exit(1);
	}
};
