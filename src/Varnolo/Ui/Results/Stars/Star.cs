using Stagix;
using Varnolo.Players.Profiles;

namespace Varnolo.Ui.Results.Stars;

/// <summary>One star of a row. The first three are filled one by one; a special star replaces all of them.</summary>
public class Star : Stagelet
{
    public required Rank Rank { get; init; }

    /// <summary>The star itself, shown once it has been won.</summary>
    public required Stagenode Filled { get; init; }

    /// <summary>The empty slot behind the star. Special stars have none.</summary>
    public Stagenode? Empty { get; init; }

    /// <summary>The colours of the light that flies into the star.</summary>
    public IReadOnlyList<Color> EnergyTransform { get; init; } = [];

    public bool IsSpecial => IsSpecialRank(Rank);

    public static bool IsSpecialRank(Rank rank) => rank > Rank.Three;

    public bool ShouldShow(Rank rank) => IsSpecialRank(rank) ? Rank == rank : Rank <= rank;

    public void DisplayRank(Rank rank)
    {
        Empty?.Active = !IsSpecialRank(rank);
        Filled.Active = ShouldShow(rank);
    }

    public virtual void ResetStar()
    {
        Empty?.Active = true;
        Filled.Active = false;
    }
}
