using Stagix;
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Core.Utilities;
using Varnolo.Economy.Ads;
using Varnolo.Economy.Offers;
using Varnolo.Economy.Rewards;
using Varnolo.Economy.Spends;
using Varnolo.Economy.StandIns;
using Varnolo.Players.Wallets;

namespace Varnolo.Tests.Economy;

public class AdvertTests
{
    private const string Gems = AdManager.PlacementIDs.RewardedGems, Life = AdManager.PlacementIDs.RewardedLives,
        Revival = AdManager.PlacementIDs.RewardedEndGameRevival;

    [Fact]
    public void An_advert_ends_in_one_way_and_only_who_asked_for_it_is_paid()
    {
        using var run = Start();
        var ads = run.Get<AdManager>();
        var answers = run.Get<StandInAnswers>();
        foreach (var outcome in new[] { AdOutcome.Skipped, AdOutcome.Failed, AdOutcome.Completed, AdOutcome.NoneAvailable })
        {
            answers.Advert = outcome;
            Assert.Equal(outcome, Show(run, Revival));
        }
        Assert.Equal(1, run.Save.InterstitialAdsData.RewardedAdShownCount);

        answers.Advert = AdOutcome.Skipped;
        var option = new InventoryPurchase { PurchaseType = InventoryPurchase.ForAd, InventoryAmount = 5 };
        Assert.False(Take(run, option));
        answers.Advert = AdOutcome.Completed;
        Assert.Equal(AdOutcome.Completed, Show(run, Revival));
        Assert.Equal(0, run.Wallet.GetAmount(WalletConst.GemID));
    }

    [Fact]
    public void Adverts_that_pay_gems_keep_their_distance_unless_they_paid_nothing()
    {
        using var run = Start();
        var ads = run.Get<AdManager>();
        var answers = run.Get<StandInAnswers>();
        foreach (var outcome in new[] { AdOutcome.Failed, AdOutcome.Skipped, AdOutcome.Completed })
        {
            answers.Advert = outcome;
            Assert.Equal(outcome, Show(run, Gems));
        }
        Assert.Equal((AdOutcome.NoneAvailable, AdOutcome.Completed), (Show(run, Gems), Show(run, Revival)));
        Assert.InRange(ads.GetPause(Gems).TotalSeconds, 100, 120);
        Assert.Equal((AdOutcome.Completed, AdOutcome.NoneAvailable), (Show(run, Life), Show(run, Life)));
        // Whoever has taken a single life may want them endless.
        Assert.Equal(AdOutcome.Completed, Show(run, AdManager.PlacementIDs.RewardedInfiniteLives));
        // As while the window is minimised.
        run.Host.Stage.Clock.Scale = 0;
        run.Host.Run(121f);
        Assert.Equal(AdOutcome.Completed, Show(run, Gems));
    }

    [Fact]
    public void Whose_clock_was_ahead_when_he_opened_the_free_chest_has_the_next_one_in_time_however_often_he_comes()
    {
        const int hour = 3600;
        var clock = new TestClock();
        var preferences = new Stageprefs();
        Begin().Start(4 * hour);
        clock.Now -= TimeSpan.FromDays(100);
        for (var hours = 0; hours < 4; hours++, clock.Now += TimeSpan.FromSeconds(hour)) Assert.True(Begin().IsOnCooldown);
        Assert.False(Begin().IsOnCooldown);

        AdCounterService Begin()
        {
            var services = new ServiceRegistry();
            var chest = new AdCounterService(preferences);
            services.RegisterService<IStagixHooksProvider>(new StagixHooksService());
            services.RegisterService(new PersistentTimeCounterManager(clock));
            services.RegisterService(chest);
            services.ResolveServiceDependencies(null);
            Assert.True(chest.Initialize().IsCompletedSuccessfully);
            return chest;
        }
    }

    [Fact]
    public void A_spend_of_three_adverts_is_paid_with_the_third_and_begins_anew()
    {
        using var run = Start();
        run.Get<StandInAnswers>().Advert = AdOutcome.Completed;
        var spends = run.Get<IInGameSpendService>();
        var spend = InGameSpend.Ads(3);
        foreach (var (isPaid, left) in new[] { (false, 2), (false, 1), (true, 3), (false, 2) })
        {
            var result = default(InGameSpendResult);
            run.Host.Run(async () => result = await spends.Spend(spend, Revival));
            Assert.Equal((isPaid, left), (result.Success, spends.GetRemainingAdsToWatch(spend)));
        }
    }

    [Fact]
    public void Between_matches_nothing_shows_before_its_time_or_to_who_has_paid()
    {
        var clock = new TestClock();
        using var run = Start();
        var control = new InterstitialControl(clock);
        run.Get<InterstitialAds>().BeginNow();
        control.ResolveDependencies(run.Resolver);
        run.Host.Run(control.Initialize);
        run.Get<StandInAnswers>().Advert = AdOutcome.Completed;
        run.Save.MainSagaProgression.NextLevel = 50;

        Assert.False(End());
        clock.Now += TimeSpan.FromSeconds(301);
        Assert.True(End());
        Assert.False(End(), "the next one comes later");
        run.Host.Run(181f);
        run.Save.InterstitialNoAdsData.StartBlocking(DateTime.UtcNow, 7);
        Assert.False(End());
        run.Save.InterstitialNoAdsData.StartBlocking(DateTime.UtcNow.AddDays(-8), 7);
        Assert.True(End());

        bool End()
        {
            var isShown = false;
            run.Host.Run(async () => isShown = await control.PvEMatchEnded());
            return isShown;
        }
    }

    [Fact]
    public void A_clock_that_was_ahead_takes_no_days_without_adverts_away()
    {
        using var run = Start();
        var blocker = run.Get<InterstitialAdsBlockerControl>();
        run.Save.InterstitialNoAdsData.StartBlocking(DateTime.UtcNow, 7);
        try
        {
            GameClock.Shift = TimeSpan.FromDays(8);
            Assert.False(blocker.HasPurchasedOffer);
        }
        finally
        {
            GameClock.Shift = default;
        }
        Assert.True(blocker.HasPurchasedOffer);
    }

    [Theory]
    [InlineData(30, 30, "59d 23h")]
    // An earlier version of the game has left it to the table how many there were.
    [InlineData(0, 30, "59d 23h")]
    [InlineData(365, 30, "Forever")]
    public void Days_without_adverts_that_are_paid_late_take_nothing_from_those_that_run(int running, int late, string left)
    {
        using var run = Start();
        foreach (var days in new[] { running, late }) run.Get<RewardGranter>().AssignReward(new(RewardItemType.NoAds, RewardItemType.NoAds, days, "legendary"));
        Assert.Equal(left, run.Get<InterstitialAdsBlockerControl>().GetNoAdsOfferTimeRemaining());
    }

    [Fact]
    public void In_the_older_flow_every_advert_keeps_the_next_one_between_matches_away()
    {
        var clock = new TestClock();
        using var run = Start();
        var flow = run.Get<IFeaturesConfigProvider>().Data.FeaturesFlags.Find(static flag => flag.Id == "postRewardAdFlow")!;
        flow.Enabled = false;
        var control = new InterstitialControl(clock);
        control.ResolveDependencies(run.Resolver);
        run.Host.Run(control.Initialize);
        run.Get<StandInAnswers>().Advert = AdOutcome.Completed;
        run.Save.MainSagaProgression.NextLevel = 50;
        clock.Now += TimeSpan.FromDays(1);
        Assert.True(control.CanSeeAds);
        Show(run, Revival);
        Assert.False(control.CanSeeAds);
        clock.Now += TimeSpan.FromSeconds(run.Get<IAdPlacementService>().GetInterstitialCooldownValue());
        Assert.True(control.CanSeeAds);
        flow.Enabled = true;
    }

    private static GameRun Start()
    {
        var run = new GameRun();
        run.Get<AdManager>().BeginNow();
        run.Host.Run(run.Get<IAdPlacementService>().Initialize);
        return run;
    }

    private static AdOutcome Show(GameRun run, string placement)
    {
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
}
