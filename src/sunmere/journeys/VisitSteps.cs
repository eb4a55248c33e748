using TOWN;
using USER;

namespace Sunmere;

/// <summary>Other towns. A player is named as in neighbours.tsv or as he has joined.</summary>
static class VisitSteps
{
}
