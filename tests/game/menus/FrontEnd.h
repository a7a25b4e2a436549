#pragma once
#include "game/core/levels/LevelLoaderData.h"
#include "tests/support/WorldTest.h"

ENUM(EWay, Finger, Mouse, Keys, Gamepad)

/// The real front end, used by real inputs. The armory and the first mission are empty scenes, and the daily bonus has been seen
struct FrontEnd : WorldTest
{
	using Levels = LevelLoaderData::Levels;

	void				SetUp() override;
	void				TearDown() override;

	void				Open(const char *inScene = "MainMenu");
	void				SaveGame(int inNumFinished);						///< A game in the slot, with so many missions of the story finished
	void				SaveGame(Levels inNext);							///< All missions before this one are finished. cStoryIsOver: all of them
	static constexpr Levels cStoryIsOver = Levels::AlphaComplex;
	void				Press(const std::string &inButtons);				///< Names parted by spaces, one after the other; waits for each slide
	void				PressOne(const std::string &inButton);				///< Its name may hold spaces
	void				GoBack();											///< By the key for it, where the way has one
	void				MoveFocusTo(const std::string &inButton);
	static void			Tap(const char *inKey);
	static void			Drag(const Vec2 &inFrom, const Vec2 &inTo);

	static std::string	GetPanelInView();									///< The names of all that are
	static std::string	GetText(const std::string &inLabel);				///< A path that begins with the name of any object
	static SceneObject &Get(const std::string &inPath);
	static std::string	GetFocus();

	EWay				m_Way = EWay::Finger;

private:
	void				Point(const std::string &inButton);
};
