using Stagix;
using Varnolo.Art;
using Varnolo.Match.Engine;
using Varnolo.Players.Wallets;
using Varnolo.Ui.Match.Boosts;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Widgets;

namespace Varnolo.Tests.Ui.Match;

/// <summary>Boosts as the player meets them: by taps on the buttons below the board and on its pits.</summary>
public sealed class BoostBarTests : IDisposable
{
    private readonly MatchScreen _screen = new();

    public void Dispose() => _screen.Dispose();

    [Fact]
    public void A_match_is_played_with_every_boost_by_both_sides()
    {
        using var errors = new ErrorLog();
        _screen.Start(own: 2, theirs: 2, rounds: 3, target: 40);
        var random = new Random(7);
        for (var turns = 0; !_screen.Core.LastGameMatchData!.IsMatchCompleted() && turns < 200; turns++)
        {
            foreach (var kind in BoostKind.All)
            {
                var button = _screen.Button(kind.Id);
                if (!_screen.IsMyTurn || !button.StateData.IsAvailable) continue;
                var (left, before, shown) = (button.StateData.InventoryCount, _screen.Board, _screen.Shown.Count);
                _screen.Tap(kind.Id);
                Assert.Equal((kind.Id, true), (_screen.SelectedBoost, button.StateData.IsSelected));
                var pit = _screen.Skin.Slots.First(slot => slot.BoostEligibleHint!.Active).SlotIndex;
                _screen.Tap(pit);
                Assert.Equal((null, left - 1), (_screen.SelectedBoost, _screen.Core.LastGameMatchData!.MatchParameters.PlayerMatchInventory!.CountOf(kind.Id)));
                _screen.Settle();
                Assert.Contains(_screen.Shown.Skip(shown), move => move.MovePlayed.MoveData is BoostMoveData boost && boost.BoostType == kind.Id && boost.TargetSlot == pit);
                Assert.Equal((left - 1, false), (button.StateData.InventoryCount, button.StateData.IsSelected));
            }
            int[] pits = [.. Enumerable.Range(0, 6).Where(pit => _screen.Board.Slots[pit].StoneCount > 0)];
            if (_screen.IsMyTurn && pits.Length > 0) _screen.Tap(pits[random.Next(pits.Length)]);
            _screen.Settle();
        }
        var boosts = _screen.Shown.Select(static move => move.MovePlayed.MoveData).OfType<BoostMoveData>().ToLookup(static boost => boost.PlayerId, static boost => boost.BoostType);
        Assert.True(_screen.Core.LastGameMatchData!.IsMatchCompleted());
        Assert.Equal(BoostKind.All.Select(static kind => kind.Id).Order(), boosts[MatchScreen.Me].Distinct().Order());
        Assert.Equal(BoostKind.All.Select(static kind => kind.Id).Order(), boosts[MatchScreen.Bot].Distinct().Order());
        // The screen that follows a match is another one's matter.
        Assert.DoesNotContain(errors.Errors, static error => !error.Contains("(GameOver)"));
    }

    [Fact]
    public void A_boost_is_put_down_by_a_second_tap_by_Escape_and_by_the_end_of_the_turn()
    {
        _screen.Start(own: 1, theirs: -1);
        _screen.Tap(BoostType.Swap);
        _screen.Tap(BoostType.Incinerate);
        Assert.Equal(BoostType.Incinerate, _screen.SelectedBoost);
        _screen.Tap(BoostType.Incinerate);
        AssertNothingSelected();

        _screen.Tap(BoostType.Swap);
        _screen.Host.Stage.Input.GoBack();
        _screen.Host.Step(2);
        AssertNothingSelected();
        Assert.False(_screen.Host.Stage.Scenes.FindFirst<Varnolo.Ui.Match.Pause>()!.IsPaused);

        _screen.Tap(BoostType.BackOne);
        _screen.Tap(3);
        _screen.Settle();
        AssertNothingSelected();
        Assert.Equal(0, _screen.Button(BoostType.BackOne).StateData.InventoryCount);
        _screen.Tap(BoostType.BackOne);
        Assert.Null(_screen.SelectedBoost);
    }

    [Fact]
    public void A_boost_that_has_run_out_is_bought_in_the_middle_of_a_turn_and_used()
    {
        _screen.Get<IWalletDataProvider>().AddAmount(WalletConst.GemID, 100);
        _screen.Start(own: 0, theirs: -1);
        var button = _screen.Button(BoostType.Incinerate);
        _screen.Tap(BoostType.Incinerate);
        var ui = _screen.Get<UIService>();
        _screen.Await(() => ui.CurrentPopup == PopupMenu.BoosterPurchasePopup && !_screen.Host.Stage.Scenes.FindFirst<BoosterPurchasePopup>()!.IsTransitioning);
        var price = _screen.Host.Stage.Scenes.FindFirst<BoosterPurchasePopup>()!.Node.AllBelow<PriceButton>().First(static price => price.Price.Sign == GemArt.Gem);
        _screen.Host.Tap(price.Node);
        _screen.Host.Tap(price.Node);
        _screen.Await(() => ui.CurrentPopup == PopupMenu.None && !_screen.Core.AreListenersBusy() && button.StateData.InventoryCount > 0);
        _screen.Host.Run(1);
        Assert.Equal((3, 60), (button.StateData.InventoryCount, _screen.Get<IWalletDataProvider>().GetAmount(WalletConst.GemID)));

        _screen.Tap(BoostType.Incinerate);
        _screen.Tap(8);
        Assert.Equal(0, _screen.Board.Slots[8].StoneCount);
    }

    private void AssertNothingSelected()
    {
        Assert.Null(_screen.SelectedBoost);
        Assert.All(BoostKind.All, kind => Assert.False(_screen.Button(kind.Id).StateData.IsSelected));
        Assert.All(_screen.Skin.Slots, static slot => Assert.Equal((false, false), (slot.BoostEligibleHint!.Active, slot.OutOfReachShade!.Active)));
    }
}
