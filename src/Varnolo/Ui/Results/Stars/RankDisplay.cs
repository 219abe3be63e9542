using Stagix;
using Varnolo.Players.Profiles;

namespace Varnolo.Ui.Results.Stars;

/// <summary>How well a level was won: one to three stars, or one special star.</summary>
public class RankDisplay : Stagelet
{
    /// <summary>The stars for ranks one to three, followed by the special ones.</summary>
    public IReadOnlyList<Star> Stars { get; init; } = [];

    public void DisplayRank(Rank rank)
    {
        foreach (var star in Stars) star.DisplayRank(rank);
    }

    public void Clear()
    {
        foreach (var star in Stars) star.ResetStar();
    }
}
