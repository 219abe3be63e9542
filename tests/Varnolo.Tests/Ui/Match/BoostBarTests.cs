/*
 * Plays matches on a complete match screen and follows boosts from the tap on a button to the
 * recorded move, the stock and the marks on the pits. A test calls Start with the stock of boosts
 * for either side, and perhaps a lesson or a timer, then taps boosts and slots. Settle and Await
 * let the screen catch up before a result is read. Two tests choose their input at random, and
 * they check after their actions that the selection, the buttons and the board still agree.
 */
using Stagix;
using Varnolo.Art;
using Varnolo.Economy.Offers;
using Varnolo.Match.Engine;
using Varnolo.Players.Powerups;
using Varnolo.Players.Wallets;
using Varnolo.Ui.Match;
using Varnolo.Ui.Match.Boosts;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Widgets;

namespace Varnolo.Tests.Ui.Match;

/// <summary>Tests boosts as players use them: by tapping the buttons below the board and the pits.</summary>
public sealed class BoostBarTests : IDisposable
{
    private readonly MatchScreen _screen = new();

    public void Dispose() => _screen.Dispose();

    [Fact]
    public void Both_sides_can_use_every_boost_in_a_match()
    {
        using var errors = new ErrorLog();
        var random = new Random(7);
        // The bot's moves are random, so it may need several matches to use every boost.
        for (var matches = 0; matches == 0 || matches < 8 && CountBoosts(MatchScreen.Bot) < BoostKind.All.Length; matches++)
        {
            _screen.Start(playerBoosts: 2, opponentBoosts: 4, rounds: 3, target: 40);
            while (!_screen.Core.LastGameMatchData!.IsMatchCompleted())
            {
                foreach (var kind in BoostKind.All) PlayBoost(kind);
                // Slots 0 to 5 are the player's pits. Nothing is sown if they are all empty or if
                // it isn't the player's turn.
                int[] pits = [.. Enumerable.Range(0, 6).Where(pit => _screen.Board.Slots[pit].StoneCount > 0)];
                if (_screen.IsMyTurn && pits.Length > 0) _screen.Tap(pits[random.Next(pits.Length)]);
                _screen.Settle();
            }
        }
        Assert.Equal(BoostKind.All.Length, CountBoosts(MatchScreen.Me));
        Assert.Equal(BoostKind.All.Length, CountBoosts(MatchScreen.Bot));
        Assert.Equal(BoostKind.All, BoostKind.All.OrderByDescending(kind => _screen.Button(kind.Id, isOpponents: true).Node.WorldPosition.Y));
        // Ignore errors on the results screen, which other tests cover.
        Assert.DoesNotContain(errors.Errors, static error => !error.Contains("(GameOver)"));

        int CountBoosts(string player) => _screen.ShownMoves.Select(static move => move.MovePlayed.MoveData)
            .OfType<BoostMoveData>()
            .Where(boost => boost.PlayerId == player)
            .DistinctBy(static boost => boost.BoostType)
            .Count();
    }

    [Fact]
    public void A_boost_can_be_deselected_and_never_stays_selected_after_the_turn()
    {
        _screen.Start(playerBoosts: 1, opponentBoosts: -1);
        _screen.Tap(BoostType.Swap);
        _screen.Tap(BoostType.Incinerate);
        Assert.Equal(BoostType.Incinerate, _screen.SelectedBoost);
        _screen.Tap(BoostType.Incinerate);
        AssertNothingSelected();

        _screen.Tap(BoostType.Swap);
        // Going back here undoes the selection and must not pause the game as well.
        _screen.Host.Stage.Input.GoBack();
        _screen.Host.Step(2);
        AssertNothingSelected();
        Assert.False(_screen.Host.Stage.Scenes.FindFirst<Pause>()!.IsPaused);

        _screen.Tap(BoostType.BackOne);
        _screen.Tap(3);
        _screen.Settle();
        AssertNothingSelected();
        Assert.Equal(0, _screen.Button(BoostType.BackOne).StateData.InventoryCount);
        _screen.Tap(BoostType.BackOne);
        Assert.Null(_screen.SelectedBoost);
    }

    [Fact]
    public void Tapping_a_boost_twice_in_a_lesson_keeps_it_selected()
    {
        var lesson = new TutorialMatchModifier
        {
            TutorialSteps =
            [
                new() { Highlight = new() { Type = HighlightType.Boost, Data = new() { BoostId = BoostType.Incinerate } } },
                new() { Highlight = new() { Type = HighlightType.Slot, Data = new() { SlotIndex = 8 } } },
            ],
        };
        _screen.Start(playerBoosts: 1, opponentBoosts: -1, modifiers: lesson);
        // Outside a lesson, the second tap would clear the selection. Here, the next step asks for
        // slot 8, and without the selected boost the player couldn't do what the lesson wants.
        _screen.Tap(BoostType.Incinerate);
        _screen.Tap(BoostType.Incinerate);
        Assert.Equal(BoostType.Incinerate, _screen.SelectedBoost);
    }

    [Fact]
    public void Tapping_the_target_of_a_boost_twice_in_a_lesson_does_not_sow_it()
    {
        var pit = new TutorialHighlight { Type = HighlightType.Slot, Data = new() { SlotIndex = 2 } };
        var lesson = new TutorialMatchModifier
        {
            TutorialSteps =
            [
                new() { Highlight = new() { Type = HighlightType.Boost, Data = new() { BoostId = BoostType.TakeOne } } },
                new() { Highlight = pit },
                new() { Highlight = pit },
            ],
        };
        _screen.Start(playerBoosts: 1, opponentBoosts: -1, modifiers: lesson);
        _screen.Tap(BoostType.TakeOne);
        _screen.Tap(2);
        // The first tap uses the boost, after which the lesson asks for the same pit again. The
        // second tap comes too early for that. If it counted, the pit would be sown and hold 0
        // stones instead of 3.
        _screen.Tap(2);
        _screen.Settle();
        Assert.Equal(3, _screen.Board.Slots[2].StoneCount);
        _screen.Tap(2);
        Assert.Equal(0, _screen.Board.Slots[2].StoneCount);
    }

    [Fact]
    public void Tapping_a_boost_during_a_pause_only_ends_the_pause()
    {
        _screen.Start(playerBoosts: 1, opponentBoosts: -1);
        var pause = _screen.Host.Stage.Scenes.FindFirst<Pause>()!;
        pause.ShowDropDownMenu();
        _screen.Host.Run(1);
        _screen.Tap(BoostType.Swap);
        _screen.Host.Run(1);
        Assert.False(pause.IsPaused);
        Assert.Null(_screen.SelectedBoost);
        _screen.Tap(BoostType.Swap);
        Assert.Equal(BoostType.Swap, _screen.SelectedBoost);
    }

    [Fact]
    public void A_used_up_boost_can_be_bought_and_used_within_a_turn()
    {
        var offer = _screen.Get<IInventoryPurchaseConfigProvider>().Data.Boosts.First(static option => option.PurchaseType == InventoryPurchase.ForGems);
        // Enough for one purchase with 40 left over. If the double tap on the price paid twice,
        // the amount checked below would differ.
        _screen.Get<IWalletDataProvider>().AddAmount(WalletConst.GemID, offer.GemsValue + 40);
        _screen.Start(playerBoosts: 0, opponentBoosts: -1);
        var button = _screen.Button(BoostType.Incinerate);
        _screen.Tap(BoostType.Incinerate);
        var ui = _screen.Get<UIService>();
        _screen.AwaitPopup<BoosterPurchasePopup>(PopupMenu.BoosterPurchasePopup);
        var priceButton = _screen.Popup<BoosterPurchasePopup>().Node.AllBelow<PriceButton>()
            .First(static price => price.Price.Icon == GemArt.Gem);
        _screen.Host.Tap(priceButton.Node);
        _screen.Host.Tap(priceButton.Node);
        // A pit is behind the lower half of the price. Tapping on must not sow it.
        var place = priceButton.Node.WorldPosition * Canvas.PixelsPerUnit;
        // The place was read while the popup was open. Five taps follow in quick succession, as
        // from a player who taps on after the popup has closed.
        _screen.Await(() => ui.CurrentPopup == PopupMenu.None);
        for (var taps = 0; taps < 5; taps++)
        {
            _screen.Host.Tap(place.X, place.Y - 30);
            _screen.Host.Run(.3f);
        }
        _screen.Await(() => ui.CurrentPopup == PopupMenu.None && !_screen.Core.AreListenersBusy() && button.StateData.InventoryCount > 0);
        _screen.Host.Run(1);
        Assert.Equal(offer.InventoryAmount, button.StateData.InventoryCount);
        Assert.Equal(40, _screen.Get<IWalletDataProvider>().GetAmount(WalletConst.GemID));

        // It must still be the player's turn. If one of the extra taps had sown a pit, the boost
        // might not be usable here.
        _screen.Tap(BoostType.Incinerate);
        _screen.Tap(8);
        Assert.Equal(0, _screen.Board.Slots[8].StoneCount);
    }

    [Fact]
    public void Players_learn_that_another_boost_has_to_wait_before_they_buy_it()
    {
        _screen.Start(playerBoosts: 1, opponentBoosts: -1);
        _screen.Tap(BoostType.Incinerate);
        _screen.Tap(8);
        _screen.Settle();
        // The stock of one is used up, so this tap opens the purchase popup, which has to say that
        // another boost must wait.
        _screen.Tap(BoostType.Incinerate);
        _screen.AwaitPopup<BoosterPurchasePopup>(PopupMenu.BoosterPurchasePopup);
        Assert.Contains(_screen.Popup<BoosterPurchasePopup>().Node.AllBelow<Label>(), static label => label.Text == Phrases.BoostOnce.ToString());
    }

    [Fact]
    public void A_used_perk_returns_only_when_the_next_round_begins()
    {
        _screen.Start(playerBoosts: 1, opponentBoosts: -1, rounds: 2, target: 4);
        _screen.Tap(BoostType.TakeOne);
        _screen.Tap(0);
        // The perk's move alone ends the round at this target. The stock is checked at the end of
        // that round, when it must still be 0, and again when the next turn starts.
        _screen.Await(() => _screen.ShownMoves[^1].MoveType == MoveType.EndRound);
        Assert.Equal(0, _screen.Button(BoostType.TakeOne).StateData.InventoryCount);
        _screen.Await(() => _screen.ShownMoves[^1].MoveType == MoveType.StartTurn);
        Assert.Equal(1, _screen.Button(BoostType.TakeOne).StateData.InventoryCount);
    }

    [Fact]
    public void The_turn_timer_stops_while_a_popup_covers_the_board()
    {
        _screen.Start(playerBoosts: 1, opponentBoosts: -1, modifiers: new TimedModeModifier(15, 0));
        var ui = _screen.Get<UIService>();
        ui.ShowPopup(PopupMenu.SettingsPopup);
        // Gives the popup time to open before the timer is read. The 20 that follow exceed the
        // limit of 15, so a running timer would have ended the turn.
        _screen.Host.Run(3);
        var remainingTime = _screen.Core.GetTurnTimerRemainingTime();
        _screen.Host.Run(20);
        Assert.Equal(remainingTime, _screen.Core.GetTurnTimerRemainingTime());
        Assert.True(_screen.IsMyTurn);
        ui.GoBackPopup();
        _screen.Host.Run(2);
        Assert.InRange(_screen.Core.GetTurnTimerRemainingTime(), 1, remainingTime - .5f);
    }

    [Theory]
    [InlineData(1), InlineData(2), InlineData(3)]
    public void Tapping_a_pit_sows_it_or_uses_the_selected_boost(int seed)
    {
        _screen.Start(playerBoosts: 9, opponentBoosts: 1, rounds: 9, target: 30);
        var random = new Random(seed);
        var ui = _screen.Get<UIService>();
        var moveCount = 0;
        var end = Environment.TickCount64 + 60_000;
        // Runs 1500 times or until the match is over. If 12 moves or fewer were made by then, it
        // goes on until a minute of real time has passed since the start.
        for (var i = 0; (i < 1500 || moveCount <= 12 && Environment.TickCount64 < end) && !_screen.Core.LastGameMatchData!.IsMatchCompleted(); i++)
        {
            // The bot thinks in real time, however fast the game's time runs.
            if (!_screen.IsMyTurn) Thread.Sleep(1);
            // Five of the twelve numbers tap a boost and five tap a slot, which may also belong to
            // the opponent. The other two open or close the settings, and a case whose condition
            // fails does nothing.
            switch (random.Next(12))
            {
                case < 5:
                    _screen.Tap(BoostKind.All[random.Next(4)].Id);
                    break;
                case < 10:
                    var pit = random.Next(14);
                    var selectedBoost = _screen.SelectedBoost;
                    var previousMoves = CountMoves();
                    var earlyTap = _screen.Skin.Slots.FirstOrDefault(static slot => slot.EarlyTap!.Active)?.SlotIndex;
                    _screen.Tap(pit);
                    // A tap may have no effect, for example when it isn't the player's turn. The
                    // new move may also come from an earlier tap that was waiting on its slot, and
                    // then says nothing about this one.
                    if (FindMove(previousMoves) is not { } move || move is SowMoveData sow && sow.SlotIndex == earlyTap) break;
                    // If Swap was selected and pit 3 tapped, the move must be a swap on slot 3.
                    // With nothing selected, it must sow pit 3, which gives (null, 3) on both
                    // sides.
                    Assert.Equal(
                        (selectedBoost, pit), move is BoostMoveData boost ? (boost.BoostType, boost.TargetSlot) : (null, ((SowMoveData)move).SlotIndex));
                    moveCount++;
                    break;
                case 10 when ui.CurrentPopup == PopupMenu.None && random.Next(8) == 0:
                    ui.ShowPopup(PopupMenu.SettingsPopup);
                    break;
                case 11 when ui.CurrentPopup != PopupMenu.None:
                    // A tap meant for the board may have opened another popup over the settings.
                    _screen.Host.Stage.Input.GoBack();
                    break;
            }
            _screen.Host.Step(random.Next(1, 40));
            var selected = _screen.SelectedBoost;
            // Holds after each action: the selected boost's button alone is marked, and pits show
            // hints exactly while a boost is selected.
            Assert.All(BoostKind.All, kind => Assert.Equal(kind.Id == selected, _screen.Button(kind.Id).StateData.IsSelected));
            Assert.Equal(selected != null, _screen.Skin.Slots.Any(static slot => slot.BoostEligibleHint!.Active));
        }
        // Without this check, the test would also pass if no tap had an effect.
        Assert.True(moveCount > 12, $"Only {moveCount} taps made a move");

        int CountMoves() => GetOwnMoves().Count();
        MoveData? FindMove(int previousCount) => GetOwnMoves().Skip(previousCount).FirstOrDefault();
        // Reads the recorded moves of the match and drops those that start or end turns and
        // rounds, as well as the opponent's.
        IEnumerable<MoveData> GetOwnMoves() =>
            _screen.Core.LastGameMatchData!.PlayedRounds.SelectMany(static round => round.Turns).SelectMany(static turn => turn.Moves)
                .Select(static move => move.MovePlayed.MoveData!).Where(static data => data is SowMoveData or BoostMoveData && data.PlayerId == MatchScreen.Me);
    }

    /// <summary>Uses a boost on the first marked pit, if the boost is available.</summary>
    private void PlayBoost(BoostKind kind)
    {
        var button = _screen.Button(kind.Id);
        // Does nothing if the boost can't be used now, so callers can simply try one kind after
        // the other.
        if (!_screen.IsMyTurn || !button.StateData.IsAvailable) return;
        var countBefore = button.StateData.InventoryCount;
        var shownBefore = _screen.ShownMoves.Count;
        _screen.Tap(kind.Id);
        Assert.Equal(kind.Id, _screen.SelectedBoost);
        Assert.True(button.StateData.IsSelected);
        // First fails the test if no pit is marked, since a boost that can be selected must have a
        // target.
        var pit = _screen.Skin.Slots.First(static slot => slot.BoostEligibleHint!.Active).SlotIndex;
        _screen.Tap(pit);
        Assert.Null(_screen.SelectedBoost);
        _screen.Settle();
        Assert.Contains(
            _screen.ShownMoves.Skip(shownBefore),
            move => move.MovePlayed.MoveData is BoostMoveData boost && boost.BoostType == kind.Id && boost.TargetSlot == pit);
        // The perk may be back already, since every new round restores it.
        Assert.Equal(kind.IsPerk ? button.StateData.InventoryCount : countBefore - 1, button.StateData.InventoryCount);
        Assert.False(button.StateData.IsSelected);
    }

    /// <summary>
    /// Checks the buttons and the board, since both the hints and the shade on the pits have to go
    /// with the selection.
    /// </summary>
    private void AssertNothingSelected()
    {
        Assert.Null(_screen.SelectedBoost);
        Assert.All(BoostKind.All, kind => Assert.False(_screen.Button(kind.Id).StateData.IsSelected));
        Assert.All(_screen.Skin.Slots, static slot => Assert.Equal((false, false), (slot.BoostEligibleHint!.Active, slot.OutOfReachShade!.Active)));
    }
}
