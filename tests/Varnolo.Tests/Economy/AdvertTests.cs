/*
 * Checks what adverts pay, how long they pause, how they are counted and how paid removal blocks
 * them. Most tests get a running game from Start, set the outcome of the next advert in
 * StandInAnswers and call Show or Take, which run the asynchronous call to its end on the host.
 * Two tests use AdService directly, with FailingNetwork behind it and a clock that they move
 * themselves. Time comes from several sources, namely the frames of the host, TestClock, StageTime
 * and GameClock.Shift, and each test has to move the one that its subject reads.
 */
using Stagix;
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Core.Utilities;
using Varnolo.Debug.Cheats;
using Varnolo.Debug.Visits;
using Varnolo.Economy.Ads;
using Varnolo.Economy.Offers;
using Varnolo.Economy.Rewards;
using Varnolo.Economy.Spends;
using Varnolo.Economy.StandIns;
using Varnolo.LiveOps;
using Varnolo.Match.Session;
using Varnolo.Match.Session.Games;
using Varnolo.Online;
using Varnolo.Players.Mercantile;
using Varnolo.Players.Profiles;
using Varnolo.Players.SaveGame;
using Varnolo.Players.Wallets;
using Varnolo.Settings.Device;
using Varnolo.Tracking;
using Varnolo.Ui.Navigation;
using AdType = Varnolo.Economy.Ads.AdType;

namespace Varnolo.Tests.Economy;

public class AdvertTests
{
    /// <summary>
    /// Completed adverts for Gems and Life are followed by a cooldown, while Revival can be shown
    /// again at once. Tests that aren't about these cooldowns therefore use Revival.
    /// </summary>
    private const string Gems = AdManager.PlacementIDs.RewardedGems, Life = AdManager.PlacementIDs.RewardedLives,
        Revival = AdManager.PlacementIDs.RewardedEndGameRevival;

    [Fact]
    public void A_skipped_advert_pays_nothing_even_if_the_next_one_is_watched()
    {
        using var run = Start();
        var answers = run.Get<StandInAnswers>();
        // Each outcome of the network has to reach the caller unchanged, including one that
        // follows a completed advert.
        foreach (var outcome in new[] { AdOutcome.Skipped, AdOutcome.Failed, AdOutcome.Completed, AdOutcome.NoneAvailable })
        {
            answers.Advert = outcome;
            Assert.Equal(outcome, Show(run, Revival));
        }
        // Of the four outcomes, the completed one is counted, but not the skipped one.
        Assert.Equal(1, run.Save.InterstitialAdsData.RewardedAdShownCount);

        answers.Advert = AdOutcome.Skipped;
        // The skipped advert was to pay 5 gems. If that purchase stayed pending, the completed
        // advert for a revival would pay it, and the balance below would be 5 rather than 0.
        var option = new InventoryPurchase { PurchaseType = InventoryPurchase.ForAd, InventoryAmount = 5 };
        Assert.False(Take(run, option));
        answers.Advert = AdOutcome.Completed;
        Assert.Equal(AdOutcome.Completed, Show(run, Revival));
        Assert.Equal(0, run.Gems);
    }

    [Fact]
    public void Adverts_for_gems_have_a_cooldown_only_after_paying_out()
    {
        using var run = Start();
        var ads = run.Get<AdManager>();
        var answers = run.Get<StandInAnswers>();
        // The order matters: a failed and a skipped advert come first, so a cooldown started by
        // either would turn the next outcome into NoneAvailable.
        foreach (var outcome in new[] { AdOutcome.Failed, AdOutcome.Skipped, AdOutcome.Completed })
        {
            answers.Advert = outcome;
            Assert.Equal(outcome, Show(run, Gems));
        }
        // The network would still answer with Completed, so this refusal comes from the cooldown.
        Assert.Equal(AdOutcome.NoneAvailable, Show(run, Gems));
        Assert.Equal(AdOutcome.Completed, Show(run, Revival));
        // The pause is at most 120 seconds, and the lower bound leaves room for the time that has
        // passed since the advert. The run of 121 seconds further down is just long enough to end
        // it.
        Assert.InRange(ads.GetPause(Gems).TotalSeconds, 100, 120);
        Assert.Equal(AdOutcome.Completed, Show(run, Life));
        Assert.Equal(AdOutcome.NoneAvailable, Show(run, Life));
        // The cooldown of adverts for a single life doesn't apply to those for infinite lives.
        Assert.Equal(AdOutcome.Completed, Show(run, AdManager.PlacementIDs.RewardedInfiniteLives));
        // Game time stands still, as it does while the window is minimised.
        run.Host.Stage.Clock.Scale = 0;
        run.Host.Run(121f);
        Assert.Equal(AdOutcome.Completed, Show(run, Gems));
    }

    [Fact]
    public async Task Neither_adverts_nor_the_game_stop_if_the_network_fails()
    {
        // Moves forward only in WaitUntil, by one second per check, so retries and time limits
        // pass without real waiting.
        var clock = new StageTime(DateTimeOffset.UnixEpoch);
        var network = new FailingNetwork();
        var adverts = new AdService(network, AdType.Interstitial, onLoaded: static () => { }, clock);
        adverts.PreloadAd();
        // Gets past two failures: the first Load throws and the second never answers, so the
        // service has to give up on it by itself. The third one succeeds.
        await WaitUntil(() => adverts.IsAdAvailable);
        // Takes the loaded advert away without showing it. The service must notice this and load
        // another one.
        network.HasAdvert = false;
        await WaitUntil(() => adverts.IsAdAvailable);
        // Not awaited here, because the network never ends an interstitial and the clock would
        // stand still. WaitUntil moves it until the service gives up and reports Failed.
        var advert = adverts.ShowAd(InterstitialControl.PVE_POST_GAME);
        await WaitUntil(() => advert.IsCompleted);
        Assert.Equal(AdOutcome.Failed, await advert);
        await WaitUntil(() => adverts.IsAdAvailable);

        Task WaitUntil(Func<bool> condition) => Wait.Until(
            () =>
            {
                clock.Advance(1);
                return condition();
            },
            TestContext.Current.CancellationToken);
    }

    [Fact]
    public async Task A_watched_advert_pays_even_if_the_network_fails_right_after_it()
    {
        var clock = new StageTime(DateTimeOffset.UnixEpoch);
        // An advert is ready from the start, so Load isn't needed. Showing it breaks the network,
        // and from then on IsReady throws.
        var adverts = new AdService(new FailingNetwork { HasAdvert = true }, AdType.Rewarded, onLoaded: static () => { }, clock);
        Assert.Equal(AdOutcome.Completed, await adverts.ShowAd(Gems));
        // The results screen asks for this when the player leaves it.
        Assert.False(adverts.IsAdAvailable);
    }

    [Fact]
    public void A_clock_that_was_ahead_does_not_delay_the_next_free_chest()
    {
        const int hour = 3600;
        var clock = new TestClock();
        var preferences = new Stageprefs();
        // Sets a cooldown of four hours while the clock is 100 days ahead of the time that
        // follows. Taken literally, the stored end would then be 100 days and 4 hours away.
        Restart().Start(4 * hour);
        clock.Now -= TimeSpan.FromDays(100);
        // Checks at 0, 1, 2 and 3 hours after the clock was set back, with a restart each time.
        // The cooldown has to last these four hours, no less and no more, so it is over at the
        // check after the loop.
        for (var hours = 0; hours < 4; hours++, clock.Now += TimeSpan.FromSeconds(hour)) Assert.True(Restart().IsOnCooldown);
        Assert.False(Restart().IsOnCooldown);

        // Builds all services anew and shares just the preferences and the clock, so a cooldown
        // survives only if it was stored. Services are registered first, then resolved, then
        // initialised, because the counter needs the others by then.
        AdCounterService Restart()
        {
            var services = new ServiceRegistry();
            var counter = new AdCounterService(preferences);
            services.RegisterService<IStagixHooksProvider>(new StagixHooksService());
            services.RegisterService(new PersistentTimeCounterManager(clock));
            services.RegisterService(counter);
            services.ResolveServiceDependencies(null);
            Assert.True(counter.Initialize().IsCompletedSuccessfully);
            return counter;
        }
    }

    [Fact]
    public void A_price_of_three_adverts_is_paid_with_the_third_one()
    {
        using var run = Start();
        run.Get<StandInAnswers>().Advert = AdOutcome.Completed;
        var spends = run.Get<IInGameSpendService>();
        var spend = InGameSpend.Ads(3);
        // The third advert pays the price and resets the remaining number to 3. The fourth already
        // belongs to the next purchase, so it leaves 2 and pays nothing.
        foreach (var (isPaid, remaining) in new[] { (false, 2), (false, 1), (true, 3), (false, 2) })
        {
            var result = default(InGameSpendResult);
            run.Host.Run(async () => result = await spends.Spend(spend, Revival));
            Assert.Equal(isPaid, result.Success);
            Assert.Equal(remaining, spends.GetRemainingAdsToWatch(spend));
        }
    }

    [Fact]
    public void Interstitial_adverts_respect_their_cooldown_and_paid_removal()
    {
        var clock = new TestClock();
        using var run = Start();
        // Created by the test instead of taken from the game, so that it reads the TestClock. It
        // therefore has to be resolved and initialised by hand.
        var control = new InterstitialControl(clock);
        run.Get<InterstitialAds>().BeginNow();
        control.ResolveDependencies(run.Resolver);
        run.Host.Run(control.Initialize);
        run.Get<StandInAnswers>().Advert = AdOutcome.Completed;
        run.Save.MainSagaProgression.NextLevel = 50;

        // No advert is shown right after the start. The first one becomes possible when the clock
        // has moved on by 301 seconds.
        Assert.False(EndMatch());
        clock.Now += TimeSpan.FromSeconds(301);
        Assert.True(EndMatch());
        Assert.False(EndMatch(), "The next advert did not wait for the cooldown");
        // These seconds pass on the host and not on the TestClock. They end the pause after the
        // last advert, so the refusal below is due to the paid removal alone: the same call
        // succeeds once the removal has run out.
        run.Host.Run(181f);
        run.Save.InterstitialNoAdsData.StartBlocking(DateTime.UtcNow, 7);
        Assert.False(EndMatch());
        // Seven days that began eight days ago ended yesterday.
        run.Save.InterstitialNoAdsData.StartBlocking(DateTime.UtcNow.AddDays(-8), 7);
        Assert.True(EndMatch());

        bool EndMatch()
        {
            var isShown = false;
            run.Host.Run(async () => isShown = await control.ShowAfterLevel());
            return isShown;
        }
    }

    [Fact]
    public void An_interstitial_counts_even_if_the_player_skips_it()
    {
        using var run = Start();
        var interstitials = run.Get<InterstitialAds>();
        interstitials.BeginNow();
        // The failed advert isn't counted and the skipped one is, which makes 1. Rewarded adverts
        // differ, as they aren't counted when skipped.
        foreach (var outcome in new[] { AdOutcome.Failed, AdOutcome.Skipped })
        {
            run.Get<StandInAnswers>().Advert = outcome;
            run.Host.Run(() => interstitials.Show(InterstitialControl.PVE_POST_GAME));
        }
        Assert.Equal(1, run.Save.InterstitialAdsData.InterstitialAdShownCount);
    }

    [Fact]
    public void Reports_of_adverts_contain_the_ad_unit_from_the_config_table()
    {
        using var run = Start();
        run.Host.Run(run.Get<DeviceService>().Initialize);
        run.Get<StandInAnswers>().Advert = AdOutcome.Completed;
        string? adUnit = null;
        // Subscribed before the advert is shown. If no revenue is reported, adUnit stays null and
        // the assertion fails.
        run.Get<IAdNetwork>().RevenuePaid += revenue => adUnit = revenue.AdUnitId;
        Show(run, Revival);
        Assert.Equal("rewarded", adUnit);
    }

    [Fact]
    public void A_clock_that_was_ahead_does_not_shorten_paid_advert_removal()
    {
        using var run = Start();
        var blocker = run.Get<InterstitialAdsBlockerControl>();
        run.Save.InterstitialNoAdsData.StartBlocking(DateTime.UtcNow, 7);
        try
        {
            // Eight days ahead is beyond the seven paid days, so adverts are allowed for now.
            // Asking in this state must not delete the purchase, because the block has to be back
            // when the clock is right again.
            GameClock.Shift = TimeSpan.FromDays(8);
            Assert.False(blocker.AreAdvertsBlocked);
        }
        finally
        {
            // The shift is static and would move the time of other tests, so it is reset even if
            // the assertion fails.
            GameClock.Shift = default;
        }
        Assert.True(blocker.AreAdvertsBlocked);
    }

    [Fact]
    public void A_clock_that_was_behind_does_not_shorten_paid_advert_removal()
    {
        using var run = Start();
        var (clock, networkClock) = (new TestClock(), new TestClock());
        var blocker = new InterstitialAdsBlockerControl(clock);
        // The dependencies are listed by hand to give the TimeService a clock of its own. The
        // network time can then be right while the clock of the device is wrong.
        blocker.ResolveDependencies(new Dictionary<Type, IService?>
        {
            [typeof(SaveGameManager)] = run.Save,
            [typeof(InterstitialAds)] = run.Get<InterstitialAds>(),
            [typeof(UIService)] = run.Get<UIService>(),
            [typeof(INoAdsConfigProvider)] = run.Get<INoAdsConfigProvider>(),
            [typeof(TimeService)] = new TimeService(networkClock),
        });
        // The device is 10 days behind when 7 days are bought. Counted from its date, they would
        // have ended 3 days ago by network time.
        clock.Now -= TimeSpan.FromDays(10);
        blocker.AddDays(7);
        foreach (var isBlocked in new[] { true, false })
        {
            // Both clocks agree from here on. After 6 days the removal still holds, and after 12
            // it is over.
            networkClock.Now += TimeSpan.FromDays(6);
            clock.Now = networkClock.Now;
            Assert.Equal(isBlocked, blocker.AreAdvertsBlocked);
        }
    }

    [Fact]
    public void Advert_removal_is_for_sale_again_as_soon_as_the_paid_days_are_over()
    {
        using var run = Start();
        run.Save.InterstitialNoAdsData.SavedFirstWatchedInterstitial();
        run.Save.InterstitialNoAdsData.StartBlocking(DateTime.UtcNow, 7);
        Assert.False(IsForSale());
        run.Save.InterstitialNoAdsData.StartBlocking(DateTime.UtcNow.AddDays(-8), 7);
        Assert.True(IsForSale());

        // Asks the event kind afresh on each call, so the answer follows the saved dates
        // immediately.
        bool IsForSale() => run.Get<LiveEventKinds>().Find(LiveEventType.NoAds)!.IsOpen(new NoAdsOfferData());
    }

    /// <summary>The map reads this date before it opens, so an exception would lock the player out of the game.</summary>
    [Fact]
    public void A_damaged_purchase_date_keeps_adverts_blocked()
    {
        using var run = Start();
        // No DateTime can hold this number, so converting it unchecked would throw.
        run.Save.InterstitialNoAdsData.PurchaseDate = long.MaxValue;
        Assert.True(run.Get<InterstitialAdsBlockerControl>().AreAdvertsBlocked);
    }

    /// <summary>
    /// Three times 20 gems are 60, and MultiplyReward pays the 40 that come on top of the prize
    /// itself. The winner ends with Rank.Two, so starting there is no improvement, and even a
    /// completed advert pays nothing.
    /// </summary>
    [Theory]
    [InlineData(Rank.One, AdOutcome.Completed, 40)]
    [InlineData(Rank.One, AdOutcome.Skipped, 0)]
    [InlineData(Rank.Two, AdOutcome.Completed, 0)]
    public void An_advert_triples_the_gems_for_a_better_result_against_a_character(Rank startRank, AdOutcome advert, int extraGems)
    {
        using var run = Start();
        var multiplier = run.Get<AdRewardMultiplierManager>();
        run.Host.Run(multiplier.Initialize);
        run.Get<StandInAnswers>().Advert = advert;
        var gems = run.Get<IResourceLoadTask<AssetRepository>>().Resource!.GetStageasset<Currency>("jewel")!;
        var win = new GameResults
        {
            StartRank = startRank, Prizes = [new(gems.OfAmount(20))],
            Winner = new() { Profile = run.Player, Rank = Rank.Two }, Losers = [new() { Profile = new NodeCharacterProfile() }],
        };
        run.Host.Run(() => multiplier.MultiplyReward(win, Revival));
        Assert.Equal(extraGems, run.Gems);
    }

    [Theory]
    [InlineData(30, 30, "59d 23h")]
    // An earlier version of the game didn't save the number of days, so it comes from the config table.
    [InlineData(0, 30, "59d 23h")]
    [InlineData(365, 30, "Forever")]
    public void New_advert_free_days_are_added_to_the_remaining_ones(int initialDays, int addedDays, string remaining)
    {
        using var run = Start();
        // Grants the days in two steps, as two purchases would. The second has to extend the
        // first: 30 and 30 make 60 days, shown as "59d 23h" because a moment has already passed.
        // If it replaced the first, about 29 days would remain.
        foreach (var days in new[] { initialDays, addedDays })
            run.Get<RewardGranter>().AssignReward(new(RewardItemType.NoAds, RewardItemType.NoAds, days, "legendary"));
        Assert.Equal(remaining, run.Get<InterstitialAdsBlockerControl>().GetNoAdsOfferTimeRemaining());
    }

    [Fact]
    public void Rewarded_adverts_delay_the_next_interstitial_if_the_post_reward_flow_is_disabled()
    {
        var clock = new TestClock();
        using var run = Start();
        var flow = run.Get<IFeaturesConfigProvider>().Data.FeaturesFlags.Find(static flag => flag.Id == "postRewardAdFlow")!;
        // Changes the flag in the config data itself, which is why the test sets it back at the
        // end.
        flow.Enabled = false;
        var control = new InterstitialControl(clock);
        control.ResolveDependencies(run.Resolver);
        run.Host.Run(control.Initialize);
        run.Get<StandInAnswers>().Advert = AdOutcome.Completed;
        run.Save.MainSagaProgression.NextLevel = 50;
        // Moves the clock past any cooldown from the start, so that the rewarded advert is what
        // changes CanSeeAds.
        clock.Now += TimeSpan.FromDays(1);
        Assert.True(control.CanSeeAds);
        Show(run, Revival);
        Assert.False(control.CanSeeAds);
        // The cooldown comes from the placement service, so the test holds for whatever value is
        // configured.
        clock.Now += TimeSpan.FromSeconds(run.Get<IAdPlacementService>().GetInterstitialCooldownValue());
        Assert.True(control.CanSeeAds);
        flow.Enabled = true;
    }

    /// <summary>
    /// Prepares the adverts before a test uses them: Show relies on the manager having begun and on
    /// the placements being initialised. The caller disposes the run.
    /// </summary>
    private static GameRun Start()
    {
        var run = new GameRun();
        run.Get<AdManager>().BeginNow();
        run.Host.Run(run.Get<IAdPlacementService>().Initialize);
        return run;
    }

    private static AdOutcome Show(GameRun run, string placement)
    {
        // Starts as null so that an advert that doesn't finish isn't mistaken for a real outcome:
        // Value throws in that case.
        AdOutcome? outcome = null;
        run.Host.Run(async () => outcome = await run.Get<AdManager>().Show(placement));
        return outcome!.Value;
    }

    private static bool Take(GameRun run, InventoryPurchase option)
    {
        var isTaken = false;
        run.Host.Run(async () => isTaken = await run.Get<GemsPurchaseService>().Take(option));
        return isTaken;
    }

    /// <summary>
    /// Throws at the first attempt to load an advert, doesn't answer the second, and never reports that an interstitial has ended. Stops working after a
    /// rewarded advert.
    /// </summary>
    private sealed class FailingNetwork() : BaseService(autoInitialize: false), IAdNetwork
    {
        private int _attempts;
        /// <summary>
        /// Set by a rewarded advert, and makes IsReady throw from then on.
        /// </summary>
        private bool _isBroken;

        /// <summary>
        /// The accessors are empty, so handlers are accepted and dropped, and no revenue is
        /// reported.
        /// </summary>
        public event Action<AdRevenue>? RevenuePaid { add { } remove { } }

        public bool HasAdvert { get; set; }

        public Task<bool> Start(string userId) => Task.FromResult(true);

        public Task<bool> Load(AdType type)
        {
            _attempts++;
            // The method isn't async, so the exception comes from the call itself and not from a
            // returned task. Callers have to guard the call as well as the await.
            if (_attempts == 1) throw new IOException();
            if (_attempts == 2) return new TaskCompletionSource<bool>().Task;
            HasAdvert = true;
            return Task.FromResult(true);
        }

        public bool IsReady(AdType type) => _isBroken ? throw new IOException() : HasAdvert;

        public Task<AdOutcome> Show(AdType type, string placement)
        {
            // A shown advert is used up. For rewarded ones the completed outcome is still
            // returned, although the network is broken from here on; other types get a task that
            // never ends.
            HasAdvert = false;
            _isBroken = type == AdType.Rewarded;
            return _isBroken ? Task.FromResult(AdOutcome.Completed) : new TaskCompletionSource<AdOutcome>().Task;
        }

        protected override Task OnInitialize() => Task.CompletedTask;
    }
}
