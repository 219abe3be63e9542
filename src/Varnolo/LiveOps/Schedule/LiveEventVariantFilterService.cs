using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Economy.Payments;
using Varnolo.Match.Session;
using Varnolo.Players;

namespace Varnolo.LiveOps.Schedule;

public interface ILiveEventVariantFilterService : IService
{
    /// <summary>Returns only the events that are available at the player's next level.</summary>
    List<LiveEventEndDate> FilterAccordingToLevelRange(IReadOnlyList<LiveEventEndDate> liveEvents);

    /// <summary>Returns only the events that the player can still join, and the offers that they can still buy.</summary>
    List<LiveEventEndDate> FilterAccordingToFulFillLimit(IReadOnlyList<LiveEventEndDate> liveEvents);

    /// <summary>Finds the best of several events of the same type: the one whose variant has the highest priority. Returns false if there are none.</summary>
    bool GetHighestPriorityForVariantType(LiveEventType liveEventType, IReadOnlyList<LiveEventEndDate> liveEvents, out LiveEventEndDate best);

    /// <summary>Returns all variants, those available to the player, and the reasons why the others aren't.</summary>
    void GetVariantDebugData(out List<ILiveEventVariantData> all, out List<ILiveEventVariantData> eligible, out List<LiveEventDebugData> nonEligible);
}

/// <summary>Determines which variants are available to the player.</summary>
internal sealed partial class LiveEventVariantFilterService() : BaseService(autoInitialize: false), ILiveEventVariantFilterService
{
    [Injected] private partial LiveEventKinds Kinds { get; }
    [Injected] private partial PlayerState PlayerState { get; }
    [Injected] private partial PurchaseFlow Purchases { get; }

    public List<LiveEventEndDate> FilterAccordingToLevelRange(IReadOnlyList<LiveEventEndDate> liveEvents) =>
        Filter(liveEvents, (_, variant) => IsVariantInLevelRange(variant));

    public List<LiveEventEndDate> FilterAccordingToFulFillLimit(IReadOnlyList<LiveEventEndDate> liveEvents) =>
        Filter(liveEvents, CanJoinOrBuy);

    public bool GetHighestPriorityForVariantType(LiveEventType liveEventType, IReadOnlyList<LiveEventEndDate> liveEvents, out LiveEventEndDate best)
    {
        best = default;
        if (Kinds.Find(liveEventType) is not { } kind || liveEvents.Count == 0) return false;
        // The lowest number is the highest priority.
        best = liveEvents.MinBy(liveEvent => GetVariant(kind, liveEvent).Priority);
        return true;
    }

    public void GetVariantDebugData(out List<ILiveEventVariantData> all, out List<ILiveEventVariantData> eligible, out List<LiveEventDebugData> nonEligible)
    {
        all = [];
        eligible = [];
        nonEligible = [];
        foreach (var kind in Kinds.All.OrderBy(static kind => kind.Type))
        {
            foreach (var variant in kind.Table.GetAllVariantData())
            {
                all.Add(variant);
                if (!IsVariantInLevelRange(variant)) nonEligible.Add(new(kind.Type, variant.VariantID, "Not In Level Range"));
                else if (!CanJoinOrBuy(kind, variant)) nonEligible.Add(new(kind.Type, variant.VariantID, "Has been purchased or completed"));
                else eligible.Add(variant);
            }
        }
    }

    protected override Task OnInitialize() => Kinds.Initialize();

    private static ILiveEventVariantData GetVariant(LiveEventKind kind, LiveEventEndDate liveEvent)
    {
        kind.Table.GetVariantData(liveEvent.VariantID, out var variant);
        return variant;
    }

    private List<LiveEventEndDate> Filter(IReadOnlyList<LiveEventEndDate> liveEvents, Func<LiveEventKind, ILiveEventVariantData, bool> condition) =>
        [.. liveEvents.Where(liveEvent => Kinds.Find(liveEvent.LiveEventType) is { } kind && condition(kind, GetVariant(kind, liveEvent)))];

    private bool IsVariantInLevelRange(ILiveEventVariantData variant) => variant.MinLevel <= PlayerState.NextLevel && PlayerState.NextLevel <= variant.MaxLevel;

    private bool CanJoinOrBuy(LiveEventKind kind, ILiveEventVariantData variant)
    {
        if (kind.CostsMoney && !Purchases.SellsForMoney) return false;
        return IsBelowFulFillLimit(kind, variant);
    }

    /// <summary>Whether the player can still complete or buy the variant. If it has a limit, its kind knows whether they have reached it.</summary>
    private static bool IsBelowFulFillLimit(LiveEventKind kind, ILiveEventVariantData variant)
    {
        var hasLimit = variant.FulfillLimit >= 1;
        return !hasLimit || kind.IsOpen(variant);
    }
}
