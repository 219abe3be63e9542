using Stagix;
using Varnolo.Players.Profiles;

namespace Varnolo.Economy.Ads;

/// <summary>How much watching an advert multiplies the reward for a win, depending on the rank of the win.</summary>
internal sealed class RankAdReward(IReadOnlyDictionary<Rank, int> rankMultipliers) : Stageasset
{
    /// <summary>Returns the multiplier for a rank, or 1 if the rank isn't listed.</summary>
    public int GetMultiplier(Rank rank) => rankMultipliers.GetValueOrDefault(rank, 1);
}
