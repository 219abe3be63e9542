using Varnolo.Debug.Overlay;
using Varnolo.LiveOps;
using Varnolo.Match.Session;
using Varnolo.Players;
using Varnolo.Ui.Navigation;

namespace Varnolo.Debug.Events;

/// <summary>Begins a live event for two days, whatever its schedule says; an offer is shown.</summary>
internal static class LiveEventCheat
{
    private static readonly TimeSpan Duration = TimeSpan.FromDays(2);

    private static readonly (string Name, LiveEventType Type)[] Kinds =
    [
        ("streak", LiveEventType.StreakFusion), ("race", LiveEventType.StarTournament), ("pack", LiveEventType.StarterPack),
        ("lives", LiveEventType.InfiniteLives), ("noads", LiveEventType.NoAds),
    ];

    public static string Names => string.Join('|', Kinds.Select(static kind => kind.Name));

    /// <summary>Null for a name that no event has.</summary>
    public static Action? Read(string name) => Array.FindIndex(Kinds, kind => kind.Name == name) is >= 0 and var index ? () => Begin(index) : null;

    private static void Begin(int index)
    {
        var (name, type) = Kinds[index];
        var kind = GameServices.Find<LiveEventKinds>()!.Find(type)!;
        var level = GameServices.Find<PlayerState>()!.NextLevel;
        var now = GameClock.UtcNow;
        var variants = kind.Table.GetAllVariantData();
        if ((variants.FirstOrDefault(variant => variant.MinLevel <= level && level <= variant.MaxLevel) ?? variants.FirstOrDefault()) is not { } chosen)
            throw new InvalidOperationException($"The table of '{name}' is empty");
        GameServices.Find<ILiveEventPopUpManager>()!.SetCurrentLiveEvent(new(type, chosen.VariantID, now + Duration, now));
        if (kind.Join is { } join) join();
        else GameServices.Find<UIService>()?.ShowPopup(kind.Popups[0]);
        GameServices.Find<LiveOps.Events.IAccessPointManager>()!.UpdateAccessPoints();
    }
}
