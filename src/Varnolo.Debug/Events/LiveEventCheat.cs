using Varnolo.Config;
using Varnolo.Debug.Overlay;
using Varnolo.Economy.Offers;
using Varnolo.LiveOps.Offers;
using Varnolo.LiveOps.Streaks;
using Varnolo.LiveOps.Tournaments;
using Varnolo.Match.Session;
using Varnolo.Players;
using Varnolo.Ui.Menus.Events;

namespace Varnolo.Debug.Events;

/// <summary>Begins a live event for two days, whatever its schedule says; an offer is shown.</summary>
internal static class LiveEventCheat
{
    private static readonly TimeSpan Duration = TimeSpan.FromDays(2);

    private static readonly (string Name, LiveEventType Type, LiveEventPopUpController? Controller, Func<ILiveEventConfigProvider?> Table)[] Kinds =
    [
        ("streak", LiveEventType.StreakFusion, null, static () => GameServices.Find<IStreakFusionConfigProvider>()),
        ("race", LiveEventType.StarTournament, null, static () => GameServices.Find<IStarTournamentConfigProvider>()),
        ("pack", LiveEventType.StarterPack, new StarterPackOfferController(), static () => GameServices.Find<IStarterPackConfigProvider>()),
        ("lives", LiveEventType.InfiniteLives, new InfiniteLivesPopUpController(), static () => GameServices.Find<IInfiniteLivesConfigProvider>()),
        ("noads", LiveEventType.NoAds, new NoAdsPopUpController(), static () => GameServices.Find<INoAdsConfigProvider>()),
    ];

    public static string Names => string.Join('|', Kinds.Select(static kind => kind.Name));

    /// <summary>Null for a name that no event has.</summary>
    public static Action? Read(string name) => Array.FindIndex(Kinds, kind => kind.Name == name) is >= 0 and var index ? () => Begin(index) : null;

    private static void Begin(int index)
    {
        var (name, type, controller, table) = Kinds[index];
        var level = GameServices.Find<PlayerState>()!.NextLevel;
        var now = GameClock.UtcNow;
        var variants = table()!.GetAllVariantData();
        if ((variants.FirstOrDefault(variant => variant.MinLevel <= level && level <= variant.MaxLevel) ?? variants.FirstOrDefault()) is not { } chosen)
            throw new InvalidOperationException($"The table of '{name}' is empty");
        var liveEvent = new LiveEventEndDate(type, chosen.VariantID, now + Duration, now);
        GameServices.Find<ILiveEventPopUpManager>()!.SetCurrentLiveEvent(liveEvent);
        if (type == LiveEventType.StreakFusion) GameServices.Find<IStreakFusionService>()!.ActivateStreakFusion();
        else if (type == LiveEventType.StarTournament) GameServices.Find<IStarTournamentService>()!.ActivateStarTournament();
        else if (controller != null && GameServices.Fill(controller) is []) controller.ShowOfferPopUp(liveEvent);
        GameServices.Find<LiveOps.Events.IAccessPointManager>()!.UpdateAccessPoints();
    }
}
