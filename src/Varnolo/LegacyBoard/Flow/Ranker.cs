using Varnolo.Players.Profiles;

namespace Varnolo.LegacyBoard.Flow;

/// <summary>Rates how well a player has played.</summary>
internal abstract class Ranker
{
    private Rank _override;

    public Rank GetRank() => _override != Rank.None ? _override : OnGetRank();

    /// <summary>Replaces the calculated rank. <see cref="Rank.None"/> restores it.</summary>
    public void SetOverrideRank(Rank rank) => _override = rank;

    public abstract float GetRankValue();

    protected abstract Rank OnGetRank();
}

/// <summary>Ranks by the points for the player's moves.</summary>
internal sealed class PointRanker(PointRank points) : Ranker
{
    public override float GetRankValue() => points.Total;

    protected override Rank OnGetRank() => points.Rank;
}
