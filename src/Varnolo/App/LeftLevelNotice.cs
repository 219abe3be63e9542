using Varnolo.Art;
using Varnolo.Core.Services;
using Varnolo.Core.Timing;
using Varnolo.LiveOps.Streaks;
using Varnolo.Match.Online;
using Varnolo.Players.SaveGame;
using Varnolo.Ui.Parts;
using Varnolo.Ui.Widgets;

namespace Varnolo.App;

/// <summary>Tells players what closing the game during a level has cost them.</summary>
internal sealed partial class LeftLevelNotice : StageletServiceReceiver
{
    private static readonly TimeSpan SettlementTimeout = TimeSpan.FromSeconds(4), PollInterval = TimeSpan.FromSeconds(1);

    [Injected] private partial Lives Lives { get; }
    [Injected] private partial DuelSettlement Settlement { get; }
    [Injected] private partial IStreakFusionService Streaks { get; }

    protected override async void Start()
    {
        await MainScene.StartScreens();
        await Streaks.Initialize();
        await WaitForLeftDuels();
        if (IsDestroyed || DescribeCost() is not { } cost) return;
        await Dialog.Ask(escape: true, close => new PopupFrame(Phrases.LeftLevelTitle)
        {
            Hero = TreasureArt.Heart,
            Body = [new Paragraph(cost)],
            Main = new MainButton(Phrases.ButtonOk, () => close(true)),
        });
    }

    /// <summary>Waits for the results of duels that the player has left, because a duel that they have won costs nothing.</summary>
    private async Task WaitForLeftDuels()
    {
        await Settlement.Initialize();
        await Task.WhenAny(Settlement.LateSettlement, Task.Delay(SettlementTimeout, GameClock.Instance));
        // Without a connection, the results may be missing. That only matters if the player's last moves could have won the duel.
        while (!IsDestroyed && Settlement.MayHaveWon) await Task.Delay(PollInterval, GameClock.Instance);
    }

    /// <summary>Returns what the player has lost, or null if closing the game has cost them nothing.</summary>
    private CombinedText? DescribeCost() => (Lives.HasPaidForLeaving, Streaks.HasLostByLeaving) switch
    {
        (true, true) => Phrases.LeftLevelLifeAndStreak,
        (true, false) => Phrases.LeftLevelLife,
        (false, true) => Phrases.LeftLevelStreak,
        (false, false) => null,
    };
}
