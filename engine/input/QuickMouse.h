#pragma once

union SDL_Event;

/// X11 reports each movement of the locked mouse twice. So SDL before 2.28 takes equal reports within a millisecond for one movement,
/// and a mouse that moves a thousand times a second or more would turn the view too little
namespace QuickMouse
{
	void				Read(const SDL_Event &inEvent);		///< Call it for each event as soon as it comes. Sends the movements that SDL leaves out
}
