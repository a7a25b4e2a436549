#pragma once

struct SDL_Window;
struct wl_proxy;

/// Keeps the screen lit by Wayland's own means. SDL 2 can't end that again on desktops without a service for screen savers, such as sway
class IdleInhibitor
{
public:
						IdleInhibitor() = default;
						IdleInhibitor(const IdleInhibitor &) = delete;

	void				Open(SDL_Window *inWindow);					///< Does nothing where the display isn't Wayland's, or doesn't offer it
	void				Close();
	bool				IsThere() const								{ return m_Manager != nullptr; }
	bool				IsOn() const								{ return m_Inhibitor != nullptr; }
	void				Set(bool inIsOn);

private:
	SDL_Window *		m_Window = nullptr;
	wl_proxy *			m_Manager = nullptr;
	wl_proxy *			m_Inhibitor = nullptr;						///< While the screen is kept lit
};
