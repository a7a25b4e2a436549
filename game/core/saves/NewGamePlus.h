#pragma once
#include <cstdint>
#include <string>

/// How often the selected slot's campaign was started again after it was won
class NewGamePlus
{
public:
	static int32_t		Count();
	static void			SetCount(int32_t inCount);
	static bool			IsAvailable();
	static void			SetAvailable(bool inIsAvailable);
	static bool			IsNewGamePlus()												{ return Count() > 0; }
	static void			CreateNewGamePlus();
	static void			ResetNewGamePlus();
	static std::string	GetDescription();											///< Such as "", "NG+" or "NG+(2)"
};
