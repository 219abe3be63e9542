/*
 * Plays a rigged match through the game's own screens, loses it after one exchange of moves, and
 * checks what the offer to continue costs, says and does. Play starts the match and taps pit 0,
 * Lose also waits until the popup takes input, and LoseAgain plays on until the next offer. The
 * tests answer through Tap, where PriceButton accepts and SideButton gives up. They read the
 * outcome from the offer, the wallet, the shown moves or the current popup. Setup that affects an
 * offer comes before the loss that triggers it.
 */
using Stagix;
using Varnolo.Boards;
using Varnolo.Core.Services;
using Varnolo.Economy.Ads;
using Varnolo.Economy.Offers;
using Varnolo.Economy.StandIns;
using Varnolo.Economy.Store;
using Varnolo.Match.Engine;
using Varnolo.Players;
using Varnolo.Players.Profiles;
using Varnolo.Players.SaveGame;
using Varnolo.Players.Wallets;
using Varnolo.Tests.Ui.Store;
using Varnolo.Ui.Match;
using Varnolo.Ui.Match.KeepPlaying;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Parts;
using Varnolo.Ui.Popups;
using Varnolo.Ui.Store;
using Varnolo.Ui.Widgets;

namespace Varnolo.Tests.Ui.Match;

/// <summary>Tests the offer to continue a lost round. The bot always needs just one more stone to win, even after the player has continued.</summary>
public sealed class KeepPlayingTests : IDisposable
{
    /// <summary>The stones that are added when the player continues. Whichever pit the bot sows next, its last stone ends in the store.</summary>
    private static readonly int[] AddedStones = [1, 1, 1, 1, 1, 1, 0, 0, 5, 4, 3, 2, 0, 0];

    /// <summary>
    /// The bot's only stone outside its store lies in pit 12, right beside the store with 9. Once
    /// the player has tapped pit 0, the bot can only move 12 to 13, which makes 10, the default
    /// target of Play. The first loss therefore doesn't depend on what the bot chooses.
    /// </summary>
    private readonly MatchScreen _screen = new() { Layout = [1, 0, 0, 0, 0, 1, 4, 0, 0, 0, 0, 0, 1, 9] };
    private PlayerProfile _player = null!;

    /// <summary>
    /// xUnit creates a new instance for each test, so each one gets its own game with an empty data
    /// folder. The profile is loaded here so that _player is set before the test body runs.
    /// </summary>
    public KeepPlayingTests() => _screen.Host.Run(async () => _player = await _screen.Get<PlayerProfileLoader>().Initialize());

    private UIService Ui => _screen.Get<UIService>();
    /// <summary>
    /// Read from the service at each use, so that waits can poll it. It's null until a loss brings
    /// an offer, and again once the offer is accepted, rejected or dropped with the match.
    /// </summary>
    private KeepPlayingOffer? Offer => _screen.Get<IKeepPlayingService>().Offer;
    private IWalletDataProvider Wallet => _screen.Get<IWalletDataProvider>();

    public void Dispose() => _screen.Dispose();

    /// <summary>
    /// Goes through three losses in one match: the first continues for free, the second costs 15
    /// gems and adds a boost, and the third is given up, which ends the match.
    /// </summary>
    [Fact]
    public void Continuing_a_lost_match_is_free_once_then_costs_gems_but_adds_a_boost()
    {
        _screen.GiveItems("boost_swap_item", 1);
        _screen.Get<SaveGameManager>().MainSagaProgression.NextLevel = 40;
        Lose();
        Assert.Equal(InGameSpendMethod.Free, Offer!.Spend.Method);
        Assert.Equal(10, Offer.Round.Target);
        Assert.Equal(11, Offer.NewTarget);
        Assert.Equal(20, Offer.Stones);
        // Neither going back nor tapping the pause button may dismiss the offer or pause the game
        // beneath it.
        var pause = _screen.Host.Stage.Scenes.FindFirst<Pause>()!;
        _screen.Host.Stage.Input.GoBack();
        _screen.Host.Tap(pause.Node);
        _screen.Host.Run(1);
        Assert.Equal(PopupMenu.KeepPlaying, Ui.CurrentPopup);
        Assert.False(pause.IsPaused);
        // Moves only shift stones between slots, so the total grows by exactly the sum of
        // AddedStones. Here 2 stones are left in the player's pits, with 4 and 10 in the stores.
        // These 16 become 36 by the next offer.
        var stonesBefore = _screen.Board.Slots.Sum(static slot => slot.StoneCount);
        Tap<PriceButton>();
        LoseAgain();
        Assert.Equal(stonesBefore + 20, _screen.Board.Slots.Sum(static slot => slot.StoneCount));

        // A player with too few gems can get more and then returns to the offer.
        Assert.Equal(InGameSpendMethod.Currency, Offer!.Spend.Method);
        Assert.Equal(15, Offer.Spend.CurrencyAmount.IntValue);
        Assert.Equal("boost_swap", Offer.Boost?.ID);
        // With an empty wallet, the price button opens the gem shop instead of accepting the
        // offer.
        Wallet.TrySubtractDeferred(WalletConst.GemID, Wallet.GetAmount(WalletConst.GemID));
        Tap<PriceButton>();
        _screen.Await(() => Ui.CurrentPopup == PopupMenu.GemsPurchasePopup);
        Wallet.AddAmountDeferred(WalletConst.GemID, 20);
        _screen.Host.Run(1);
        _screen.Host.Stage.Input.GoBack();
        AwaitPopup();
        Tap<PriceButton>();
        _screen.Await(() => Offer == null);
        // After a double click or a change of mind, the first choice counts.
        _ = _screen.Get<IKeepPlayingService>().BuyKeepPlaying();
        _screen.Get<IKeepPlayingService>().GiveUp();
        // 20 gems minus the price of 15. A second charge or a late rejection would show up here or
        // in the next round.
        Assert.Equal(5, Wallet.GetAmount(WalletConst.GemID));
        // One item was given at the start and one came with the offer. The match inventory checked
        // below began at 0, because Play passes no boosts, so it holds just the one from the
        // offer.
        Assert.Equal(2, _player.MultiWareInventory.MultiItems.Find(static item => item.Ware?.ID == "boost_swap_item").Amount);
        Assert.Equal(1, _screen.Core.LastGameMatchData!.MatchParameters.PlayerMatchInventory!.CountOf(BoostType.Swap));

        LoseAgain();
        Tap<SideButton>();
        _screen.Await(() => _screen.Core.LastGameMatchData!.IsMatchCompleted() && Ui.CurrentPopup == PopupMenu.None);
    }

    [Fact]
    public void Players_who_continue_are_only_offered_boosts_they_brought_into_the_match()
    {
        _screen.GiveItems("boost_swap_item", 1);
        _screen.GiveItems("boost_incinerate_item", 1);
        _screen.Get<SaveGameManager>().MainSagaProgression.NextLevel = 40;
        Lose();
        // Play passes 0 boosts, which still gives each kind an entry in the match inventory. A
        // missing entry, not a count of 0, is what marks a boost as not brought along. The entry
        // has to go before the second loss, whose offer includes the boost.
        _screen.Core.LastGameMatchData!.MatchParameters.PlayerMatchInventory!.Items!.RemoveAll(static item => item.Id == BoostType.Swap);
        Tap<PriceButton>();
        LoseAgain();
        Assert.Equal("boost_incinerate", Offer!.Boost?.ID);
    }

    [Fact]
    public void An_advert_pays_for_continuing_a_match_only_if_watched_to_the_end()
    {
        // With the free continue used up in advance and adverts running, the first loss costs an
        // advert. Both steps must precede Lose, which brings up the offer with its price.
        _player.IncreaseKeepPlayingCount();
        _screen.Get<AdManager>().BeginNow();
        var answers = _screen.Get<StandInAnswers>();
        Lose();
        Assert.Equal(InGameSpendMethod.Ad, Offer!.Spend.Method);
        answers.Advert = AdOutcome.Skipped;
        Tap<PriceButton>();
        _screen.Host.Run(2);
        Assert.NotNull(Offer);
        Assert.Equal(PopupMenu.KeepPlaying, Ui.CurrentPopup);

        answers.Advert = AdOutcome.Completed;
        _screen.Await(() => _screen.Get<IKeepPlayingService>().Pause == TimeSpan.Zero);
        Tap<PriceButton>();
        // Offer also becomes null after a rejection, so the test looks for the move that says the
        // player continued.
        _screen.Await(() => _screen.ShownMoves.Exists(static move => move.MovePlayed.MoveData is KeepPlayingMoveData { KeepPlaying: true })
            && Ui.CurrentPopup == PopupMenu.None);
    }

    /// <summary>
    /// The taps are only .3 seconds apart, so the popup gets no quiet moment. After the rest that
    /// AwaitPopup grants, one tap on the same button does reject the offer, so using that wait here
    /// would defeat the test.
    /// </summary>
    [Fact]
    public void A_player_who_keeps_tapping_does_not_reject_the_offer_to_continue()
    {
        Play();
        _screen.Await(() => Offer != null);
        var popup = _screen.Popup<KeepPlayingPopup>();
        for (var taps = 0; taps < 8; taps++)
        {
            // Try two pits in turn. The button appears over one of them.
            if (taps % 2 == 0) _screen.Host.Tap(0, 300);
            else if (popup.Node.GetBelow<SideButton>() is { } giveUp) _screen.Host.Tap(giveUp.Node);
            _screen.Host.Run(.3f);
        }
        Assert.NotNull(Offer);
    }

    /// <summary>A player without gems can buy a bundle to continue. Its chest is shown above the button that gives up.</summary>
    [Theory]
    [InlineData(.3f)]
    [InlineData(1.4f)]
    public void One_tap_too_many_on_a_chest_does_not_reject_the_offer_to_continue(float interval)
    {
        _screen.Get<SaveGameManager>().MainSagaProgression.NextLevel = 40;
        var shop = new ShopTour(_screen);
        (shop.Answers.HasTestStore, shop.Answers.Store) = (true, StoreAnswer.Buy);
        _screen.Host.Run(() => Task.WhenAll(_screen.Get<IIAPService>().Initialize(), _screen.Get<StoreChests>().Initialize()));
        Lose();
        // The first continue is free. Only the second one asks for gems and, with an empty wallet,
        // leads to the shop.
        Tap<PriceButton>();
        LoseAgain();
        Wallet.TrySubtractDeferred(WalletConst.GemID, Wallet.GetAmount(WalletConst.GemID));
        Tap<PriceButton>();
        _screen.AwaitPopup<GemsPurchasePopup>(PopupMenu.GemsPurchasePopup);
        _screen.Tap<GemsPurchasePopup, PriceButton>();
        // While the chest opens, the offer appears again behind it.
        SideButton? giveUp = null;
        shop.AwaitPaid(() => (giveUp = _screen.Popup<KeepPlayingPopup>().Node.GetBelow<SideButton>()) != null);
        shop.OpenChest(giveUp!.Node, interval);
        // OpenChest was given the same node, so this tap hits the same place once more.
        _screen.Host.Tap(giveUp.Node);
        _screen.Host.Run(1);
        Assert.NotNull(Offer);
    }

    [Fact]
    public void Players_can_continue_with_a_second_tap_if_the_first_one_was_too_early()
    {
        Play();
        var popup = _screen.Popup<KeepPlayingPopup>();
        // Waits only until the popup shows. AwaitPopup would also wait until it accepts input and
        // then 1.1 seconds longer, so the first tap below could no longer be too early.
        _screen.Await(() => popup.IsShowing);
        // The player has just tapped a pit.
        _screen.Host.Tap(0, 300);
        for (var taps = 0; taps < 2; taps++)
        {
            _screen.Host.Run(.3f);
            _screen.Host.Tap(popup.Node.GetBelow<PriceButton>()!.Node);
        }
        _screen.Await(() => Offer == null);
    }

    [Fact]
    public void The_ribbon_of_the_winner_disappears_even_if_the_player_continues_before_it_appears()
    {
        Lose();
        Tap<PriceButton>();
        _screen.Await(() => _screen.ShownMoves.Exists(static move => move.MovePlayed.MoveData is KeepPlayingMoveData));
        _screen.Host.Run(.1f);
        // The ribbon counts as gone when the animator of the board is back in its idle state.
        Assert.Equal(BoardSkin.IdleState, _screen.Skin.Animator.CurrentState);
    }

    /// <summary>Losing the first of three rounds doesn't lose the match.</summary>
    [Fact]
    public void The_offer_to_continue_states_whether_rejecting_it_loses_the_match()
    {
        // Giving up the first round puts the bot ahead 1 to 0. Losing the second gives it two of
        // three rounds, so only that offer decides the match. Each round starts from the same
        // layout, which leaves the bot one stone short again.
        Play(rounds: 3);
        AwaitPopup();
        Assert.False(Offer!.Round.LosesMatch);
        Tap<SideButton>();
        LoseAgain();
        Assert.True(Offer!.Round.LosesMatch);
    }

    /// <summary>
    /// Both cases end on the same board, with 4 stones in the player's store and 10 in the bot's. A
    /// target of 10 is reached by the bot. A target of 20 is not, but the bot's pits are empty
    /// after its last move, which ends the round. The 2 stones in the player's pits don't count
    /// towards the 4.
    /// </summary>
    [Theory]
    [InlineData(10, "It's 4 to 10")]
    [InlineData(20, "A side ran empty: 10 beats 4")]
    public void The_offer_to_continue_explains_a_loss_before_anybody_has_reached_the_target(int target, string reason)
    {
        Play(target: target);
        AwaitPopup();
        Assert.Contains(_screen.Popup<KeepPlayingPopup>().Node.AllBelow<Label>(), label => label.Text == reason);
    }

    [Fact]
    public void Leaving_the_match_closes_the_offer_to_continue()
    {
        Lose();
        _screen.Get<ISignalService>().Emit(new AbortMatchSignal { SourceView = "Pause", PlayerId = MatchScreen.Me });
        _screen.Await(() => Offer == null && Ui.CurrentPopup == PopupMenu.None);
    }

    /// <summary>
    /// Three layers are stacked here: the offer, the legal page above it and the quit confirmation
    /// on top. An answer or a step back may remove only the topmost one.
    /// </summary>
    [Fact]
    public void The_quit_confirmation_covers_open_popups_without_closing_them()
    {
        Lose();
        var stage = _screen.Host.Stage;
        LegalPages.Show(0);
        _screen.Host.Run(1);
        stage.Close();
        _screen.Host.Run(1);
        var pause = stage.Scenes.FindFirst<Pause>()!;
        Answer("PLAY ON");
        Assert.False(stage.IsQuitting);
        Assert.False(pause.IsPaused);
        Assert.True(Dialog.IsOpen);
        Assert.Equal(PopupMenu.KeepPlaying, Ui.CurrentPopup);
        stage.Input.GoBack();
        _screen.Host.Run(1);
        Assert.False(Dialog.IsOpen);
        Assert.Equal(PopupMenu.KeepPlaying, Ui.CurrentPopup);

        stage.Close();
        _screen.Host.Run(1);
        // Going back declines to quit, just like PLAY ON, and the next attempt to close asks
        // again.
        stage.Input.GoBack();
        _screen.Host.Run(1);
        Assert.False(pause.IsPaused);
        stage.Close();
        _screen.Host.Run(1);
        Answer("QUIT");
        Assert.True(stage.IsQuitting);
        Assert.True(_screen.Core.LastGameMatchData!.IsMatchCompleted());

        void Answer(string text)
        {
            _screen.Host.Tap(pause.Node.AllBelow<Label>().First(label => label.Text == text && label.Node.ActiveInTree).Node);
            _screen.Host.Run(1);
        }
    }

    [Fact]
    public void A_lost_match_ends_immediately_if_there_is_no_offer_to_continue()
    {
        // The table is a shared instance. Its items are put back in the finally block even if an
        // assertion fails, or later tests in the same process would get no offers.
        var offers = SagaEndGameOfferConfig.Instance.EndGameOfferItems;
        var table = SagaEndGameOfferConfig.Instance;
        table.EndGameOfferItems = [];
        try
        {
            Play();
            _screen.Await(() => _screen.Core.LastGameMatchData!.IsMatchCompleted());
            Assert.Equal(PopupMenu.None, Ui.CurrentPopup);
        }
        finally
        {
            table.EndGameOfferItems = offers;
        }
    }

    private void Lose()
    {
        Play();
        AwaitPopup();
    }

    /// <summary>
    /// Returns right after the tap, before the bot has answered, so callers must wait for the offer
    /// or the popup themselves.
    /// </summary>
    private void Play(int rounds = 1, int target = 10)
    {
        // Continuing raises the target from 10 to 11, so a bot with 10 stones lacks one again.
        _screen.Start(
            playerBoosts: 0, opponentBoosts: 0, target: target, rounds: rounds,
            modifiers: new KeepPlayingModifier { AddStonesLayout = new CustomBoardLayout(AddedStones), TargetIncrements = [1] });
        _screen.Await(() => _screen.IsMyTurn && !_screen.Core.AreListenersBusy());
        _screen.Tap(0);
    }

    /// <summary>Makes valid moves until the bot gets the one stone that it needs.</summary>
    private void LoseAgain()
    {
        // The previous offer must be gone first, or the wait below would end on it at once.
        _screen.Await(() => Offer == null);
        _screen.Await(() =>
        {
            // The polled condition also plays. It taps only on the player's turn and while the
            // board is idle, so no tap is lost during the bot's move or an animation.
            if (Offer == null && _screen.IsMyTurn && !_screen.Core.AreListenersBusy())
                _screen.Tap(Enumerable.Range(0, 6).First(slot => _screen.Board.Slots[slot].StoneCount > 0));
            return Offer != null;
        });
        AwaitPopup();
    }

    /// <summary>
    /// Adds half a second to the .6 that MatchScreen waits once the popup accepts input, so that
    /// the next tap isn't taken for a hasty one.
    /// </summary>
    private void AwaitPopup()
    {
        _screen.AwaitPopup<KeepPlayingPopup>(PopupMenu.KeepPlaying);
        _screen.Host.Run(.5f);
    }

    private void Tap<T>() where T : Stagelet => _screen.Tap<KeepPlayingPopup, T>();
}
