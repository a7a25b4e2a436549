#pragma once
#include "tools/kit/Maker.h"
#include <functional>

/// Makes what is missing or older than its recipe, on all cores
class Workshop
{
public:
						Workshop(std::string inContent, std::string inMade);
	struct Result { int m_NumMade = 0, m_NumBad = 0; };
	Result				Run(const std::function<void (int inDone, int inAll)> &inShow = { });

private:
	struct Order
	{
		const Maker *	m_Maker;
		std::string		m_Recipe, m_To;
	};
	std::vector<Order>	FindOrders() const;
	static int			RefuseTwins(std::vector<Order> &ioOrders);			///< Gives how many
	void				RemoveLeftOvers(const std::vector<Order> &inOrders) const;	///< What stays of recipes that are gone
	bool				IsGood(const Order &inOrder) const;
	bool				Make(const Order &inOrder) const;
	static void			Remove(const std::string &inTo);

	std::string			m_Content, m_Made;
};
