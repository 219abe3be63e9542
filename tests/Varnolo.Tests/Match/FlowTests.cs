/*
 * Plays matches on a MatchTable and checks when moves are accepted, when they are shown and who
 * wins. An accepted move changes the state before listeners see it; they get one move per frame,
 * and none while a listener is busy. Tests therefore submit a move, let frames pass with Settle,
 * Run or Tick, and then look at ShownTypes or State. Boards are lists of 14 numbers: slots 0 to 5
 * and the store at 6 belong to Me, slots 7 to 12 and the store at 13 to Other.
 */
using Varnolo.Match.Engine;
using static Varnolo.Tests.Match.MatchTable;

namespace Varnolo.Tests.Match;

public class FlowTests
{
    [Fact]
    public void One_move_is_shown_per_frame_unless_a_listener_is_busy()
    {
        var table = new MatchTable();
        table.Core.StartMatch(Parameters());
        table.Hooks.Tick();
        table.Hooks.Tick();
        Assert.Equal([MoveType.StartMatch, MoveType.StartRound], table.ShownTypes);

        table.IsBusy = true;
        table.Settle();
        Assert.Equal(2, table.Shown.Count);
        // StartTurn is still waiting to be shown, so the player can't move yet.
        Assert.False(table.TrySubmitMove(SowMove(Me, 0)));

        table.IsBusy = false;
        table.Settle();
        Assert.True(table.TrySubmitMove(SowMove(Me, 0)));
        Assert.False(table.TrySubmitMove(SowMove(Me, 1)), "The player could sow twice in the same frame");
    }

    [Fact]
    public void Failing_and_removed_listeners_do_not_affect_the_others()
    {
        using var log = new ErrorLog();
        var table = new MatchTable();
        // Serves only as a listener to the first table's core. No match is started on its own
        // core.
        var witness = new MatchTable();
        table.Core.UnregisterMoveListener(table);
        table.Core.RegisterMoveListener(new FailingListener());
        table.Core.RegisterMoveListener(witness);
        table.Core.StartMatch(Parameters());
        table.Settle();
        Assert.Equal([MoveType.StartMatch, MoveType.StartRound, MoveType.StartTurn], witness.ShownTypes);
        // One error for each of the three moves shown: a listener that throws is not dropped but
        // called again for the next move.
        Assert.Equal(3, log.Errors.Count);
    }

    private sealed class FailingListener : IMoveListener
    {
        public string MoveListenerType => MoveType.All;
        public bool IsBusy => false;
        public void OnMove(ProcessedMove processedMove) => throw new InvalidOperationException("on purpose");
    }

    [Fact]
    public void Listeners_that_block_a_match_for_too_long_are_logged_once()
    {
        using var log = new ErrorLog();
        var table = new MatchTable { IsBusy = true };
        table.Core.StartMatch(Parameters());
        Wait(seconds: 20);
        // This listener joins when the match is already blocked and listens only for captures, yet
        // the message has to name it too.
        table.Core.RegisterMoveListener(new BusyListener());
        Wait(seconds: 29);
        // No error is due after 20 + 29 = 49 seconds. The limit must fall within the next 60,
        // which may bring only one error although the block goes on.
        Assert.Empty(log.Errors);
        Wait(seconds: 60);
        Assert.EndsWith($"Stuck listeners: {nameof(MatchTable)}, {nameof(BusyListener)}", Assert.Single(log.Errors));

        void Wait(int seconds)
        {
            for (; seconds > 0; seconds--) table.Hooks.Tick(1);
        }
    }

    private sealed class BusyListener : IMoveListener
    {
        public string MoveListenerType => MoveType.Capture;
        public bool IsBusy => true;
        public void OnMove(ProcessedMove processedMove) { }
    }

    [Fact]
    public void A_turn_times_out_once_and_only_while_its_player_can_move()
    {
        var table = new MatchTable();
        table.Core.StartMatch(Parameters(rounds: 1, target: 25, TurnLimit(seconds: 2)));
        table.Run(seconds: 1);
        Assert.True(table.TrySubmitMove(SowMove(Me, 0)));

        // The move is still being shown when the player's time would have run out.
        table.IsBusy = true;
        // The 5 seconds exceed the limit of 2, but the player has already moved after 1 second, so
        // nobody's time may run out here.
        table.Run(seconds: 5);
        table.IsBusy = false;
        table.Run(seconds: 1);
        Assert.DoesNotContain(MoveType.TurnTimedOut, table.ShownTypes);

        // Together with the second above, 3.5 seconds have passed since the table became free.
        // That is more than one limit of 2 seconds but less than two, so only the opponent times
        // out and the turn is back with Me.
        table.Run(seconds: 2.5f);
        Assert.Single(table.ShownTypes, MoveType.TurnTimedOut);
        Assert.Equal(Me, table.State.CurrentMatchData!.PlayedRounds[0].Turns[^1].TurnPlayerId);
    }

    [Fact]
    public void A_turn_time_of_zero_means_no_limit()
    {
        var table = new MatchTable();
        table.Core.StartMatch(Parameters(rounds: 1, target: 25, TurnLimit(seconds: 0)));
        table.Run(seconds: 5);
        Assert.Equal(MoveType.StartTurn, table.ShownTypes.Last());
    }

    [Fact]
    public void A_match_with_an_invalid_board_does_not_start()
    {
        var table = new MatchTable();
        table.Core.StartMatch(Parameters());
        table.Settle();
        // Has 3 numbers where a board needs 14.
        var invalidLayout = new CustomBoardLayout([4, 4, 4]);
        var invalidRound = Parameters(rounds: 2);
        var invalidDraw = Parameters();
        var invalidContinuation = Parameters(rounds: 1, target: 25, new KeepPlayingModifier { AddStonesLayout = invalidLayout });
        invalidRound.RoundParameters[1].BoardLayout = invalidLayout;
        invalidDraw.DrawAddStonesLayout = invalidLayout;
        // These layouts would be used only in the second round, after a draw or after a
        // continuation, so StartMatch has to check them in advance. It must also throw before it
        // ends the running match, or the sow below would fail.
        foreach (var parameters in new[] { invalidRound, invalidDraw, invalidContinuation })
            Assert.Throws<InvalidOperationException>(() => table.Core.StartMatch(parameters));
        Assert.True(table.TrySubmitMove(SowMove(Me, 0)), "The previous match did not continue");
    }

    [Fact]
    public void Forcing_a_move_during_animations_does_not_time_out_the_next_turn()
    {
        // The player sows again before the board has shown the draw and its effects.
        var table = new MatchTable();
        // The stone from slot 5 raises the player's store from 3 to 4. That equals the opponent's
        // 4 while the player's side is empty, so the round is drawn and new stones are added.
        table.Core.StartMatch(On([0, 0, 0, 0, 0, 1, 3, 1, 1, 1, 1, 1, 1, 4], target: 25, TurnLimit(seconds: 2), new ExtraMoveModifier()));
        table.Settle();
        Assert.True(table.TrySubmitMove(SowMove(Me, 5)));
        table.Settle(frames: 2);
        Assert.False(table.TrySubmitMove(SowMove(Me, 0)), "The player could move before the draw was shown");
        // Slot 0 was empty at the start. The sow works because the state already holds the added
        // stones, even though the board hasn't shown them.
        Assert.True(table.TrySubmitMove(SowMove(Me, 0), forceMove: true));
        while (table.ShownTypes.Last() != MoveType.Sow) table.Hooks.Tick();

        // The opponent's turn can't be shown as started while the table is busy, so these 5
        // seconds must not count against its limit of 2.
        table.IsBusy = true;
        table.Run(seconds: 5);
        table.IsBusy = false;
        table.Settle();
        Assert.DoesNotContain(MoveType.TurnTimedOut, table.ShownTypes);
        Assert.True(table.TrySubmitMove(SowMove(Other, 7)));
    }

    /// <summary>While stones are still moving, the board uses FindNextPlayer to decide whether to queue the player's taps.</summary>
    [Theory]
    [InlineData(true, Me)]
    [InlineData(false, Other)]
    public void A_last_stone_in_the_store_earns_another_turn_only_if_the_rules_say_so(bool hasExtraMoves, string nextPlayer)
    {
        var table = new MatchTable();
        // The stone from slot 5 ends in the store at 6. Slot 0 keeps a stone, so the player's side
        // isn't empty and an extra turn has something to sow.
        table.Core.StartMatch(On([1, 0, 0, 0, 0, 1, 0, 1, 1, 1, 1, 1, 1, 0], target: 20, hasExtraMoves ? [new ExtraMoveModifier()] : []));
        table.Settle();
        Assert.True(table.TrySubmitMove(SowMove(Me, 5)));
        // No frame has passed since the sow, so the answer has to come from the state, not from
        // what was shown.
        Assert.Equal(nextPlayer, table.State.CurrentMatchData!.FindNextPlayer());
        table.Settle();
        Assert.True(table.TrySubmitMove(SowMove(nextPlayer, nextPlayer == Me ? 0 : 7)));
    }

    [Fact]
    public void A_lost_round_can_be_continued_and_lost_again()
    {
        var table = new MatchTable();
        var parameters = On([4, 1, 1, 1, 1, 1, 3, 1, 1, 1, 1, 1, 1, 9], target: 10, new KeepPlayingModifier(), new ExtraMoveModifier());
        parameters.StartingPlayerId = Other;
        table.Core.StartMatch(parameters);
        table.Settle();
        // The single stone in slot 12 raises the opponent's store from 9 to the target of 10,
        // which ends the round.
        Assert.True(table.TrySubmitMove(SowMove(Other, 12)));
        table.Settle();
        Assert.Equal(RoundPhase.EndRound, table.State.GetCurrentPhase());

        Assert.False(table.TrySubmitMove(KeepPlayingMove(keepPlaying: true, target: 11, Other)), "The opponent could accept the player's offer to continue");
        Assert.True(table.TrySubmitMove(KeepPlayingMove(keepPlaying: true, target: 11)));
        table.Settle();
        Assert.Equal(MoveType.ExtraMove, table.ShownTypes.Last());

        // The last sow ended in the opponent's store, so the opponent moves again, and wins again in the same turn.
        Assert.True(table.TrySubmitMove(new(MoveType.VictoryCheat, new VictoryCheatMoveData { PlayerId = Me, IsWin = false })));
        table.Settle();
        Assert.Equal(RoundPhase.EndRound, table.State.GetCurrentPhase());
        // Declining needs no new target and makes the loss final, so the match ends with the
        // opponent as winner.
        Assert.True(table.TrySubmitMove(KeepPlayingMove(keepPlaying: false)));
        table.Settle();
        Assert.True(table.State.CurrentMatchData.IsWinner(Other));
        Assert.Equal(0, parameters.PlayerMatchInventory!.CountOf(BoostType.KeepPlayingToken));
    }

    [Fact]
    public void Continuing_a_lost_round_gives_the_player_a_turn_and_a_new_target()
    {
        // The opponent's first sow leads to a draw and earns another move. The second one captures far more than the target requires.
        var table = new MatchTable();
        // The stone from slot 12 makes the score 4 to 4 with both sides empty, which is the draw.
        var parameters = On([0, 0, 0, 0, 0, 0, 4, 0, 0, 0, 0, 0, 1, 3], target: 12, new KeepPlayingModifier(), new ExtraMoveModifier(), new CaptureModifier());
        // With these stones, the sow from slot 8 ends in the empty slot 9, opposite slot 3. It
        // captures 30 + 1 stones, and the opponent's store grows from 4 to 35.
        parameters.DrawAddStonesLayout = new CustomBoardLayout([1, 1, 1, 30, 1, 1, 0, 1, 1, 0, 0, 0, 0, 0]);
        parameters.StartingPlayerId = Other;
        table.Core.StartMatch(parameters);
        table.Settle();
        Assert.True(table.TrySubmitMove(SowMove(Other, 12)));
        table.Settle();
        Assert.Equal(MoveType.ExtraMove, table.ShownTypes.Last());
        Assert.True(table.TrySubmitMove(SowMove(Other, 8)));
        table.Settle();

        Assert.True(table.TrySubmitMove(KeepPlayingMove(keepPlaying: true, target: 22)));
        table.Settle();
        // The opponent's 35 is already past the offered 22, so that target would lose the round
        // again at once. The new one is counted from the score: 35 + 10 = 45.
        Assert.Equal(35 + 10, parameters.RoundParameters[0].TargetScore);
        Assert.True(table.TrySubmitMove(SowMove(Me, 0)));
    }

    /// <summary>The player burns a leading opponent's last stones, then considers the offer to continue for longer than a turn.</summary>
    [Fact]
    public void The_player_can_sow_after_continuing_a_round_lost_through_a_boost()
    {
        var table = new MatchTable();
        table.Core.StartMatch(On(
            [0, 0, 0, 0, 0, 2, 3, 0, 0, 0, 0, 0, 2, 9],
            target: 20,
            new KeepPlayingModifier(), BoostsForAStone(), new TimedModeModifier(initialTimerDuration: 1, timeExtensionSeconds: 0)));
        table.Settle();
        // Burning slot 12 empties the opponent's side while they lead 9 to 3, so the round is lost
        // during the player's own turn.
        Assert.True(table.TrySubmitMove(table.BoostMove(Me, BoostType.Incinerate, 12)));
        table.Settle();
        Assert.True(table.TrySubmitMove(KeepPlayingMove(keepPlaying: true, target: 30)));
        table.Settle();
        // The boost did not pass the turn on, so the player is still the one to move. The time
        // spent on the offer must not have used up the 1-second turn.
        Assert.True(table.TrySubmitMove(SowMove(Me, 5)));
        table.Settle();
        Assert.False(table.State.CurrentMatchData.IsMatchCompleted());
    }

    [Fact]
    public void Players_can_receive_items_during_the_opponents_turn()
    {
        var table = new MatchTable();
        var parameters = Parameters(rounds: 1, target: 25, new BoostModifier());
        parameters.StartingPlayerId = Other;
        table.Core.StartMatch(parameters);
        table.Settle();
        var gift = new InventoryChangeMoveData { PlayerId = Me, InventoryType = BoostType.Swap, InventoryChangeAmount = 3 };
        Assert.True(table.TrySubmitMove(new(MoveType.Inventory, gift)));
        table.Settle();
        // The gift of 3 comes on top of the 2 swaps the player already had.
        Assert.Equal(5, parameters.PlayerMatchInventory!.CountOf(BoostType.Swap));
        // The gift must not use up the opponent's turn.
        Assert.True(table.TrySubmitMove(SowMove(Other, 7)));
    }

    [Fact]
    public void A_forced_victory_takes_effect_at_the_next_turn()
    {
        var table = new MatchTable();
        table.Core.StartMatch(Parameters());
        // No frame has passed since StartMatch, so no turn has begun and the move has to be
        // forced.
        Assert.True(table.TrySubmitMove(new(MoveType.VictoryCheat, new VictoryCheatMoveData { PlayerId = Me, IsWin = true }), forceMove: true));
        table.Settle();
        Assert.True(table.State.CurrentMatchData.IsWinner(Me));
        // When the match is over, the core must detach from the frame hooks.
        Assert.False(table.Hooks.HasListeners);
    }

    [Fact]
    public void Leaving_loses_the_match_and_a_new_match_ends_the_previous_one()
    {
        var table = new MatchTable();
        table.Core.StartMatch(Parameters());
        table.Settle();
        // The id has to be that of a player in the match; otherwise the move is refused and the
        // match goes on.
        Assert.False(table.TrySubmitMove(new(MoveType.AbortMatch, new AbortMatchMoveData { AbortingPlayerId = "nobody" })));
        Assert.True(table.TrySubmitMove(new(MoveType.AbortMatch, new AbortMatchMoveData { AbortingPlayerId = Me })));
        table.Settle();
        Assert.True(table.State.CurrentMatchData.IsWinner(Other));
        Assert.Equal(MoveType.EndMatch, table.ShownTypes.Last());

        table.Core.StartMatch(Parameters());
        table.Settle();
        // Leaves only what the next StartMatch causes: first the end of the match still running,
        // then the start of the new one.
        table.Shown.Clear();
        table.Core.StartMatch(Parameters());
        table.Settle();
        Assert.Equal([MoveType.EndMatch, MoveType.StartMatch, MoveType.StartRound, MoveType.StartTurn], table.ShownTypes);
    }

    [Fact]
    public void A_listener_can_start_the_next_match_when_one_ends()
    {
        var table = new MatchTable();
        table.Core.RegisterMoveListener(new RestartingListener(table.Core));
        table.Core.StartMatch(Parameters());
        table.Settle();
        Assert.True(table.TrySubmitMove(new(MoveType.AbortMatch, new AbortMatchMoveData { AbortingPlayerId = Me })));
        table.Settle();
        // Skips StartMatch, StartRound and StartTurn of the first match.
        Assert.Equal([MoveType.EndMatch, MoveType.StartMatch, MoveType.StartRound, MoveType.StartTurn], table.ShownTypes.Skip(3));
        Assert.True(table.TrySubmitMove(SowMove(Me, 0)));
    }

    private sealed class RestartingListener(IVarnoloCoreService core) : IMoveListener
    {
        public string MoveListenerType => MoveType.EndMatch;
        public bool IsBusy => false;
        /// <summary>
        /// Starts a match while the core is still handing out the EndMatch move of the previous
        /// one, so the core must allow its match to be replaced during that call.
        /// </summary>
        public void OnMove(ProcessedMove processedMove) => core.StartMatch(Parameters());
    }

    [Theory]
    [InlineData("WW", true)]
    [InlineData("WLW", true)]
    [InlineData("LWL", false)]
    public void Winning_more_rounds_wins_the_match(string rounds, bool isWin)
    {
        var table = new MatchTable();
        table.Core.StartMatch(Parameters(rounds: 3, target: 25, new AlternatingStartingPlayerModifier()));
        foreach (var round in rounds)
        {
            table.Settle();
            Assert.True(table.TrySubmitMove(new(MoveType.VictoryCheat, new VictoryCheatMoveData { PlayerId = Me, IsWin = round == 'W' })));
            // If the round has ended, the last turn now is the first of the next round and has
            // index 0. A later turn means that the round is still open and needs one more sow to
            // end it.
            table.Settle();

            // If a player's store is filled during the opponent's turn, the player wins with their next move.
            if (table.State.IsWaitingForMove && table.State.CurrentMatchData.TryGetLastTurn(out var turn) && turn.Index > 0)
                table.TrySubmitMove(SowMove(turn.TurnPlayerId!, turn.TurnPlayerId == Me ? 0 : 7));
        }
        table.Settle();
        // Two wins decide a match of three rounds, so "WW" must end after two rounds, without a
        // third.
        Assert.Equal(rounds.Length, table.State.CurrentMatchData!.PlayedRounds.Count);
        Assert.Equal(isWin, table.State.CurrentMatchData.IsWinner(Me));
    }
}
