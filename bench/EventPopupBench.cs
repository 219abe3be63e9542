/*
 * Opens each event popup with made-up data in one painted host and prints the slowest frame of
 * each. The table in Run pairs a name with a function that builds the popup, and the loop at the
 * end passes these functions to the host one by one. No event service is involved: rewards,
 * standings and end time are all created here.
 */
using Stagix;
using Varnolo.Economy.Chests;
using Varnolo.Economy.Offers;
using Varnolo.LiveOps.Tournaments;
using Varnolo.Match.Session;
using Varnolo.Players.Powerups;
using Varnolo.Ui.Menus.Events;
using Varnolo.Ui.Widgets;
using GameClock = Varnolo.Core.Utilities.GameClock;

namespace Bench;

/// <summary>Prints the longest frame of each live event's popup while it opens, rendered on the CPU at full size.</summary>
static class EventPopupBench
{
    public static void Run()
    {
        using var painted = new PaintedHost(1080, 1920);
        painted.ShowScreen();
        var end = GameClock.UtcNow.AddDays(2);
        var sprites = RewardSprites.Create();
        // Equal minimum and maximum values leave nothing to chance, so the chest's content is the
        // same in every run.
        var chest = new Chest { Name = "a", GraphicsObject = "star", MinJewels = 40, MaxJewels = 40, MinRandomBoosts = 2, MaxRandomBoosts = 2 };
        var race = new ActiveStarTournament
        {
            Config = new() { StarsToEnter = 3, LeaderboardRewards = [new() { MinPositionInclusive = 1, MaxPositionInclusive = 10, ChestId = "a" }] },
            EndTime = end,
        };
        // Scores fall from 99 to 80. Only place 12 has its flag set, and it lies outside the
        // rewarded places 1 to 10.
        StarTournamentPositionModel[] standings = [.. Enumerable.Range(1, 20)
            .Select(static place => new StarTournamentPositionModel(place, 100 - place, $"Player {place}", place == 12))];
        (string Name, Func<PopupFrame> Build)[] popups =
        [
            ("streak", () => StreakFusionPopUpView.Build(new() { StreakGoal = 5 }, [chest], sprites, null, end, Nothing, Nothing, Nothing)),
            ("race", () => StarTournamentStartPopUpView.Build(race.Config, chest, sprites, end, Nothing, Nothing, Nothing, Nothing)),
            ("rules", () => StarTournamentInfoPopUpView.Build(race.Config, 1, countsAllStars: false, Nothing)),
            ("standings", () => StarTournamentLeaderboardPopUpView.Build(race, standings, _ => chest, sprites, Nothing, Nothing, Nothing)),
            ("reward", () => StarTournamentRewardPopUpView.Build(3, [Reward.Gems(75)], Nothing)),
            ("starter pack", BuildStarterPack),
        ];
        // Popups share one process, so an early one can bear one-time costs that later ones are
        // spared. Keep the order when comparing results.
        foreach (var (name, build) in popups) Console.WriteLine($"{name,-14} longest frame {painted.Open(build).Max():F1} ms");

        PopupFrame BuildStarterPack() => StarterPackPopup.Build(
            new() { StarterPackData = new() { Title = "offer.starter-pack" } },
            [Reward.Gems(150), Reward.Lives(3)],
            new("$1.99", "$4.99", 0),
            new(LiveEventType.StarterPack, "", true, end),
            Nothing,
            Nothing);

        // Stands in for every button's action, because only the opening is measured.
        static void Nothing() { }
    }
}
