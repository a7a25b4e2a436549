#pragma once
#include <string>
#include <string_view>

/// Returns the address in a form that is safe for a browser, or "" if the text is no web address
std::string		MakeAddress(std::string_view inText);
bool			OpenInBrowser(const std::string &inAddress);
