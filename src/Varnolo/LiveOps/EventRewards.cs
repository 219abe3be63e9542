using System.Globalization;
using Varnolo.Core.Services;
using Varnolo.Economy.Chests;
using Varnolo.Economy.Rewards;
using Varnolo.Match.Session;
using Varnolo.Players.Wallets;

namespace Varnolo.LiveOps;

/// <summary>A chest granted by an event, with its contents.</summary>
public sealed record PaidChest(Chest Chest, RewardData Contents);

/// <summary>Grants the rewards of events: all of them at once, and only once per event, even after a crash.</summary>
public sealed partial class EventRewards() : BaseService(autoInitialize: true)
{
    [Injected] private partial IChestConfigProvider Chests { get; }
    [Injected] private partial ChestUnpacker Unpacker { get; }
    [Injected] private partial IPendingRewards PendingRewards { get; }

    /// <summary>Grants an event's reward. Call this right after the event has removed the reward from its data, so that both are saved together.</summary>
    /// <param name="end">When this run of the event ends. It distinguishes the run from others of the same variant.</param>
    /// <returns>The chests to be shown.</returns>
    public IReadOnlyList<PaidChest> Pay(LiveEventType type, string variantID, DateTime end, IEnumerable<RewardItem> items, IEnumerable<string> chestIds)
    {
        PaidChest[] chests = [.. from id in chestIds
            let chest = Find(id)
            where chest != Chest.None
            select new PaidChest(chest, new(Unpacker.DrawWonRewards(chest)))];
        PendingRewards.Give(KeyOf(type, variantID, end), [.. items, .. chests.SelectMany(static chest => chest.Contents.RewardItems)]);
        return chests;
    }

    /// <summary>Returns the key of one run of a variant. It's saved with the reward, so its format must not change.</summary>
    internal static string KeyOf(LiveEventType type, string variantID, DateTime end) =>
        string.Create(CultureInfo.InvariantCulture, $"{type}_{variantID}_{end:yyyyMMddHHmm}");

    /// <summary>Returns the chest, adapted to this player, or <see cref="Chest.None"/> for an unknown id.</summary>
    public Chest Find(string id)
    {
        var chest = Chests.GetChest(id);
        return chest == Chest.None ? chest : Unpacker.AdaptToPlayer(chest);
    }

    protected override Task OnInitialize() => Task.WhenAll(Chests.Initialize(), Unpacker.Initialize(), PendingRewards.Initialize());
}
