#pragma once

/// Owns what has not reached the disk yet, and tries again by itself until it has: first the store, then its cloud copy.
/// Nobody who saves has to look after a save that failed
class SaveKeeper
{
public:
	static bool			Save(double inPatience);							///< Keeps all that is set now. Returns true when it is in the store
	static bool			IsSafe();											///< False while progress would be lost if the program ended
	/// Real seconds for which that has been so. In the first one nobody is told, since a virus scanner is no news
	static double		GetDelay();
	static constexpr double cPatience = 1;
	static void			PassTime(double inSeconds);							///< Tries again when that is due. Call it in real seconds, also in pauses and loads
};
