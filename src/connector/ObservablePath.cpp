#include "connector/ObservablePath.h"

#include <algorithm>

namespace OstrelConnector {

ObservablePath ObservablePath::Parse(std::string_view text)
{
    ObservablePath path{};
    size_t begin = 0;
    for (size_t end = text.find('/'); end != text.npos; end = text.find('/', begin)) {
        path.Path.emplace_back(std::string(text.substr(begin, end - begin)));
        begin = end + 1;
    }
    path.Path.emplace_back(std::string(text.substr(begin)));
    return path;
}

bool ObservablePath::BeginsWith(const ObservablePath& prefix) const
{
    return prefix.Path.size() <= Path.size() && std::equal(prefix.Path.begin(), prefix.Path.end(), Path.begin());
}

std::string ObservablePath::ToString() const
{
    std::string text;
    for (const Segment& segment : Path)
        text += (text.empty() ? "" : "/") + segment;
    return text;
}

} // namespace OstrelConnector
