using System.Numerics;
using Stagix;
using Varnolo.Art;
using Varnolo.Core.Services;
using Varnolo.Economy.Offers;
using Varnolo.Players.SaveGame;
using Varnolo.Players.Wallets;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Results.Chests;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Menus;

/// <summary>The bar above every menu with the player's gems, lives and coins. On the map, the star chest replaces the coins.</summary>
public sealed partial class WalletBarView : View, IView<TopBarState>
{
    private readonly Counter _lives = new(TreasureArt.Heart);
    private readonly CurrencyDisplay _gems = new(WalletConst.GemID, GemArt.Gem), _coins = new(WalletConst.CoinID, TreasureArt.Coin);
    private readonly Stagenode _stars;
    private readonly Flight _flight = new(GemArt.Gem);

    /// <summary>The number of lives and seconds that the bar shows, or null before the first update.</summary>
    private (int Count, int Seconds)? _shownLives;

    [Injected] private partial IWalletDataProvider Wallet { get; }
    [Injected] private partial UIService UIService { get; }
    [Injected] private partial Lives Lives { get; }
    [Injected] private partial StoreChests Chests { get; }

    public WalletBarView()
    {
        var (left, width) = Grid.Column(2, 3);
        _stars = new OrbBarView().Build(Grid.Box(left, Grid.Margin, width, 72));
        var wallet = new Wallet(_gems.Counter, _lives, _coins.Counter).At(Grid.Margin, Grid.Margin);
        // Centres the other two counters if the third place is empty.
        wallet.Add(new ResizesInWideWindows(_ => Grid.Box(HasThirdCounter ? Grid.Margin : Grid.Margin + (width + Grid.Gap) / 2, Grid.Margin, Grid.Width, 72)));
        Content = new Stagenode("Wallet")
        {
            new Stagenode("Counters")
            {
                PagePart.Around(Grid.Margin + 36), wallet, _stars, new Stagenode("Flight") { _flight },
            }.Fill(),
        }.Fill();
    }

    public TopBarState ViewType => TopBarState.WalletBar;

    private CurrencyDisplay[] Currencies => [_gems, _coins];

    private bool HasThirdCounter => _stars.Active || _coins.Counter.Node.Active;

    /// <summary>Animates gems that fly into the wallet. The player has already received them.</summary>
    /// <param name="source">Where the gems come from, in world coordinates.</param>
    public void ShowArrivingGems(int gems, Vector2 source)
    {
        var gemNode = _gems.Counter.PictureNode;
        _flight.Fly(gems, source, () => gemNode.WorldPosition, _ => gemNode.Get<ClipPlayer>()!.Play());
    }

    public override void Init()
    {
        base.Init();
        UIService.OnMenuChanged += OnMenuChanged;
        Own(new Subscription(() => UIService.OnMenuChanged -= OnMenuChanged));
        foreach (var currency in Currencies)
        {
            Wallet.SubscribeOnItemAmountChanged(currency.CurrencyID, currency.UpdateCurrencyValue);
            Own(new Subscription(() => Wallet.UnsubscribeOnItemAmountChanged(currency.CurrencyID, currency.UpdateCurrencyValue)));
        }
    }

    protected override void EnableView()
    {
        foreach (var currency in Currencies) currency.Init(Wallet.GetAmount(currency.CurrencyID));
        ShowLives();
        base.EnableView();
        OnMenuChanged(UIService.CurrentMenu);
    }

    protected override void UpdateView() => ShowLives();

    /// <summary>Updates what the bar shows for a menu. For example, the store doesn't need a button that opens the store.</summary>
    private void OnMenuChanged(GameMenu menu)
    {
        // Don't change the bar while it is disappearing.
        if (menu is GameMenu.Board or GameMenu.GameOver) return;
        var canOpenStore = menu != GameMenu.Store && UIService.HasView(GameMenu.Store);
        _gems.Counter.More = canOpenStore ? () => UIService.GoToMenu(GameMenu.Store) : null;
        UpdateLivesButton(menu);
        ShowStarsOrCoins(menu);
    }

    /// <summary>Shows the star chest on the map, and the coins in other menus. Players without coins only see them where they are used.</summary>
    private void ShowStarsOrCoins(GameMenu menu)
    {
        var isOnMap = menu == GameMenu.Saga;
        _stars.Active = isOnMap;
        // The counters are only built when the bar first appears.
        if (!_coins.Counter.IsOnNode) return;
        var hasCoins = Wallet.GetAmount(WalletConst.CoinID) > 0;
        _coins.Counter.Node.Active = !isOnMap && (hasCoins || UsesCoins(menu));
    }

    private bool UsesCoins(GameMenu menu) => menu switch
    {
        GameMenu.Collection or GameMenu.Customization => true,
        GameMenu.Store => Chests.IsCosmeticChestAvailable,
        _ => false,
    };

    /// <summary>Shows the button for more lives, except in the store and while the player's lives are full or infinite.</summary>
    private void UpdateLivesButton(GameMenu menu)
    {
        var canGetLives = menu != GameMenu.Store && Lives is { IsFull: false, IsInfinite: false } && UIService.HasView(PopupMenu.OutOfLives);
        _lives.More = canGetLives ? () => UIService.ShowPopup(PopupMenu.OutOfLives) : null;
    }

    private void ShowLives()
    {
        var lives = Lives.GetSnapshot();
        var time = lives.IsInfinite ? lives.InfiniteRemainingDuration : lives.TimeToNextLife;
        var shown = (lives.IsInfinite ? int.MaxValue : lives.Count, (int)Math.Ceiling(time.TotalSeconds));
        if (shown == _shownLives) return;
        _shownLives = shown;
        UpdateLivesButton(UIService.CurrentMenu);
        _lives.Mark = lives.IsInfinite ? CombinedText.Untranslated("∞") : Numbers.Write(lives.Count);
        if (lives.IsInfinite) _lives.Text = Numbers.Write(time);
        else if (lives.IsFull) _lives.Text = Phrases.WalletFull;
        // Starting a level reserves a life. That alone doesn't start the countdown to the next one.
        else _lives.Text = Lives.IsRegenerating ? Numbers.Write(time) : CombinedText.Empty;
    }
}
