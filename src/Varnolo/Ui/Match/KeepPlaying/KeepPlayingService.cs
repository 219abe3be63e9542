using Stagix;
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Economy.Offers;
using Varnolo.Economy.Spends;
using Varnolo.Match.Engine;
using Varnolo.Match.Session;
using Varnolo.Players;
using Varnolo.Players.Powerups;
using Varnolo.Players.Profiles;
using Varnolo.Tracking;
using Varnolo.Ui.Navigation;

namespace Varnolo.Ui.Match.KeepPlaying;

/// <summary>A round that the player is about to lose.</summary>
/// <param name="Attempt">How many offers the player has already accepted in this round.</param>
/// <param name="Number">The number of the round, counting from 1.</param>
/// <param name="Rounds">The number of rounds in the match.</param>
/// <param name="LosesMatch">Whether losing this round means losing the match.</param>
/// <param name="HasEmptySide">Whether the round ended because one side had no stones left, before anybody reached the target.</param>
public sealed record LostRound(
    int Attempt, int Target, int PlayerScore, int OpponentScore, int Number = 1, int Rounds = 1, bool LosesMatch = true, bool HasEmptySide = false);

/// <summary>An offer to continue a lost round.</summary>
/// <param name="Stones">The number of stones that are added to the board.</param>
/// <param name="Boost">The boost in the offer, or null if there is none.</param>
public sealed record KeepPlayingOffer(
    string Title, string SubTitle, LostRound Round, int NewTarget, int Stones, Powerup? Boost, int BoostAmount, InGameSpend Spend);

/// <summary>The board on which the player is about to lose.</summary>
public interface IKeepPlayingBoard
{
    /// <summary>Prepares the contents of the offer. Returns the new target and the number of stones that are added to the board.</summary>
    (int NewTarget, int Stones) Prepare(PopulatedOfferData offer, LostRound round);

    /// <summary>Whether the player could still use the boost in this match.</summary>
    bool HasPlaceFor(Powerup boost);

    void Answer(KeepPlayingOffer offer, bool goesOn);
}

/// <summary>Lets players continue a level that they are about to lose, with a higher target, more stones and sometimes a boost.</summary>
public interface IKeepPlayingService : IService
{
    /// <summary>Raised when the player has accepted an offer, with true if it included a boost.</summary>
    event Action<bool>? OnPurchase;

    /// <summary>Raised when the match has applied the player's decision.</summary>
    event Action? OnEndGameDecision;

    /// <summary>The open offer, or null if there is none.</summary>
    KeepPlayingOffer? Offer { get; }

    /// <summary>How long the player must wait before they can pay for the offer.</summary>
    TimeSpan Pause { get; }

    bool HasOffer(LostRound round);

    /// <summary>
    /// Shows an offer and returns true, or returns false if there is none. <see cref="IKeepPlayingBoard.Answer"/> is called when the player has decided.
    /// </summary>
    bool Ask(IKeepPlayingBoard board, LostRound round);

    /// <summary>Cancels the board's offer, if there is one, because the board no longer waits for an answer.</summary>
    void Withdraw(IKeepPlayingBoard board);

    /// <summary>Called when the board has applied the player's decision.</summary>
    void ConfirmAnswer(IKeepPlayingBoard board);

    /// <summary>Pays for the offer and continues the match. Returns false if the payment fails; the offer then stays open.</summary>
    Task<bool> BuyKeepPlaying();

    /// <summary>Declines the offer, so the round is lost.</summary>
    void GiveUp();
}

/// <inheritdoc cref="IKeepPlayingService"/>
internal sealed partial class KeepPlayingService() : BaseService(autoInitialize: true), IKeepPlayingService
{
    /// <param name="Board">The board that waits for the answer.</param>
    private sealed record OpenOffer(KeepPlayingOffer Offer, IKeepPlayingBoard Board);

    internal const string OfferName = "keep_playing_offer";

    [Injected] private partial ISagaEndGameOfferConfigProvider Offers { get; }
    [Injected] private partial IResourceLoadTask<AssetRepository> Assets { get; }
    [Injected] private partial PlayerProfileLoader PlayerProfileLoader { get; }
    [Injected] private partial ISaveGame SaveGame { get; }
    [Injected] private partial UIService UIService { get; }
    [Injected] private partial KeepPlayingPayments Payments { get; }
    [Injected] private partial ITrackingManager TrackingManager { get; }
    [Injected] internal partial MatchLastChance MatchLastChance { get; }

    private PlayerProfile _playerProfile = null!;
    private OpenOffer? _openOffer;
    private bool _isPaying;

    public event Action<bool>? OnPurchase;
    public event Action? OnEndGameDecision;

    public KeepPlayingOffer? Offer => _openOffer?.Offer;

    public TimeSpan Pause => Offer == null ? TimeSpan.Zero : Payments.GetPause(Offer);

    public bool HasOffer(LostRound round) => FindOffer(round) != null;

    public bool Ask(IKeepPlayingBoard board, LostRound round)
    {
        if (FindOffer(round) is not { } offerData) return false;
        var isFree = _playerProfile.NumberOfFreeKeepPlaying < offerData.FreeOfCostAmount;
        if (isFree)
        {
            // A free offer counts as used as soon as it is shown, even if the player then declines it.
            _playerProfile.IncreaseKeepPlayingCount();
            SaveGame.ScheduleSave();
        }
        var boost = GetPreferredBoost(offerData, board);
        var (newTarget, stones) = board.Prepare(offerData, round);
        var offer = new KeepPlayingOffer(
            offerData.Title,
            offerData.SubTitle,
            round,
            newTarget,
            stones,
            boost,
            BoostAmount: boost == null ? 0 : offerData.PowerUpOffer.Amount,
            Spend: isFree ? InGameSpend.Free : Payments.GetPrice(offerData));
        _openOffer = new OpenOffer(offer, board);
        UIService.ShowPopup(PopupMenu.KeepPlaying, clearStack: true);
        return true;
    }

    public void Withdraw(IKeepPlayingBoard board)
    {
        if (_openOffer?.Board == board) CloseOffer();
    }

    public void ConfirmAnswer(IKeepPlayingBoard board)
    {
        Withdraw(board);
        OnEndGameDecision?.Invoke();
    }

    public async Task<bool> BuyKeepPlaying()
    {
        if (_isPaying || Offer is not { } offer) return false;
        _isPaying = true;
        try
        {
            var payment = await Payments.Pay(offer, isOpen: () => Offer == offer);
            if (!payment.Success)
            {
                Report(offer, "fail", payment.Failure);
                return false;
            }
            Report(offer, "success", "");
            // The match may have ended in the meantime.
            if (Offer != offer) return true;
            Answer(goesOn: true);
            OnPurchase?.Invoke(offer.Boost != null);
            return true;
        }
        finally
        {
            _isPaying = false;
        }
    }

    public void GiveUp()
    {
        if (_isPaying || Offer is not { } offer) return;
        Answer(goesOn: false);
        Report(offer, "give_up", "None");
    }

    protected override async Task OnInitialize()
    {
        await Offers.Initialize();
        _playerProfile = await PlayerProfileLoader.Initialize();
        await MatchLastChance.Initialize();
        UIService.OnPopupClosed += AskAgain;
        Own(new Subscription(() => UIService.OnPopupClosed -= AskAgain));
    }

    /// <summary>Returns the offer for a lost round, or null if there is none.</summary>
    private PopulatedOfferData? FindOffer(LostRound round) =>
        UIService.HasView(PopupMenu.KeepPlaying) ? Offers.GetEndGameOffer(round.Attempt) : null;

    /// <summary>Shows the offer again after another popup has closed.</summary>
    private void AskAgain()
    {
        if (Offer != null) UIService.ShowPopup(PopupMenu.KeepPlaying);
    }

    private void CloseOffer()
    {
        if (_openOffer == null) return;
        _openOffer = null;
        // Discard the popups below the offer first, because closing it would bring them back.
        UIService.ClearPopups();
        UIService.GoBackPopup();
    }

    /// <summary>Returns the boost to include when this offer is shown, or null if there is none.</summary>
    private Powerup? GetPreferredBoost(PopulatedOfferData offer, IKeepPlayingBoard board)
    {
        if (offer.PowerUpOffer is not { Id: { } id, Amount: > 0 } || Assets.Resource?.GetComponent<Powerup>(id) is not { } planned) return null;
        if (ChooseOwnedBoost(planned, board) is not { } boost) return null;
        // Players can own a boost before they reach the level from which it is offered.
        var hasReachedLevel = boost.IsAvailable(_playerProfile, _playerProfile.MultiWareInventory.GetMultiWareWithContent(boost));
        return hasReachedLevel ? boost : null;
    }

    /// <summary>
    /// Returns one of the boosts that the player owns, or null. Those that they can use in this match come first, and among them the planned one.
    /// </summary>
    private Powerup? ChooseOwnedBoost(Powerup planned, IKeepPlayingBoard board)
    {
        var owned = _playerProfile.MultiWareInventory.GetMultiWareContents<Powerup>().FindAll(static powerup => powerup.IsBoost);
        var usable = owned.FindAll(board.HasPlaceFor);
        var choices = usable.Count > 0 ? usable : owned;
        return choices.Find(powerup => Powerup.Equals(powerup, planned)) ?? choices.FirstOrDefault();
    }

    /// <summary>Passes the player's decision to the board.</summary>
    private void Answer(bool goesOn)
    {
        if (_openOffer is not var (offer, board)) return;
        CloseOffer();
        board.Answer(offer, goesOn);
    }

    private void Report(KeepPlayingOffer offer, string conclusion, string failure) =>
        TrackingManager.LogEndGameOfferSurface(OfferName, conclusion, failure, offer.Round.Attempt, "");
}
