using Parameter = Varnolo.Tracking.Constants.Parameters;

namespace Varnolo.Tracking.Events;

/// <summary>Reported when the collection shows one of its tabs.</summary>
public sealed class OpenedCollectibleViewEvent(OpenCollectibleViewEventData data) : AnalyticEvent(Constants.Events.CollectibleTabInteraction, new()
{
    [Parameter.Source] = data.Source,
    [Parameter.Destination] = data.Destination,
    [Parameter.IsFirstTimeUserOpenedCollectiblesTab] = data.IsFirst.ToString(),
    [Parameter.IsCTAHighlighted] = data.IsCtaHighlighted.ToString(),
    [Parameter.CTAReason] = data.CtaReason,
});

/// <param name="Source">The menu from which the collection was opened.</param>
/// <param name="Destination">The tab.</param>
/// <param name="IsFirst">Whether the tab is opened for the first time.</param>
/// <param name="IsCtaHighlighted">Whether the tab was marked as containing something new.</param>
public sealed record OpenCollectibleViewEventData(string? Source, string? Destination, bool IsFirst, bool IsCtaHighlighted, string? CtaReason);

/// <summary>Reported when a cosmetic is previewed or equipped.</summary>
public sealed class PreviewCollectibleEvent(AppCollectibleClickEventData data) : AnalyticEvent(Constants.Events.CollectibleInteraction, new()
{
    [Parameter.CustomisationType] = data.CollectibleType,
    [Parameter.ItemId] = data.ItemID,
    [Parameter.ItemName] = data.ItemName,
    [Parameter.Rarity] = data.Rarity,
    [Parameter.Action] = data.Action,
    [Parameter.IsCTAHighlighted] = data.IsCTAHighlighted,
});

/// <param name="Action">"previewed" or "equipped".</param>
/// <param name="IsCTAHighlighted">"True" if the player had never viewed the cosmetic before.</param>
public sealed record AppCollectibleClickEventData(
    string? CollectibleType, string? ItemID, string? ItemName, string? Rarity, string? Action, string? IsCTAHighlighted);

/// <summary>Reported when a cosmetic is unlocked.</summary>
public sealed class UnlockedCollectibleEvent(CollectibleUnlockedEventData data) : AnalyticEvent(Constants.Events.CollectibleUnlock, new()
{
    [Parameter.CustomisationType] = data.CollectibleType,
    [Parameter.ItemId] = data.ItemID,
});

public sealed record CollectibleUnlockedEventData(string? CollectibleType, string? ItemID);
