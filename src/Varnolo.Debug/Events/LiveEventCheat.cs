using Varnolo.Debug.Overlay;
using Varnolo.LiveOps;
using Varnolo.Match.Session;
using Varnolo.Players;
using Varnolo.Ui.Navigation;

namespace Varnolo.Debug.Events;

/// <summary>Starts a live event for two days, regardless of its schedule. Offers are shown immediately.</summary>
internal static class LiveEventCheat
{
    private static readonly TimeSpan Duration = TimeSpan.FromDays(2);

    /// <summary>Short names of some events. Other events use the name of their <see cref="LiveEventType"/>.</summary>
    private static readonly Dictionary<string, LiveEventType> ShortNames = new()
    {
        ["streak"] = LiveEventType.StreakFusion,
        ["race"] = LiveEventType.StarTournament,
        ["pack"] = LiveEventType.StarterPack,
        ["lives"] = LiveEventType.InfiniteLives,
        ["noads"] = LiveEventType.NoAds,
    };

    public static string Names => string.Join('|', ShortNames.Keys);

    /// <summary>Returns the action that starts the event, or null if no event has that name.</summary>
    public static Action? Read(string name)
    {
        var isKnown = ShortNames.TryGetValue(name, out var type) || Enum.TryParse(name, ignoreCase: true, out type);
        return isKnown ? () => Begin(name, type) : null;
    }

    private static void Begin(string name, LiveEventType type)
    {
        var kind = GameServices.Find<LiveEventKinds>()!.Find(type) ?? throw new InvalidOperationException($"Unknown event '{name}'");
        var level = GameServices.Find<PlayerState>()!.NextLevel;
        var now = GameClock.UtcNow;
        var variants = kind.Table.GetAllVariantData();
        if (variants.Count == 0) throw new InvalidOperationException($"The table of '{name}' is empty");
        var variant = variants.FirstOrDefault(variant => variant.MinLevel <= level && level <= variant.MaxLevel) ?? variants[0];
        GameServices.Find<ILiveEventPopUpManager>()!.SetCurrentLiveEvent(new(type, variant.VariantID, now + Duration, now));
        if (kind.Join != null) kind.Join();
        else GameServices.Find<UIService>()?.ShowPopup(kind.Popups[0]);
        GameServices.Find<LiveOps.Events.IAccessPointManager>()!.UpdateAccessPoints();
    }
}
