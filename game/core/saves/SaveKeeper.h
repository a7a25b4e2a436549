#pragma once

/// Owns what has not reached the disk yet, and tries again by itself until it has: first the store, then its cloud copy.
/// Nobody who saves has to look after a save that failed
class SaveKeeper
{
public:
	static void			Begin();											///< Keeps all that is set now, on another thread
	static bool			Save(double inPatience);							///< Keeps it at once, and waits for the disk. Returns true when it is in the store
	static bool			IsSafe();											///< False after a save that has failed, until it is made up for
	static bool			IsLate();											///< That has been so for cShortDelay: tell the player
	static constexpr double cShortDelay = 1;								///< Real seconds. A virus scanner that holds the file for a moment is no news
	static void			PassTime(double inSeconds);							///< Tries again when that is due. Call it in real seconds, also in pauses and loads
};
