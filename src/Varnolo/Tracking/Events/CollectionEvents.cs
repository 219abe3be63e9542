using P = Varnolo.Tracking.Constants.Parameters;

namespace Varnolo.Tracking.Events;

/// <summary>Reported when the collection shows one of its tabs.</summary>
public sealed class OpenedCollectibleViewEvent(OpenCollectibleViewEventData data) : AnalyticEvent(Constants.Events.CollectibleTabInteraction, new()
{
    [P.Source] = data.Source,
    [P.Destination] = data.Destination,
    [P.IsFirstTimeUserOpenedCollectiblesTab] = data.IsFirst.ToString(),
    [P.IsCTAHighlighted] = data.IsCtaHighlighted.ToString(),
    [P.CTAReason] = data.CtaReason,
});

/// <param name="Source">The menu from which the collection was opened.</param>
/// <param name="Destination">The tab.</param>
/// <param name="IsFirst">Whether the tab is opened for the first time.</param>
/// <param name="IsCtaHighlighted">Whether the tab was marked as containing something new.</param>
public sealed record OpenCollectibleViewEventData(string? Source, string? Destination, bool IsFirst, bool IsCtaHighlighted, string? CtaReason);

/// <summary>Reported when a cosmetic is previewed or equipped.</summary>
public sealed class PreviewCollectibleEvent(AppCollectibleClickEventData data) : AnalyticEvent(Constants.Events.CollectibleInteraction, new()
{
    [P.CustomisationType] = data.CollectibleType,
    [P.ItemId] = data.ItemID,
    [P.ItemName] = data.ItemName,
    [P.Rarity] = data.Rarity,
    [P.Action] = data.Action,
    [P.IsCTAHighlighted] = data.IsCTAHighlighted,
});

/// <param name="Action">"previewed" or "equipped".</param>
/// <param name="IsCTAHighlighted">"True" if the player had never viewed the cosmetic before.</param>
public sealed record AppCollectibleClickEventData(
    string? CollectibleType, string? ItemID, string? ItemName, string? Rarity, string? Action, string? IsCTAHighlighted);

/// <summary>Reported when a cosmetic is unlocked.</summary>
public sealed class UnlockedCollectibleEvent(CollectibleUnlockedEventData data) : AnalyticEvent(Constants.Events.CollectibleUnlock, new()
{
    [P.CustomisationType] = data.CollectibleType,
    [P.ItemId] = data.ItemID,
});

public sealed record CollectibleUnlockedEventData(string? CollectibleType, string? ItemID);
