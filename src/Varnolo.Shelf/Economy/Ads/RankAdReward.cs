using Stagix;
using Varnolo.Players.Profiles;

namespace Varnolo.Economy.Ads;

/// <summary>How much more a better win is worth.</summary>
internal sealed class RankAdReward(IReadOnlyDictionary<Rank, int> rankMultipliers) : Stageasset
{
    /// <summary>1 for a rank that nobody has thought of.</summary>
    public int GetMultiplier(Rank rank) => rankMultipliers.GetValueOrDefault(rank, 1);
}
