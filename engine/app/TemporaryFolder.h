#pragma once
#include <string>

/// A folder for who has none of his own: tests and rehearsals. It is new, so that nobody starts with another run's saves
namespace TemporaryFolder
{
	const std::string &	Get();												///< Ends with "/". The first call makes it
	void				Remove();
	void				RemoveLeftovers();									///< Those of processes that were killed. Get does it once
}
