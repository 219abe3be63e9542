/*
 * Copies rewards field by field in both directions, with the list overloads passing each entry to
 * the single-item ones, so a new field must be added to both single-item methods to survive a
 * round trip.
 */
using Varnolo.Players.Wallets;
using Varnolo.Save.Data;

namespace Varnolo.Economy.Rewards;

/// <summary>Converts rewards to and from cloud records.</summary>
public static class RewardDataExtensions
{
    /// <summary>
    /// A null list gives an empty one, and OfType drops null entries.
    /// </summary>
    public static List<FirestoreRewardItem> ToFirestoreRewardItem(this IEnumerable<RewardItem?>? rewards) =>
        [.. (rewards ?? []).OfType<RewardItem>().Select(ToFirestoreRewardItem)];

    public static FirestoreRewardItem ToFirestoreRewardItem(this RewardItem reward) => new()
    {
        RewardItemType = reward.RewardItemType,
        Id = reward.Id,
        Amount = reward.Amount,
        Rarity = reward.Rarity,
        IsNewReward = reward.IsNewReward,
        IsOwnedCosmetic = reward.IsOwnedCosmetic,
    };

    /// <summary>
    /// Dropped nulls shift later positions: [a, null, b] becomes [a, b].
    /// </summary>
    public static List<RewardItem> ToRewardItem(this IEnumerable<FirestoreRewardItem?>? records) =>
        [.. (records ?? []).OfType<FirestoreRewardItem>().Select(ToRewardItem)];

    /// <summary>
    /// Text fields missing from a record become empty strings, so the reward never gets null for
    /// them.
    /// </summary>
    public static RewardItem ToRewardItem(this FirestoreRewardItem record) =>
        new(record.RewardItemType ?? "", record.Id ?? "", record.Amount, record.Rarity ?? "")
        {
            IsNewReward = record.IsNewReward,
            IsOwnedCosmetic = record.IsOwnedCosmetic,
        };
}
