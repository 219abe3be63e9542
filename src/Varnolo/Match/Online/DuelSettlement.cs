using Stagix;
using Varnolo.Core.Services;
using Varnolo.Core.Timing;
using Varnolo.Match.Engine;
using Varnolo.Match.Session;
using Varnolo.Match.Session.Games;
using Varnolo.Online;
using Varnolo.Online.Cloud;
using Varnolo.Online.Referee;
using Varnolo.Players;
using Varnolo.Players.Profiles;

namespace Varnolo.Match.Online;

/// <summary>The outcome of an online match.</summary>
/// <param name="Change">The change in the player's trophies.</param>
/// <param name="Total">The player's trophies after the match.</param>
public sealed record DuelOutcome(string MatchId, GameType Type, bool IsWon, int Change, int Total, int Coins)
{
    public int PreviousTotal => Total - Change;

    /// <summary>Whether the cloud has cancelled the match or no longer knows it.</summary>
    public bool IsVoid { get; init; }

    /// <summary>Whether the player won at the board while the cloud was unavailable, and the result was confirmed later.</summary>
    public bool IsLate { get; init; }
}

/// <summary>
/// Records the outcome of online matches. The trophies are those that the
/// cloud has recorded. A match whose result is still unknown is settled later.
/// </summary>
public sealed partial class DuelSettlement(TimeProvider? clock = null) : BaseService(autoInitialize: true), IMoveListener, GameModeManager.GameModeListener, FindingMatchUpdatedListener
{
    /// <summary>How long the results page waits for the cloud.</summary>
    private static readonly TimeSpan ResultTimeout = TimeSpan.FromSeconds(4);

    private static readonly TimeSpan Pause = TimeSpan.FromSeconds(1);

    private readonly TimeProvider _clock = clock ?? GameClock.Instance;

    /// <summary>The duel that the player has won at the board, until the cloud confirms the result.</summary>
    private string? _unconfirmedMatchId;

    private bool _isDisposed;

    [Injected] private partial IBoardGameService BoardGameService { get; }
    [Injected] private partial GameModeManager GameModeManager { get; }
    [Injected] private partial PvPManager PvPManager { get; }
    [Injected] private partial MatchmakingManager MatchmakingManager { get; }
    [Injected] private partial OnlineStakes Stakes { get; }
    [Injected] private partial CharacterManager CharacterManager { get; }
    [Injected] private partial PlayerProfileLoader PlayerProfileLoader { get; }
    [Injected] private partial ICloud Cloud { get; }
    [Injected] private partial OwnCloud OwnCloud { get; }
    [Injected] private partial ISaveGame SaveGame { get; }
    [Injected] private partial IStagixHooksProvider Hooks { get; }

    /// <summary>Raised when the outcome of a match has been recorded.</summary>
    public event Action<DuelOutcome>? OnSettled;

    /// <summary>The outcome of the last match in this run of the game, or null while it is being settled.</summary>
    public DuelOutcome? LastOutcome { get; private set; }

    /// <summary>Whether the player may have won the pending duel, because the cloud has not received their last moves yet.</summary>
    public bool MayHaveWon => Player.UnsentMoves is { } moves && moves.MatchId == Player.HeldDuelId;

    string IMoveListener.MoveListenerType => MoveType.EndMatch;

    bool IMoveListener.IsBusy => false;

    private BotDuelReporter BotDuels => field ??= new(Cloud, CharacterManager, SaveGame, _clock);

    private PlayerProfile Player => CharacterManager.Player;

    private string PlayerId => Player.PlayerId;

    /// <summary>
    /// Updates the player's trophies from the cloud. Each cloud has its own record, which starts with the
    /// trophies that the player brings along, and the player may have used another cloud since the last duel.
    /// </summary>
    /// <returns>Whether the number of trophies has changed.</returns>
    public async Task<bool> SyncTrophies()
    {
        var previousTrophies = Player.Trophies;
        await SettleLate();
        if (await BotDuels.FindRecordedTrophies() is { } recordedTrophies)
        {
            if (recordedTrophies != Player.Trophies)
                Log.Info($"[DuelSettlement] Using this server's trophy count: {recordedTrophies} instead of {Player.Trophies}");
            Player.SetTrophies(recordedTrophies);
        }
        return Player.Trophies != previousTrophies;
    }

    void IMoveListener.OnMove(ProcessedMove processedMove)
    {
        if (processedMove.MovePlayed.MoveData is not EndMatchMoveData end
                || BoardGameService.VarnoloCoreService?.LastGameMatchData?.MatchParameters is not { Metadata: PvPMatchMetadata online, MatchId: { } matchId })
            return;
        BeginSettlement(matchId, online.PvPType == PvPType.PwF ? GameType.PwF : GameType.PvP, end.WinningPlayerId == PlayerId);
    }

    void FindingMatchUpdatedListener.OnFindingMatchUpdated(bool isFindingMatch)
    {
        // Settle the last duel first, because the next one would replace it in the save.
        if (isFindingMatch) SettleLate().LogFailure("[DuelSettlement] Could not settle the last duel");
    }

    void GameModeManager.GameModeListener.OnGameModeStart(GameMode gameMode, GameParameters parameters) { }

    void GameModeManager.GameModeListener.OnGameModeEnd(GameMode gameMode, GameResults results)
    {
        var match = results.Parameters;
        if (match.Type is GameType.PvP or GameType.PwF)
            BeginSettlement(match.MatchConfig.MatchId ?? match.GameId!, match.Type, results.IsWinner(CharacterManager.Player));
    }

    protected override async Task OnInitialize()
    {
        await PlayerProfileLoader.Initialize();
        await Task.WhenAll(PvPManager.Initialize(), Stakes.Initialize());
        BoardGameService.RegisterMoveListener(this);
        GameModeManager.AddGameModeListener(this);
        MatchmakingManager.AddFindingMatchUpdatedListener(this);
        Hooks.OnApplicationQuitEvent += SaveLastMoves;
        Own(new Subscription(() => _isDisposed = true), new Subscription(() => Hooks.OnApplicationQuitEvent -= SaveLastMoves));
        UpdateHeldDuel();
        _unsettledMatchId = Player.HeldDuelId;
        LeftMatchesSettled = SettleLeftMatches(hasJustStarted: true);
        SettleWhenCloudReturns().LogFailure("[DuelSettlement] Could not settle an unfinished match");
        SettleElsewhere().LogFailure("[DuelSettlement] Could not settle the duel won on another server");
    }

    /// <summary>
    /// Saves the last moves when the player closes the game. They may have won while
    /// their last stones were still rolling, and the cloud may be unavailable.
    /// </summary>
    private void SaveLastMoves()
    {
        if (GameModeManager is { IsInGame: true, CurrentLevel: null }
                && BoardGameService.PvPMatchService is { } match
                && PvPManager.Duel.Parameters is { Terms.MatchId: { } matchId, Type: var type })
            SaveUnsentMoves(matchId, type, match.HasWon);
    }

    /// <summary>
    /// Saves the moves that the cloud has not received. Only one match can be saved. A win for trophies is kept when the
    /// player switches to another cloud, and is only replaced by another such win.
    /// </summary>
    private void SaveUnsentMoves(string matchId, GameType type, bool isWon)
    {
        if (BoardGameService.PvPMatchService?.Unsent is not { } moves || moves.MatchId != matchId) return;
        var cloud = isWon && type == GameType.PvP ? OnlineOptions.Current.Cloud : null;
        if (cloud == null && Player.UnsentMoves is { Cloud: not null } wonDuel && IsRemembered(wonDuel)) return;
        Player.UnsentMoves = moves with { Cloud = cloud, WonAt = _clock.GetUtcNow().UtcDateTime };
        SaveGame.ScheduleSave();
    }

    private void BeginSettlement(string matchId, GameType type, bool isWon)
    {
        LastOutcome = null;
        Player.SpentBoosts?.IsPlaying = false;
        // Save the last moves, so that the win counts even if the player closes the game now.
        if (isWon) SaveUnsentMoves(matchId, type, isWon);
        Settle(matchId, type, isWon).LogFailure("[DuelSettlement] Could not settle the duel");
    }

    private async Task Settle(string matchId, GameType type, bool isWon)
    {
        var duel = PvPManager.Duel;
        var result = !duel.IsRemoteGame ? null
            : BoardGameService.PvPMatchService?.AbandonedMatchId == matchId ? DuelResult.Void
            : await AwaitResult(matchId, ResultTimeout);
        var isLate = result == null && isWon && duel.IsRemoteGame && type == GameType.PvP;
        if (isLate) result = await AwaitLateResult(matchId);
        if (result != null && Player.UnsentMoves?.MatchId == matchId) Player.UnsentMoves = null;
        if (isLate && Player.HeldDuelId != matchId)
        {
            // The next duel has replaced this one and reserved its own life, so only pay the coins. The trophies come from the cloud's record.
            if (result?.Winner == PlayerId && Player.LastDuelId != matchId) Stakes.PayWin(result.Of(PlayerId).Total);
            SaveGame.ScheduleSave();
            await ForgetMatch(matchId);
            return;
        }
        // Use the referee's result, because the opponent may have left just before the player did.
        if (result is { IsVoid: false }) isWon = result.Winner == PlayerId;
        if (result is { IsVoid: true }) ReturnBoosts(matchId);
        var (trophies, coins) = type == GameType.PvP ? await SettleStakes(duel, result, matchId, isWon) : default;
        LastOutcome = new(matchId, type, isWon, trophies, Player.Trophies, coins) { IsVoid = result is { IsVoid: true }, IsLate = isLate };
        Log.Info($"[DuelSettlement] {LastOutcome}");
        OnSettled?.Invoke(LastOutcome);
        if (duel.IsRemoteGame) await ForgetMatch(matchId);
    }

    private async Task<(int Trophies, int Coins)> SettleStakes(OnlineDuel duel, DuelResult? result, string matchId, bool isWon)
    {
        var opponentTrophies = duel.OpponentProfile?.Trophies ?? 0;
        if (result is { IsVoid: true })
        {
            Stakes.Release();
            return default;
        }
        if (result != null) return Stakes.Settle(matchId, isWon, result.Of(PlayerId).Change, result.Of(PlayerId).Total);
        if (!duel.IsRemoteGame)
            return await BotDuels.Report(new(matchId, isWon, opponentTrophies)) is var (change, total)
                ? Stakes.Settle(matchId, isWon, change, total)
                : isWon && !duel.PaysTrophies ? Stakes.Settle(matchId, isWon, 0, Player.Trophies)
                : Stakes.Settle(matchId, isWon, opponentTrophies);
        _unsettledMatchId = matchId;
        return Stakes.SettleForNow(matchId, opponentTrophies);
    }

    /// <summary>Waits until the cloud has the last moves and announces the result. Until then, the duel is held as if it were still in progress.</summary>
    private async Task<DuelResult?> AwaitLateResult(string matchId)
    {
        _unsettledMatchId = _unconfirmedMatchId = matchId;
        var result = await AwaitResult(matchId, Timeout.InfiniteTimeSpan);
        // A level that was started in the meantime has reserved its own life, so wait for it to end.
        while (GameModeManager.IsInGame) await Task.Delay(Pause, _clock);
        _unconfirmedMatchId = null;
        return result;
    }

    /// <summary>Returns the result that the referee has recorded, or null if there is none in time.</summary>
    private async Task<DuelResult?> AwaitResult(string matchId, TimeSpan timeout)
    {
        var result = new TaskCompletionSource<DuelResult?>(TaskCreationOptions.RunContinuationsAsynchronously);
        using var listening = Cloud.Documents.Listen(DuelDocument.Of(matchId), match =>
        {
            if (DuelDocument.ReadResult(match) is { } end) result.TrySetResult(end);
        });
        return await Task.WhenAny(result.Task, Task.Delay(timeout, _clock)) == result.Task ? await result.Task : null;
    }

    private void ReturnBoosts(string matchId)
    {
        if (Player.SpentBoosts is not { } duel || duel.MatchId != matchId) return;
        foreach (var boost in duel.Boosts.ToArray()) Player.ReturnBoost(boost);
        SaveGame.ScheduleSave();
    }

    private async Task ForgetMatch(string matchId)
    {
        try
        {
            await ForgetMatch(Cloud, matchId);
        }
        catch (CloudException exception)
        {
            Log.Warning($"[DuelSettlement] Could not remove the player's link to the match: {exception.Message}");
        }
    }

    private Task ForgetMatch(ICloud cloud, string matchId) => cloud.Documents.RunTransaction(async transaction =>
    {
        var pointer = Matchmaker.PointerOf(PlayerId);
        // The player may be in another match by now.
        var pointsToMatch = Matchmaker.TryReadMatchInstanceFromDocument(await transaction.Read(pointer), out var match) && match.MatchId == matchId;
        if (pointsToMatch) transaction.Write(DocumentWrite.Delete(pointer));
        return pointsToMatch;
    });
}
