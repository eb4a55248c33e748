/// <summary>What a list shows of a player (the template PlayerRow).</summary>
/// <param name="Photo">The id of a profile photo.</param>
/// <param name="PhotoUrl">Whose face it is, where it is linked.</param>
/// <param name="TownRank">0 shows none.</param>
/// <param name="ClanMark">The ids of style, symbol and pattern, and the position of the colour row.</param>
public sealed record PlayerCard(
    string Name, int Level, int Photo, string PhotoUrl, int TownRank = 0, IReadOnlyList<int>? ClanMark = null);
