/*
 * Plays turns on a headless match screen and checks the pause, early taps, the turn timer, hints
 * and the opening banner. Each test creates its own MatchScreen, sets what the match depends on,
 * and then calls Start. After that it alternates taps with Settle, Await or Host.Run, which let
 * the match move on before the next assertion. Loops with short sleeps give work that runs in real
 * time a chance to finish while the stage is stepped.
 */
using Stagix;
using Varnolo.Boards;
using Varnolo.Boards.Announcements;
using Varnolo.Match.Engine;
using Varnolo.Sound;
using Varnolo.Ui.Match;

namespace Varnolo.Tests.Ui.Match;

/// <summary>Tests the order of turns, and what players can do while they wait.</summary>
public sealed class TurnTests : IDisposable
{
    /// <summary>
    /// Stays null until a test creates its screen, so Dispose has to accept null.
    /// </summary>
    private MatchScreen? _screen;

    public void Dispose() => _screen?.Dispose();

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Pausing_covers_the_board_and_stops_time_in_levels_but_not_in_duels(bool isDuel)
    {
        _screen = new() { Metadata = isDuel ? new PvPMatchMetadata() : new PvEMatchMetadata() };
        _screen.Start(playerBoosts: 0, opponentBoosts: -1, modifiers: new TimedModeModifier(15, 0));
        // With the same argument of 0 boosts, the swap boost is in stock in a duel and out of
        // stock in a level.
        Assert.Equal(isDuel, !_screen.Button(BoostType.Swap).StateData.IsOutOfStock);
        var pause = _screen.Host.Stage.Scenes.FindFirst<Pause>()!;
        _screen.Tap(0);
        pause.ShowDropDownMenu();
        if (isDuel)
        {
            // In a duel the match settles behind the open menu, and the lid that would cover the
            // board stays inactive.
            _screen.Settle();
            Assert.True(pause.IsPaused);
            Assert.False(_screen.Skin.Lid.Node.Active);
            return;
        }
        _screen.Host.Run(5);
        var remainingTime = _screen.Core.GetTurnTimerRemainingTime();
        for (var i = 0; i < 100; i++)
        {
            // The bot thinks in real time.
            Thread.Sleep(1);
            _screen.Host.Step(4);
        }
        Assert.True(_screen.Skin.Lid.Node.Active);
        // The two readings must be exactly equal, so even one frame of running time during the
        // loop would fail the test.
        Assert.Equal(remainingTime, _screen.Core.GetTurnTimerRemainingTime());
        Assert.False(_screen.IsMyTurn);
        // The lid is also the way out of the pause: tapping it hides it and lets the opponent
        // finish.
        _screen.Host.Tap(_screen.Skin.Lid.Node);
        _screen.Settle();
        Assert.True(_screen.IsMyTurn);
        Assert.False(pause.IsPaused);
        Assert.False(_screen.Skin.Lid.Node.Active);
    }

    [Fact]
    public void An_early_tap_is_remembered_only_during_the_last_move_before_the_players_turn()
    {
        _screen = new();
        _screen.Start(playerBoosts: -1, opponentBoosts: -1);
        _screen.Tap(0);
        _screen.Tap(3);
        // Tap(0) is the player's own move. Tap(3) follows while more than one move may still lie
        // ahead, so no slot may remember it.
        Assert.Null(FindEarlyTap());
        // Waits for the opponent's move that hands the turn back, the one period in which a tap is
        // kept.
        _screen.Await(() => !_screen.IsMyTurn && _screen.Core.LastGameMatchData!.FindNextPlayer() == MatchScreen.Me);
        _screen.Tap(4);
        Assert.Equal(4, FindEarlyTap());
        _screen.Host.Stage.Scenes.FindFirst<Pause>()!.ShowDropDownMenu();
        _screen.Host.Step(2);
        // Opening the menu must drop the remembered tap.
        Assert.Null(FindEarlyTap());

        // The nullable result tells "no slot" apart from slot 0.
        int? FindEarlyTap() => _screen.Skin.Slots.FirstOrDefault(static slot => slot.EarlyTap!.Active)?.SlotIndex;
    }

    [Fact]
    public void The_final_countdown_ticks_only_while_the_player_can_move()
    {
        _screen = new();
        _screen.Start(playerBoosts: 0, opponentBoosts: -1, modifiers: new TimedModeModifier(5, 0));
        var ticks = 0;
        _screen.Host.Stage.Sound.Played += sound => ticks += MatchSounds.LastSeconds.Any(clip => clip.Sound == sound) ? 1 : 0;
        _screen.Tap(0);
        _screen.Settle();
        Assert.Equal(0, ticks);
        _screen.Host.Run(3);
        // A range, since the count depends on how much of the 5 seconds is gone when Settle
        // returns.
        Assert.InRange(ticks, 2, 3);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void The_timer_and_hints_wait_while_another_window_has_the_focus(bool startsWithoutFocus)
    {
        _screen = new() { Metadata = new PvEMatchMetadata { SagaLevel = 61 } };
        // Set before Start, so that one case begins without focus and the other loses it just
        // after the start.
        _screen.Host.Stage.HasFocus = !startsWithoutFocus;
        _screen.Start(playerBoosts: 0, opponentBoosts: -1, modifiers: [new TimedModeModifier(10, 0), new YNWAHintModifier(new() { Frequency = 1, Delay = 1 })]);
        _screen.Host.Stage.HasFocus = false;
        for (var i = 0; i < 200; i++)
        {
            // The search for the best pit runs in real time.
            Thread.Sleep(1);
            _screen.Host.Step(4);
        }
        Assert.True(_screen.IsMyTurn);
        _screen.Host.Stage.HasFocus = true;
        _screen.Host.Tap(_screen.Skin.Lid.Node);
        _screen.Await(() => _screen.Skin.Slots.Any(static slot => slot.BestMoveHint?.Enabled == true));
    }

    [Fact]
    public void An_opponent_who_moves_first_is_announced()
    {
        _screen = new() { StartingPlayerId = MatchScreen.Bot };
        _screen.Start(playerBoosts: -1, opponentBoosts: -1);
        // Inactive nodes are searched too, as the banner need not be on display at this moment.
        var banner = _screen.Host.Stage.Scenes.Find(BoardScene.BuildIndex)!.Roots
            .SelectMany(static root => root.AllBelow<AnnouncementView>(onlyActive: false))
            .Single(static view => view.AnnouncementType == AnnouncementType.StartingPlayer);
        Assert.Equal("PIA STARTS", $"{banner.AnnouncementText!.Phrase}");
    }
}
