using System.Globalization;
using Varnolo.Core.Services;
using Varnolo.Economy.Chests;
using Varnolo.Economy.Rewards;
using Varnolo.Match.Session;
using Varnolo.Players.Wallets;

namespace Varnolo.LiveOps;

/// <summary>A chest that an event has paid, and what was in it.</summary>
public sealed record PaidChest(Chest Chest, RewardData Contents);

/// <summary>Pays what events have promised: all of it at once, and once for each event, whatever happens in between.</summary>
public sealed partial class EventRewards() : BaseService(autoInitialize: true)
{
    [Injected] private partial IChestConfigProvider Chests { get; }
    [Injected] private partial ChestUnpacker Unpacker { get; }
    [Injected] private partial IPendingRewards PendingRewards { get; }

    /// <summary>Call it after the event has forgotten the reward, in the same step: both are saved together.</summary>
    /// <param name="end">Tells one run of the variant from the next.</param>
    /// <returns>The chests, to be shown.</returns>
    public IReadOnlyList<PaidChest> Pay(LiveEventType type, string variantID, DateTime end, IEnumerable<RewardItem> items, IEnumerable<string> chestIds)
    {
        PaidChest[] chests = [.. from id in chestIds
            let chest = Find(id)
            where chest != Chest.None
            select new PaidChest(chest, new(Unpacker.DrawAllRewards(chest)))];
        PendingRewards.Give(KeyOf(type, variantID, end), [.. items, .. chests.SelectMany(static chest => chest.Contents.RewardItems)]);
        return chests;
    }

    /// <summary>Names one run of a variant for all time.</summary>
    internal static string KeyOf(LiveEventType type, string variantID, DateTime end) =>
        string.Create(CultureInfo.InvariantCulture, $"{type}_{variantID}_{end:yyyyMMddHHmm}");

    /// <summary>The chest as it is for this player; <see cref="Chest.None"/> for an unknown name.</summary>
    public Chest Find(string id) => Chests.GetChest(id) is var chest && chest == Chest.None ? chest : Unpacker.Fit(chest);

    protected override Task OnInitialize() => Task.WhenAll(Chests.Initialize(), Unpacker.Initialize(), PendingRewards.Initialize());
}
