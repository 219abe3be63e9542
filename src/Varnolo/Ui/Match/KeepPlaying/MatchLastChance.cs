using Stagix;
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Economy.Offers;
using Varnolo.Match.Engine;
using Varnolo.Match.Session;
using Varnolo.Players.Powerups;

namespace Varnolo.Ui.Match.KeepPlaying;

/// <summary>Connects the newer board to <see cref="IKeepPlayingService"/>: asks it for an offer whenever the player loses a round.</summary>
internal sealed partial class MatchLastChance() : BaseService(autoInitialize: false), IKeepPlayingBoard, IMoveListener
{
    [Injected] private partial IKeepPlayingService KeepPlaying { get; }
    [Injected] private partial IBoardGameService BoardGameService { get; }
    [Injected] private partial ISignalService SignalService { get; }
    [Injected] private partial IFeaturesConfigProvider Features { get; }
    [Injected] private partial ISagaEndGameOfferConfigProvider Offers { get; }

    /// <summary>How many offers the player has accepted in this round. Only counts up to the last one in the table, which is then repeated.</summary>
    private int _attempt;

    public string MoveListenerType => MoveType.All;

    public bool IsBusy => false;

    private MatchData? Match => BoardGameService.VarnoloCoreService?.LastGameMatchData;

    public void OnMove(ProcessedMove processedMove)
    {
        switch (processedMove.MovePlayed.MoveData)
        {
            case StartMatchMoveData or StartRoundMoveData:
                _attempt = 0;
                KeepPlaying.Withdraw(this);
                break;
            case VictoryMoveData:
                AskIfLost();
                break;
            case KeepPlayingMoveData:
                _attempt = Math.Min(_attempt + 1, Math.Max(0, Offers.EndGameOfferItems.Count - 1));
                KeepPlaying.ConfirmAnswer(this);
                break;
            case EndMatchMoveData or AbortMatchMoveData:
                KeepPlaying.Withdraw(this);
                break;
        }
    }

    public (int NewTarget, int Stones) Prepare(PopulatedOfferData offer, LostRound round)
    {
        if (!Match.TryGetLastBoardState(out var board)) throw new InvalidOperationException("[MatchLastChance] Cannot continue a match without a board");
        var modifier = (KeepPlayingModifier)Match!.MatchParameters.FindModifier(MatchModifierType.KeepPlaying)!;
        // The newer level tables say by how much the target rises. Without them, the offer contains the new target.
        var usesLevelTables = Features.GetFeatureState("levelParamRework");
        var plannedTarget = usesLevelTables ? round.Target + modifier.GetTargetIncrement(round.Attempt) : offer.NewVictoryAmount;
        var addedStones = KeepPlayingMoveHandler.BuildAddedStones(board, modifier);
        // If the opponent already has that many stones, the new target is higher than planned. Otherwise, they would win at once.
        var newTarget = KeepPlayingMoveHandler.RaiseTarget(board.PlusStones(addedStones), round.Target, plannedTarget);
        return (newTarget, Stones: addedStones.Slots.Sum(static slot => slot.StoneCount));
    }

    public bool HasPlaceFor(Powerup boost)
    {
        var inventory = Match?.MatchParameters.PlayerMatchInventory;
        return inventory?.Find(GameParameterOperations.ConvertBoostIdToMatchItem(boost.ID)) != null;
    }

    public void Answer(KeepPlayingOffer offer, bool goesOn) => SignalService.Emit(new KeepPlayingSignal
    {
        SourceView = "KeepPlaying",
        KeepPlaying = goesOn,
        NewTargetScore = offer.NewTarget,
        KeepPlayingBoostType = offer.Boost == null ? "" : GameParameterOperations.ConvertBoostIdToMatchItem(offer.Boost.ID),
        KeepPlayingBoostAmount = offer.BoostAmount,
    });

    protected override async Task OnInitialize()
    {
        await Features.Initialize(force: false);
        BoardGameService.RegisterMoveListener(this);
    }

    /// <summary>Offers to continue the round if the player has just lost it. If there is no offer, accepts the loss.</summary>
    private void AskIfLost()
    {
        if (KeepPlaying.Offer != null || Match is not { } match || !match.CanKeepPlayingBeUsed()) return;
        if (KeepPlaying.Ask(this, DescribeRound(match))) return;
        Log.Info("[MatchLastChance] No offer available: the round is lost");
        // Wait until all listeners have handled the loss, because the match doesn't accept an answer before that.
        Stage.Current.MainThread.Post(() => SignalService.Emit(new KeepPlayingSignal { SourceView = "KeepPlaying", KeepPlaying = false }));
    }

    private LostRound DescribeRound(MatchData match)
    {
        var target = match.CurrentRoundParameters.TargetScore;
        var opponentScore = MatchOperations.TryGetStoreStoneCount(match.MatchParameters.OpponentId, match);
        return new(
            _attempt,
            target,
            MatchOperations.TryGetStoreStoneCount(match.MatchParameters.PlayerId, match),
            opponentScore,
            Number: match.PlayedRounds.Count,
            Rounds: match.MatchParameters.RoundParameters.Length,
            LosesMatch: match.IsOverWithRound(hasPlayerWon: false),
            // Nothing else ends a round before somebody reaches the target.
            HasEmptySide: opponentScore < target);
    }
}
