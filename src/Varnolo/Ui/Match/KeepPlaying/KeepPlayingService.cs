using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Economy;
using Varnolo.Economy.Ads;
using Varnolo.Economy.Offers;
using Varnolo.Economy.Payments;
using Varnolo.Economy.Rewards;
using Varnolo.Economy.Spends;
using Varnolo.Match.Engine;
using Varnolo.Match.Session;
using Varnolo.Players;
using Varnolo.Players.Powerups;
using Varnolo.Players.Profiles;
using Varnolo.Players.Wallets;
using Varnolo.Tracking;
using Varnolo.Ui.Navigation;

namespace Varnolo.Ui.Match.KeepPlaying;

/// <summary>A last chance as it lies on the table. The popup shows it, the payment takes its price and the match applies it.</summary>
/// <param name="Stones">Those that come onto the board.</param>
/// <param name="Boost">Null when there is none to it.</param>
/// <param name="Attempt">How often the player has been asked in this round before.</param>
public sealed record KeepPlayingOffer(
    string Title, string SubTitle, int Target, int NewTarget, int Stones, Powerup? Boost, int BoostAmount,
    InGameSpendMethod Method, WalletPaymentData Price, int PlayerScore, int OpponentScore, int Attempt);

/// <summary>Offers a player who is about to lose a level to go on: with a higher target, more stones and sometimes a boost.</summary>
public interface IKeepPlayingService : IService
{
    /// <summary>Told when a continue has been granted, and whether a boost came with it.</summary>
    event Action<bool>? OnPurchase;

    /// <summary>Told when the match goes by the player's answer.</summary>
    event Action? OnEndGameDecision;

    /// <summary>Null while nobody is asked.</summary>
    KeepPlayingOffer? Offer { get; }

    /// <summary>How long the player has to wait before the offer can be paid.</summary>
    TimeSpan Pause { get; }

    /// <summary>Takes the price and lets the match go on. When nothing comes of it, the offer stays.</summary>
    Task BuyKeepPlaying();

    /// <summary>Takes the loss.</summary>
    void GiveUp();
}

/// <inheritdoc cref="IKeepPlayingService"/>
public sealed class KeepPlayingService() : BaseService(autoInitialize: true), IKeepPlayingService, IMoveListener, IDisposable
{
    private const string OfferName = "keep_playing_offer";

    private ISagaEndGameOfferConfigProvider _offers = null!;
    private IFeaturesConfigProvider _featuresConfigProvider = null!;
    private IResourceLoadTask<AssetRepository> _assets = null!;
    private PlayerProfileLoader _playerProfileLoader = null!;
    private IBoardGameService _boardGameService = null!;
    private ISignalService _signalService = null!;
    private ISaveGame _saveGame = null!;
    private PaymentManager _paymentManager = null!;
    private PurchaseFlow _purchases = null!;
    private RewardGranter _granter = null!;
    private AdManager _ads = null!;
    private EconomyReports _reports = null!;
    private ITrackingManager _trackingManager = null!;
    private UIService _uiService = null!;
    private PlayerProfile _playerProfile = null!;
    private int _attempt;
    private bool _isPaying;

    public event Action<bool>? OnPurchase;
    public event Action? OnEndGameDecision;

    public KeepPlayingOffer? Offer { get; private set; }

    public TimeSpan Pause => Offer is { Method: InGameSpendMethod.Ad } offer ? _ads.GetPause(GetPlacement(offer)) : TimeSpan.Zero;

    public string MoveListenerType => MoveType.All;

    public bool IsBusy => false;

    public void OnMove(ProcessedMove processedMove)
    {
        switch (processedMove.MovePlayed.MoveData)
        {
            case StartMatchMoveData or StartRoundMoveData:
                _attempt = 0;
                Withdraw();
                break;
            case VictoryMoveData when Offer == null && _boardGameService.VarnoloCoreService?.LastGameMatchData is { } match && match.CanKeepPlayingBeUsed():
                Ask(match);
                break;
            case KeepPlayingMoveData:
                _attempt = Math.Max(0, Math.Min(_attempt + 1, _offers.EndGameOfferItems.Count - 1));
                Withdraw();
                OnEndGameDecision?.Invoke();
                break;
            case EndMatchMoveData or AbortMatchMoveData:
                Withdraw();
                break;
        }
    }

    public async Task BuyKeepPlaying()
    {
        if (_isPaying || Offer is not { } offer) return;
        _isPaying = true;
        try
        {
            var failure = await Pay(offer);
            Report(offer, failure == null ? "success" : "fail", failure ?? "");
            // The match may have ended in the meantime.
            if (failure != null || Offer != offer) return;
            Answer(offer, goesOn: true);
            OnPurchase?.Invoke(offer.Boost != null);
        }
        finally
        {
            _isPaying = false;
        }
    }

    public void GiveUp()
    {
        if (_isPaying || Offer is not { } offer) return;
        Answer(offer, goesOn: false);
        Report(offer, "give_up", "None");
    }

    public void Dispose()
    {
        if (Initialized) _uiService.OnPopupClosed -= AskAgain;
    }

    public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver)
    {
        dependencyResolver.Inject(out _offers);
        dependencyResolver.Inject(out _featuresConfigProvider);
        dependencyResolver.Inject(out _assets);
        dependencyResolver.Inject(out _playerProfileLoader);
        dependencyResolver.Inject(out _boardGameService);
        dependencyResolver.Inject(out _signalService);
        dependencyResolver.Inject(out _saveGame);
        dependencyResolver.Inject(out _paymentManager);
        dependencyResolver.Inject(out _purchases);
        dependencyResolver.Inject(out _granter);
        dependencyResolver.Inject(out _ads);
        dependencyResolver.Inject(out _reports);
        dependencyResolver.Inject(out _trackingManager);
        dependencyResolver.Inject(out _uiService);
    }

    protected override async Task OnInitialize()
    {
        await Task.WhenAll(_offers.Initialize(), _featuresConfigProvider.Initialize(force: false));
        _playerProfile = await _playerProfileLoader.Initialize();
        _boardGameService.RegisterMoveListener(this);
        _uiService.OnPopupClosed += AskAgain;
    }

    private static string GetPlacement(KeepPlayingOffer offer) =>
        offer.Boost == null ? AdManager.PlacementIDs.RewardedEndGameRevival : AdManager.PlacementIDs.RewardedEndGameRevivalBoosters;

    /// <summary>The match waits for an answer: where nobody can be asked, that is no.</summary>
    private void Ask(MatchData match)
    {
        if (_offers.GetEndGameOffer(_attempt) is not { } offer || !_uiService.HasView(PopupMenu.KeepPlaying) || !match.TryGetLastBoardState(out var board))
        {
            Log.Info("[KeepPlayingService] There is no offer: the round is lost");
            _signalService.Emit(new KeepPlayingSignal { SourceView = "KeepPlaying" });
            return;
        }

        var isFree = _playerProfile.NumberOfFreeKeepPlaying < offer.FreeOfCostAmount;
        if (isFree)
        {
            _playerProfile.IncreaseKeepPlayingCount();
            _saveGame.ScheduleSave();
        }
        var (parameters, boost, target) = (match.MatchParameters, GetPreferredBoost(offer), match.CurrentRoundParameters.TargetScore);
        var modifier = (KeepPlayingModifier)parameters.FindModifier(MatchModifierType.KeepPlaying)!;
        var newTarget = _featuresConfigProvider.GetFeatureState("levelParamRework") ? target + modifier.GetTargetIncrement(_attempt) : offer.NewVictoryAmount;
        Offer = new(
            offer.Title, offer.SubTitle, target, KeepPlayingMoveHandler.RaiseTarget(board, target, newTarget),
            KeepPlayingMoveHandler.BuildAddedStones(board, modifier).Slots.Sum(static slot => slot.StoneCount),
            boost, boost == null ? 0 : offer.PowerUpOffer.Amount,
            isFree ? InGameSpendMethod.Free : offer.PaymentMethod, new(WalletConst.ConvertToWalletConst(offer.Price.CurrencyId ?? WalletConst.GemID), offer.Price.Amount),
            MatchOperations.TryGetStoreStoneCount(parameters.PlayerId, match), MatchOperations.TryGetStoreStoneCount(parameters.OpponentId, match), _attempt);
        _uiService.ShowPopup(PopupMenu.KeepPlaying, clearStack: true);
    }

    /// <summary>Whatever came in front of the offer, the player gets back to it.</summary>
    private void AskAgain()
    {
        if (Offer != null) _uiService.ShowPopup(PopupMenu.KeepPlaying);
    }

    private void Withdraw()
    {
        if (Offer == null) return;
        Offer = null;
        _uiService.ClearPopups();
        _uiService.GoBackPopup();
    }

    /// <summary>The offered boost if the player has some of it, else one that he has.</summary>
    private Powerup? GetPreferredBoost(EndGameOffer offer)
    {
        if (offer.PowerUpOffer is not { Id: { } id, Amount: > 0 } || _assets.Resource?.GetComponent<Powerup>(id) is not { } offered) return null;
        var owned = _playerProfile.MultiWareInventory.GetMultiWareContents<Powerup>().FindAll(static powerup => powerup.IsBoost);
        var boost = owned.Find(powerup => Powerup.Equals(powerup, offered)) ?? owned.FirstOrDefault();
        return boost?.IsAvailable(_playerProfile, _playerProfile.MultiWareInventory.GetMultiWareWithContent(boost)) == true ? boost : null;
    }

    /// <summary>Answers null when it is paid and the boost is the player's, else why not.</summary>
    private async Task<string?> Pay(KeepPlayingOffer offer)
    {
        if (offer.Method != InGameSpendMethod.Free && !await _paymentManager.IsOnline()) return "[KeepPlayingService] Not online, cannot purchase Keep Playing";
        RewardItem[] boosts = offer.Boost == null ? [] : [new(RewardItemType.Boost, $"{offer.Boost.ID}_item", offer.BoostAmount, "legendary")];
        switch (offer.Method)
        {
            case InGameSpendMethod.Currency:
                var purchase = await _purchases.Buy(offer.Price, [.. boosts, new(RewardItemType.EndGameOffer, RewardItemType.EndGameOffer, boosts.Length, "uncommon")]);
                if (!purchase.IsComplete) return purchase.FailureReason;
                if (offer.Price.Id == WalletConst.GemID) _reports.GemsSpent("game_keeplaying", offer.Price.Amount);
                _trackingManager.LogPurchases("KeepPlayingPopup", offer.Price.Id, "to continue playing match after loss in main saga", "EndGameOfferConfig");
                _trackingManager.TrackKeepPlayingUsingGems();
                return null;
            case InGameSpendMethod.Ad:
                var outcome = await _ads.Show(GetPlacement(offer));
                if (outcome != AdOutcome.Completed) return (outcome == AdOutcome.Skipped ? InGameSpendFailedReason.OnAdSkipped : InGameSpendFailedReason.OnAdFailed).ToString();
                _trackingManager.TrackKeepPlayingUsingRV();
                break;
        }
        if (boosts.Length > 0) await _granter.GrantNow(boosts);
        return null;
    }

    private void Answer(KeepPlayingOffer offer, bool goesOn) => _signalService.Emit(new KeepPlayingSignal
    {
        SourceView = "KeepPlaying",
        KeepPlaying = goesOn,
        NewTargetScore = offer.NewTarget,
        KeepPlayingBoostType = offer.Boost == null ? "" : GameParameterOperations.ConvertBoostIdToMatchItem(offer.Boost.ID),
        KeepPlayingBoostAmount = offer.BoostAmount,
    });

    private void Report(KeepPlayingOffer offer, string conclusion, string failure) => _trackingManager.LogEndGameOfferSurface(OfferName, conclusion, failure, offer.Attempt, "");
}
