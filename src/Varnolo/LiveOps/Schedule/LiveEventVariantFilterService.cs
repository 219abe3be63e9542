using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Economy.Payments;
using Varnolo.Match.Session;
using Varnolo.Players;

namespace Varnolo.LiveOps.Schedule;

/// <summary>Why a variant isn't shown, for testers.</summary>
public readonly record struct LiveEventDebugData(LiveEventType LiveEventType, string VariantID, string FailedScheduleReason);

public interface ILiveEventVariantFilterService : IService
{
    /// <summary>Returns only the events that are available to the player, and of each type only the one with the highest priority.</summary>
    List<LiveEventEndDate> FindBestVariants(IReadOnlyList<LiveEventEndDate> liveEvents);

    /// <summary>Whether the event is for players at this player's next level.</summary>
    bool IsForPlayersLevel(LiveEventEndDate liveEvent);

    /// <summary>Whether the player can still join the event, or buy the offer.</summary>
    bool CanJoinOrBuy(LiveEventEndDate liveEvent);

    /// <summary>Returns the priority of the event among those of its type. The lowest number is the highest priority. Null for an unknown type.</summary>
    int? GetPriority(LiveEventEndDate liveEvent);

    /// <summary>Returns all variants, those available to the player, and the reasons why the others aren't.</summary>
    void GetVariantDebugData(out List<ILiveEventVariantData> all, out List<ILiveEventVariantData> eligible, out List<LiveEventDebugData> nonEligible);
}

/// <summary>Determines which variants are available to the player.</summary>
internal sealed partial class LiveEventVariantFilterService() : BaseService(autoInitialize: false), ILiveEventVariantFilterService
{
    [Injected] private partial LiveEventKinds Kinds { get; }
    [Injected] private partial PlayerState PlayerState { get; }
    [Injected] private partial PurchaseFlow Purchases { get; }

    public List<LiveEventEndDate> FindBestVariants(IReadOnlyList<LiveEventEndDate> liveEvents) =>
        [.. liveEvents.Where(IsForPlayersLevel)
            .Where(CanJoinOrBuy)
            .GroupBy(static liveEvent => liveEvent.LiveEventType)
            .Select(variants => variants.MinBy(GetPriority))];

    public bool IsForPlayersLevel(LiveEventEndDate liveEvent) => FindVariant(liveEvent) is { } variant && IsForPlayersLevel(variant);

    public bool CanJoinOrBuy(LiveEventEndDate liveEvent) =>
        Kinds.Find(liveEvent.LiveEventType) is { } kind && FindVariant(liveEvent) is { } variant && CanJoinOrBuy(kind, variant);

    public int? GetPriority(LiveEventEndDate liveEvent) => FindVariant(liveEvent)?.Priority;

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
                if (!IsForPlayersLevel(variant)) nonEligible.Add(new(kind.Type, variant.VariantID, "Not In Level Range"));
                else if (!CanJoinOrBuy(kind, variant)) nonEligible.Add(new(kind.Type, variant.VariantID, "Has been purchased or completed"));
                else eligible.Add(variant);
            }
        }
    }

    protected override Task OnInitialize() => Kinds.Initialize();

    /// <summary>Returns the event's row in its table: an empty one for an unknown variant, and null for an unknown type.</summary>
    private ILiveEventVariantData? FindVariant(LiveEventEndDate liveEvent)
    {
        if (Kinds.Find(liveEvent.LiveEventType) is not { } kind) return null;
        kind.Table.GetVariantData(liveEvent.VariantID, out var variant);
        return variant;
    }

    private bool IsForPlayersLevel(ILiveEventVariantData variant) => variant.MinLevel <= PlayerState.NextLevel && PlayerState.NextLevel <= variant.MaxLevel;

    private bool CanJoinOrBuy(LiveEventKind kind, ILiveEventVariantData variant)
    {
        if (kind.CostsMoney && !Purchases.SellsForMoney) return false;
        // If the variant has a limit, its kind knows whether the player has reached it.
        var hasLimit = variant.FulfillLimit >= 1;
        return !hasLimit || kind.IsOpen(variant);
    }
}
