#include "engine/picture/StillFrame.h"
#include "engine/picture/Scenery.h"

static bool FitsWindow(const RenderTexture &inPicture) { return inPicture.GetWidth() == Picture::GetWidth() && inPicture.GetHeight() == Picture::GetHeight(); }

bool StillFrame::Shows(uint32_t inNumber) const { return m_Picture && m_Number == inNumber && FitsWindow(*m_Picture); }

RenderTexture &StillFrame::Begin(uint32_t inNumber)
{
	m_Number = inNumber;
	m_Changes.Forget();
	if (m_Picture && FitsWindow(*m_Picture)) return *m_Picture;
	for (Res<RenderTexture> *picture : { &m_Picture, &m_Whole }) *picture = new RenderTexture(Picture::GetWidth(), Picture::GetHeight());
	m_Wipe = FullScreenPass::MakeCopy(m_Picture, m_Whole);
	m_Show = FullScreenPass::MakeCopy(m_Whole, { });
	return *m_Picture;
}

void StillFrame::Draw(std::span<Camera *const> inInterface)
{
	const std::vector<PixelBox> all{ { 0, 0, Picture::GetWidth(), Picture::GetHeight() } };
	for (const PixelBox &changed : inInterface.size() == 1? m_Changes.Find(*inInterface[0]) : all)
	{
		m_Wipe.Draw(&changed);
		for (const Camera *camera : inInterface) Scenery::Draw(*camera, false);
	}
	m_Show.Draw();
}
