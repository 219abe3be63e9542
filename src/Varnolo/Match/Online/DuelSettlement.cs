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
/// Settles online matches: records their outcome, and what the player has won or lost. Against a person, the cloud decides both. If the cloud is unavailable at
/// the end of a match, or the game was closed during it, the match is settled late. docs/duels.md lists how the save holds a duel until then.
/// </summary>
public sealed partial class DuelSettlement(TimeProvider? clock = null) : BaseService(autoInitialize: true), IMoveListener, GameModeManager.GameModeListener, FindingMatchUpdatedListener
{
    /// <summary>How long the results page waits for the cloud.</summary>
    private static readonly TimeSpan ResultTimeout = TimeSpan.FromSeconds(4);

    private static readonly TimeSpan Pause = TimeSpan.FromSeconds(1);

    private readonly TimeProvider _clock = clock ?? GameClock.Instance;

    /// <summary>The won duel for whose result <see cref="SettleOnceConfirmed"/> is waiting. Only that method may apply the result.</summary>
    private string? _awaitedMatchId;

    private bool _isDisposed;

    [Injected] private partial IBoardGameService BoardGameService { get; }
    [Injected] private partial GameModeManager GameModeManager { get; }
    [Injected] private partial PvPManager PvPManager { get; }
    [Injected] private partial MatchmakingManager MatchmakingManager { get; }
    [Injected] private partial OnlineStakes Stakes { get; }
    [Injected] private partial CharacterManager CharacterManager { get; }
    [Injected] private partial PlayerProfileLoader PlayerProfileLoader { get; }

    /// <summary>The cloud in which the player plays online at the moment. It can be a friend's server.</summary>
    [Injected] private partial ICloud Cloud { get; }

    /// <summary>The cloud with the player's saves. It also opens clouds in which they have played before.</summary>
    [Injected] private partial OwnCloud OwnCloud { get; }

    [Injected] private partial ISaveGame SaveGame { get; }
    [Injected] private partial IStagixHooksProvider Hooks { get; }

    /// <summary>Raised when the outcome of a match has been recorded.</summary>
    public event Action<DuelOutcome>? OnSettled;

    /// <summary>The outcome of the last match in this run of the game, or null while it is being settled.</summary>
    public DuelOutcome? LastOutcome { get; private set; }

    /// <summary>Whether the player may have won the pending duel with their last moves, which the cloud hasn't received yet.</summary>
    public bool MayHaveWon => Player.HeldDuel is { } duel && SavedMoves.AreFrom(duel.MatchId);

    string IMoveListener.MoveListenerType => MoveType.EndMatch;

    bool IMoveListener.IsBusy => false;

    private BotDuelReporter BotDuels => field ??= new(Cloud, CharacterManager, SaveGame, _clock);

    private SavedMoves SavedMoves => field ??= new(CharacterManager, SaveGame, _clock);

    private PlayerMatches Matches => new(Cloud, PlayerId);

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
        await RetrySettling();
        await UseRecordedTrophies();
        return Player.Trophies != previousTrophies;
    }

    /// <summary>Called at the end of a match on the newer board.</summary>
    void IMoveListener.OnMove(ProcessedMove processedMove)
    {
        if (processedMove.MovePlayed.MoveData is not EndMatchMoveData end) return;
        var match = BoardGameService.VarnoloCoreService?.LastGameMatchData?.MatchParameters;
        if (match is not { Metadata: PvPMatchMetadata online, MatchId: { } matchId }) return;
        var type = online.PvPType == PvPType.PwF ? GameType.PwF : GameType.PvP;
        BeginSettlement(matchId, type, isWon: end.WinningPlayerId == PlayerId);
    }

    void FindingMatchUpdatedListener.OnFindingMatchUpdated(bool isFindingMatch)
    {
        // Settle the last duel first, because the next one would replace it in the save.
        if (isFindingMatch) RetrySettling().LogFailure("[DuelSettlement] Could not settle the last duel");
    }

    void GameModeManager.GameModeListener.OnGameModeStart(GameMode gameMode, GameParameters parameters) { }

    /// <summary>Called at the end of a match on the older board.</summary>
    void GameModeManager.GameModeListener.OnGameModeEnd(GameMode gameMode, GameResults results)
    {
        var match = results.Parameters;
        if (match.Type is not (GameType.PvP or GameType.PwF)) return;
        var matchId = match.MatchConfig.MatchId ?? match.GameId!;
        BeginSettlement(matchId, match.Type, results.IsWinner(CharacterManager.Player));
    }

    protected override async Task OnInitialize()
    {
        await PlayerProfileLoader.Initialize();
        await Task.WhenAll(PvPManager.Initialize(), Stakes.Initialize());
        BoardGameService.RegisterMoveListener(this);
        GameModeManager.AddGameModeListener(this);
        MatchmakingManager.AddFindingMatchUpdatedListener(this);
        Hooks.OnApplicationQuitEvent += SaveMovesOnExit;
        Own(new Subscription(() => _isDisposed = true), new Subscription(() => Hooks.OnApplicationQuitEvent -= SaveMovesOnExit));
        SettleEndedBotDuel();
        HoldUnconfirmedWin();
        UnsettledMatchId = Player.HeldDuel?.MatchId;
        LateSettlement = SettleEarlierMatches();
        // Both of these first wait for LateSettlement, and then only settle what is left.
        SettleWhenCloudReturns().LogFailure("[DuelSettlement] Could not settle an unfinished match");
        SettleWinElsewhere().LogFailure("[DuelSettlement] Could not settle the duel won on another server");
    }

    /// <summary>
    /// Saves the last moves when the player closes the game. They may have won while
    /// their last stones were still rolling, and the cloud may be unavailable.
    /// </summary>
    private void SaveMovesOnExit()
    {
        var isInOnlineMatch = GameModeManager is { IsInGame: true, CurrentLevel: null };
        if (!isInOnlineMatch || BoardGameService.PvPMatchService is not { } match) return;
        var parameters = PvPManager.Duel.Parameters;
        if (parameters.Terms is not { } terms) return;
        SaveUnsentMoves(terms.MatchId, parameters.Type, match.HasWon);
        // If the cloud already has all moves of a won duel, save the win without moves, so that it is paid even if the player switches to another cloud. Don't
        // replace an earlier win: its moves may be the only record of it.
        var hasWonDuel = match.HasWon && PvPManager.Duel.IsRemoteGame && parameters.Type == GameType.PvP;
        if (hasWonDuel && !SavedMoves.HasPendingWin) SavedMoves.Save(new(terms.MatchId, Number: 0, Moves: []), haveWonDuel: true);
    }

    private void SaveUnsentMoves(string matchId, GameType type, bool isWon)
    {
        if (BoardGameService.PvPMatchService?.Unsent is not { } moves || moves.MatchId != matchId) return;
        SavedMoves.Save(moves, haveWonDuel: isWon && type == GameType.PvP);
    }

    private void BeginSettlement(string matchId, GameType type, bool isWon)
    {
        LastOutcome = null;
        Player.SpentBoosts?.IsDuelRunning = false;
        // Save the last moves, so that the win counts even if the player closes the game now.
        if (isWon) SaveUnsentMoves(matchId, type, isWon);
        var duel = PvPManager.Duel;
        var match = new EndedMatch(matchId, type, isWon, duel.OpponentProfile?.Trophies ?? 0);
        var settling = duel.IsRemoteGame ? SettleAgainstPerson(match) : SettleAgainstBot(match, duel.PaysTrophies);
        settling.LogFailure("[DuelSettlement] Could not settle the duel");
    }

    /// <summary>
    /// Settles a duel against a bot, which has no referee. While the cloud is unavailable, the trophies change immediately, and
    /// the cloud records the duel later.
    /// </summary>
    private async Task SettleAgainstBot(EndedMatch match, bool paysTrophies)
    {
        var trophies = await BotDuels.Report(new(match.Id, match.IsWon, match.OpponentTrophies)) ?? PredictTrophies();
        var gains = Stakes.Settle(match.Id, match.IsWon, trophies);
        Announce(CreateOutcome(match, match.IsWon, gains));

        (int Change, int Total) PredictTrophies()
        {
            var isUnpaidWin = match.IsWon && !paysTrophies;
            return isUnpaidWin ? (0, Player.Trophies) : Stakes.PredictTrophies(match.IsWon, match.OpponentTrophies);
        }
    }

    /// <summary>Settles a match against a person. The referee's result counts, even if the board shows another one.</summary>
    private async Task SettleAgainstPerson(EndedMatch match)
    {
        if (await AwaitAndApplyResult(match) is { } outcome) Announce(outcome);
        await ForgetMatch(match.Id);
    }

    /// <summary>
    /// Waits for the referee's result and applies it. If there is none in time, a duel counts as lost for now, unless the player has won it on the board.
    /// </summary>
    /// <returns>Null if there is nothing to announce.</returns>
    private async Task<DuelOutcome?> AwaitAndApplyResult(EndedMatch match)
    {
        var isAbandoned = BoardGameService.PvPMatchService?.AbandonedMatchId == match.Id;
        var result = isAbandoned ? DuelResult.Void : await AwaitResult(match.Id, ResultTimeout);
        if (result != null)
        {
            SavedMoves.Forget(match.Id);
            return Apply(result, match);
        }
        if (!match.HasStakes) return CreateOutcome(match, match.IsWon);
        // Lets RetrySettling ask the cloud again, for example before the player's next duel.
        UnsettledMatchId = match.Id;
        return match.IsWon ? await SettleOnceConfirmed(match) : LoseForNow(match);
    }

    private DuelOutcome LoseForNow(EndedMatch match)
    {
        var lostTrophies = Stakes.LoseForNow(match.Id, match.OpponentTrophies);
        return CreateOutcome(match, isWon: false, (lostTrophies, Coins: 0));
    }

    /// <summary>
    /// Settles a duel that the player has won on the board while the cloud was unavailable. The win only counts once the cloud has received the last moves
    /// and confirmed it. Until then, the duel is held as if it were still in progress.
    /// </summary>
    /// <returns>Null if the save no longer holds the duel, or if the game ends before the result is confirmed.</returns>
    private async Task<DuelOutcome?> SettleOnceConfirmed(EndedMatch match)
    {
        _awaitedMatchId = match.Id;
        var result = (await AwaitResult(match.Id, Timeout.InfiniteTimeSpan))!;
        await WaitWhileInGame();
        if (_isDisposed) return null;
        _awaitedMatchId = null;
        SavedMoves.Forget(match.Id);
        if (Player.IsHeldDuel(match.Id)) return Apply(result, match) with { IsLate = true };
        if (!Player.IsSettledDuel(match.Id)) PayUnheldDuel(match.Id, result);
        return null;
    }

    /// <summary>
    /// Pays the coins for a duel that the save no longer holds, because the player has started another one or switched to another cloud. Its life was released
    /// at that moment, and the trophies come from the record of the cloud in use. If the duel is void, returns the boosts instead.
    /// </summary>
    private void PayUnheldDuel(string matchId, DuelResult result)
    {
        SavedMoves.Forget(matchId);
        if (result.IsVoid) ReturnBoosts(matchId);
        if (result.Winner == PlayerId) Stakes.PayCoins(result.Of(PlayerId).Total);
        SaveGame.ScheduleSave();
    }

    /// <summary>Applies the result of a match that has ended in this run of the game to the player's trophies, coins, lives and boosts.</summary>
    private DuelOutcome Apply(DuelResult result, EndedMatch match)
    {
        if (result.IsVoid)
        {
            ReturnBoosts(match.Id);
            if (match.HasStakes) Stakes.Release();
            return CreateOutcome(match, match.IsWon) with { IsVoid = true };
        }
        // The board may show another winner, because the opponent may have left just before the player did.
        var isWon = result.Winner == PlayerId;
        if (!match.HasStakes) return CreateOutcome(match, isWon);
        var gains = Stakes.Settle(match.Id, isWon, result.Of(PlayerId));
        return CreateOutcome(match, isWon, gains);
    }

    private DuelOutcome CreateOutcome(EndedMatch match, bool isWon, (int Trophies, int Coins) gains = default) =>
        new(match.Id, match.Type, isWon, Change: gains.Trophies, Total: Player.Trophies, gains.Coins);

    private void Announce(DuelOutcome outcome)
    {
        LastOutcome = outcome;
        Log.Info($"[DuelSettlement] {outcome}");
        OnSettled?.Invoke(outcome);
    }

    /// <summary>Returns the result that the referee has recorded, or null if there is none in time.</summary>
    private async Task<DuelResult?> AwaitResult(string matchId, TimeSpan timeout)
    {
        var result = new TaskCompletionSource<DuelResult?>(TaskCreationOptions.RunContinuationsAsynchronously);
        using var listening = Cloud.Documents.Listen(DuelDocument.GetPath(matchId), match =>
        {
            if (DuelDocument.ReadResult(match) is { } end) result.TrySetResult(end);
        });
        return await Task.WhenAny(result.Task, Task.Delay(timeout, _clock)) == result.Task ? await result.Task : null;
    }

    private async Task UseRecordedTrophies()
    {
        if (await BotDuels.FindRecordedTrophies() is not { } recordedTrophies) return;
        if (recordedTrophies != Player.Trophies)
            Log.Info($"[DuelSettlement] Using this server's trophy count: {recordedTrophies} instead of {Player.Trophies}");
        Player.SetTrophies(recordedTrophies);
    }

    /// <summary>Waits for the end of a level that the player has started since the duel. The level has reserved its own life.</summary>
    private async Task WaitWhileInGame()
    {
        while (GameModeManager.IsInGame) await Task.Delay(Pause, _clock);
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
            await Matches.Forget(matchId);
        }
        catch (CloudException exception)
        {
            Log.Warning($"[DuelSettlement] Could not remove the player's link to the match: {exception.Message}");
        }
    }

    /// <summary>A match as it has ended on the board.</summary>
    private sealed record EndedMatch(string Id, GameType Type, bool IsWon, int OpponentTrophies)
    {
        /// <summary>Whether trophies, coins and a life are at stake. Matches with friends are free.</summary>
        public bool HasStakes => Type == GameType.PvP;
    }
}
