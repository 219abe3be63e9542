using Stagix;
using Varnolo.Players.Profiles;

namespace Varnolo.Economy.Ads;

/// <summary>The factors by which the rank of a win multiplies the reward.</summary>
internal sealed class RankAdReward(IReadOnlyDictionary<Rank, int> rankMultipliers) : Stageasset
{
    /// <summary>Returns 1 for ranks that aren't listed.</summary>
    public int GetMultiplier(Rank rank) => rankMultipliers.GetValueOrDefault(rank, 1);
}
