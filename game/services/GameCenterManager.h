#pragma once

/// Reports to the games service, while the player is signed in
class GameCenterManager
{
public:
	static void			Initialize()												{ }
};
