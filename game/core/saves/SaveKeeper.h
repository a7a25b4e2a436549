#pragma once

/// Owns what has not reached the disk yet, and tries again by itself until it has: first the store, then its cloud copy.
/// Nobody who saves has to look after a save that failed
class SaveKeeper
{
public:
	static bool			Save(double inPatience);							///< Keeps all that is set now. Returns true when it is in the store
	static bool			IsSafe();											///< False while progress would be lost if the program ended
	static bool			IsLate();											///< That has been so for cShortDelay: tell the player
	static constexpr double cShortDelay = 1;								///< Real seconds. A virus scanner that holds the file for a moment is no news
	static void			PassTime(double inSeconds);							///< Tries again when that is due. Call it in real seconds, also in pauses and loads
};
