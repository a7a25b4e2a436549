#include "engine/app/App.h"

int main(int inNum, char **inTexts)
{
	return App::Run({ .m_Title = "Last Deck", .m_Folder = "lastdeck", .m_Scene = inNum > 1? inTexts[1] : "Start" });
}
