using Newtonsoft.Json;
using Stagix;
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Economy;
using Varnolo.Economy.Rewards;
using Varnolo.Online;
using Varnolo.Players;
using Varnolo.Players.Prizes;
using Varnolo.Players.Wallets;
using Varnolo.Tests.Players;
using Varnolo.Tests.Tracking;
using Varnolo.Tracking;

namespace Varnolo.Tests.Economy;

public sealed class PrizeTests : IDisposable
{
    private readonly HeadlessHost _host = new();
    private readonly PlayerTable _table = new();
    private readonly Purse _purse = new();
    private readonly PrizeService _prizes = new();

    public PrizeTests()
    {
        _host.Stage.Resources.Add("Data/asset_repository", _table.Assets);
        _host.Stage.Resources.Add("PlayerProfile/Player Profile", _table.Player);
        var registry = new ServiceRegistry();
        registry.RegisterService<ITrackingManager>(new RecordedTracking());
        registry.RegisterService<ILoadingPhaseTrackingManager>(new LoadingPhaseTrackingManager());
        registry.RegisterService<IResourceLoadTask<AssetRepository>>(new ResourceLoadTask<AssetRepository>("Data", "asset_repository"));
        registry.RegisterService<IWalletDataProvider>(_purse.Wallet);
        registry.RegisterService<IPlayerIdProvider>(new Ids());
        registry.RegisterService<ISaveGame>(_table);
        registry.RegisterService<ILives>(_table);
        registry.RegisterService(new CharacterManager());
        registry.RegisterService(new PlayerProfileLoader());
        registry.RegisterService(new VarnoloTrackingServiceManager());
        registry.RegisterService<IPendingRewards>(new Purser(_purse.Wallet));
        registry.RegisterService(_prizes);
        foreach (var service in registry.AllServices.Where(service => service != _purse.Wallet && service is not VarnoloTrackingServiceManager)) service.ResolveDependencies(registry.Resolver);
        _host.Run(_prizes.Initialize);
    }

    [Fact]
    public void Each_thing_goes_where_it_belongs()
    {
        _prizes.Claim(
        [
            Gems(20), new(new CurrencyWallet("coin", 3)), new(_table.Ware("boost_swap_item").OfAmount(2)), new(_table.Ware("Pebble_item")), new(_table.Powerup("boost_swap")),
            Prize.MakeLivesPrize(3).Clone(), Prize.MakeInfiniteLivesPrize(TimeSpan.FromMinutes(5)),
        ]);
        Assert.Equal((20, 3, 0), (_purse.Wallet.GetAmount("gem"), _purse.Wallet.GetAmount("coin"), _purse.Wallet.GetAmount("boost_swap_item")));
        Assert.Equal(2, _table.Player.GetPowerupAmount(_table.Powerup("boost_swap")));
        Assert.True(_table.Player.Inventory.HasWare(_table.Ware("Pebble_item")));
        Assert.Equal((3, 5), (_table.LivesGiven, _table.InfiniteLives.TotalMinutes));
    }

    [Fact]
    public void What_is_unique_is_given_once()
    {
        Prize prize = Gems(20);
        (prize.Unique, prize.UniqueId) = (true, "first");
        _prizes.Claim([prize, prize]);
        Assert.Equal(20, _purse.Wallet.GetAmount("gem"));
        Assert.Empty(_prizes.MixAndFilter([prize]));
        Assert.Single(_prizes.Mix([prize]));
    }

    [Fact]
    public void Amounts_of_one_currency_become_one_prize()
    {
        Prize coins = new(_table.Currency("coin").OfAmount(5)), ware = new(_table.Ware("Pebble_item")), wallet = new(new WalletItem("gem", 1, "currency"));
        var mixed = _prizes.Mix([Gems(10), coins, Gems(20), wallet], [ware]);
        Assert.Equal([wallet, ware], mixed.Take(2));
        Assert.Equal([30, 5], mixed.Skip(2).Select(prize => prize.WalletItem!.Amount));
    }

    [Fact]
    public void A_saved_prize_is_the_same_thing()
    {
        foreach (var prize in (Prize[])[Gems(20), new(_table.Ware("boost_swap_item").OfAmount(2)), new(_table.Ware("Pebble_item")), new(_table.Powerup("boost_swap")), Prize.MakeInfiniteLivesPrize(TimeSpan.FromMinutes(30))])
        {
            prize.SetSource("Chest", "star");
            var restored = JsonConvert.DeserializeObject<PrizeInstance>(JsonConvert.SerializeObject(PrizeInstance.Of(prize)))!.Restore(_table.Assets)!;
            Assert.Equal(
                (prize.ToString(), prize.WalletItem?.Amount, prize.InfiniteLivesDuration, prize.PrizeSourceName),
                (restored.ToString(), restored.WalletItem?.Amount, restored.InfiniteLivesDuration, restored.PrizeSourceName));
        }
        Assert.Null(new PrizeInstance(Prize.Type.Ware, "hat_of_tomorrow", 1, false, null, null, null, null).Restore(_table.Assets));
    }

    public void Dispose() => _host.Dispose();

    private Prize Gems(int amount) => new(_table.Currency("jewel").OfAmount(amount));

    /// <summary>Pays into the purse what it holds, once.</summary>
    private sealed class Purser(IWalletDataProvider wallet) : BaseService(autoInitialize: false), IPendingRewards
    {
        private readonly Dictionary<string, RewardItem[]> _held = [];

        public void Hold(string key, params IEnumerable<RewardItem> rewards) => _held.Add(key, [.. rewards]);
        public string HoldNew(string kind, params IEnumerable<RewardItem> rewards) => throw new NotSupportedException();

        public void Settle(string key)
        {
            foreach (var reward in _held[key]) wallet.AddAmount(new CurrencyWallet(reward.Id, reward.Amount));
        }

        protected override Task OnInitialize() => Task.CompletedTask;
    }

    private sealed class Ids : ValueInitializationService<string>, IPlayerIdProvider
    {
        protected override Task<string> OnInitializationStep() => Task.FromResult("ada");
    }
}
