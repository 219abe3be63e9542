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

/// <summary>What has followed from a match online.</summary>
/// <param name="Change">By how much the trophies have changed.</param>
/// <param name="Total">How many there are since.</param>
public sealed record DuelOutcome(string MatchId, GameType Type, bool IsWon, int Change, int Total, int Coins)
{
    public int Before => Total - Change;

    /// <summary>The cloud has given the match up, or knows nothing of it any more.</summary>
    public bool IsVoid { get; init; }

    /// <summary>The player had won on his board, and the cloud has told the end only when it was back.</summary>
    public bool IsLate { get; init; }
}

/// <summary>
/// Writes down what follows from a duel. The cloud books the trophies, so its word counts; a match whose end nobody here
/// has heard of is settled later.
/// </summary>
public sealed partial class DuelSettlement(TimeProvider? clock = null) : BaseService(autoInitialize: true), IMoveListener, GameModeManager.GameModeListener, FindingMatchUpdatedListener
{
    /// <summary>So long the results wait for the cloud.</summary>
    private static readonly TimeSpan Patience = TimeSpan.FromSeconds(4);

    private static readonly TimeSpan Pause = TimeSpan.FromSeconds(1);

    private readonly TimeProvider _clock = clock ?? GameClock.Instance;

    /// <summary>The duel that the player has won here, while the cloud does not say so.</summary>
    private string? _unsure;

    private bool _hasEnded;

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

    /// <summary>All that follows from a duel is written down.</summary>
    public event Action<DuelOutcome>? OnSettled;

    /// <summary>The last match of this run; null while it is being settled.</summary>
    public DuelOutcome? LastOutcome { get; private set; }

    /// <summary>The last duel was won on the board, and the cloud has yet to hear of it.</summary>
    public bool MayHaveWon => Player.UnsentMoves is { } moves && moves.MatchId == Player.HeldDuelId;

    string IMoveListener.MoveListenerType => MoveType.EndMatch;

    bool IMoveListener.IsBusy => false;

    private BotDuelBook BotDuels => field ??= new(Cloud, CharacterManager, SaveGame, _clock);

    private PlayerProfile Player => CharacterManager.Player;

    private string PlayerId => Player.PlayerId;

    /// <summary>
    /// Each cloud has a book of its own, which begins with what the player has brought along; and since his last duel he may have
    /// been at another one.
    /// </summary>
    /// <returns>Whether he has another number of trophies now.</returns>
    public async Task<bool> FollowBook()
    {
        var known = Player.Trophies;
        await SettleLate();
        if (await BotDuels.FindTotal() is { } booked)
        {
            if (booked != Player.Trophies) Log.Info($"[DuelSettlement] {Player.Trophies} trophies elsewhere are {booked} here");
            Player.SetTrophies(booked);
        }
        return Player.Trophies != known;
    }

    void IMoveListener.OnMove(ProcessedMove processedMove)
    {
        if (processedMove.MovePlayed.MoveData is not EndMatchMoveData end
                || BoardGameService.VarnoloCoreService?.LastGameMatchData?.MatchParameters is not { Metadata: PvPMatchMetadata online, MatchId: { } matchId })
            return;
        Begin(matchId, online.PvPType == PvPType.PwF ? GameType.PwF : GameType.PvP, end.WinningPlayerId == PlayerId);
    }

    void FindingMatchUpdatedListener.OnFindingMatchUpdated(bool isFindingMatch)
    {
        // The next duel would take its place.
        if (isFindingMatch) SettleLate().LogFailure("[DuelSettlement] The last duel is not settled");
    }

    void GameModeManager.GameModeListener.OnGameModeStart(GameMode gameMode, GameParameters parameters) { }

    void GameModeManager.GameModeListener.OnGameModeEnd(GameMode gameMode, GameResults results)
    {
        var match = results.Parameters;
        if (match.Type is GameType.PvP or GameType.PwF)
            Begin(match.MatchConfig.MatchId ?? match.GameId!, match.Type, results.IsWinner(CharacterManager.Player));
    }

    protected override async Task OnInitialize()
    {
        await PlayerProfileLoader.Initialize();
        await Task.WhenAll(PvPManager.Initialize(), Stakes.Initialize());
        BoardGameService.RegisterMoveListener(this);
        GameModeManager.AddGameModeListener(this);
        MatchmakingManager.AddFindingMatchUpdatedListener(this);
        Hooks.OnApplicationQuitEvent += KeepLastMoves;
        Own(new Subscription(() => _hasEnded = true), new Subscription(() => Hooks.OnApplicationQuitEvent -= KeepLastMoves));
        FollowWonDuel();
        _left = Player.HeldDuelId;
        LeftMatches = SettleLeftMatches(hasJustStarted: true);
        SettleOnceBack().LogFailure("[DuelSettlement] A match that was left is not settled");
        SettleElsewhere().LogFailure("[DuelSettlement] The duel that was won elsewhere is not settled");
    }

    /// <summary>Whoever closes the game while his last stones still roll may have won, and the cloud may be away.</summary>
    private void KeepLastMoves()
    {
        if (GameModeManager is { IsInGame: true, CurrentLevel: null }
                && BoardGameService.PvPMatchService is { } match
                && PvPManager.Duel.Parameters is { Terms.MatchId: { } matchId, Type: var type })
            KeepUnsent(matchId, type, match.HasWon);
    }

    /// <summary>Only a victory for trophies goes with the player to other clouds. There is room for one, and it gives way to nothing less.</summary>
    private void KeepUnsent(string matchId, GameType type, bool isWon)
    {
        if (BoardGameService.PvPMatchService?.Unsent is not { } moves || moves.MatchId != matchId) return;
        var cloud = isWon && type == GameType.PvP ? OnlineOptions.Current.Cloud : null;
        if (cloud == null && Player.UnsentMoves is { Cloud: not null } won && IsRemembered(won)) return;
        Player.UnsentMoves = moves with { Cloud = cloud, WonAt = _clock.GetUtcNow().UtcDateTime };
        SaveGame.ScheduleSave();
    }

    private void Begin(string matchId, GameType type, bool isWon)
    {
        LastOutcome = null;
        Player.SpentBoosts?.IsPlaying = false;
        // Whoever closes the game now has won all the same.
        if (isWon) KeepUnsent(matchId, type, isWon);
        Settle(matchId, type, isWon).LogFailure("[DuelSettlement] The duel is not settled");
    }

    private async Task Settle(string matchId, GameType type, bool isWon)
    {
        var duel = PvPManager.Duel;
        var result = !duel.IsRemoteGame ? null : BoardGameService.PvPMatchService?.GivenUpMatch == matchId ? DuelResult.Void : await AwaitResult(matchId, Patience);
        var isLate = result == null && isWon && duel.IsRemoteGame && type == GameType.PvP;
        if (isLate) result = await AwaitLateResult(matchId);
        if (result != null && Player.UnsentMoves?.MatchId == matchId) Player.UnsentMoves = null;
        if (isLate && Player.HeldDuelId != matchId)
        {
            // The next duel has taken its place, and holds a life of its own. The trophies come with the cloud's book.
            if (result?.Winner == PlayerId && Player.LastDuelId != matchId) Stakes.PayWin(result.Of(PlayerId).Total);
            SaveGame.ScheduleSave();
            await ForgetMatch(matchId);
            return;
        }
        // The other one may have left just before the player did.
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
            return await BotDuels.Book(new(matchId, isWon, opponentTrophies)) is var (change, total)
                ? Stakes.Settle(matchId, isWon, change, total)
                : isWon && !duel.PaysTrophies ? Stakes.Settle(matchId, isWon, 0, Player.Trophies)
                : Stakes.Settle(matchId, isWon, opponentTrophies);
        _left = matchId;
        return Stakes.SettleForNow(matchId, opponentTrophies);
    }

    /// <summary>Until the cloud has the last moves, the duel is held as if it still went on.</summary>
    private async Task<DuelResult?> AwaitLateResult(string matchId)
    {
        _left = _unsure = matchId;
        var result = await AwaitResult(matchId, Timeout.InfiniteTimeSpan);
        // A level that was begun meanwhile has set a life of its own aside.
        while (GameModeManager.IsInGame) await Task.Delay(Pause, _clock);
        _unsure = null;
        return result;
    }

    /// <summary>What the referee has booked; null when he does not answer in time.</summary>
    private async Task<DuelResult?> AwaitResult(string matchId, TimeSpan patience)
    {
        var result = new TaskCompletionSource<DuelResult?>(TaskCreationOptions.RunContinuationsAsynchronously);
        using var listening = Cloud.Documents.Listen(DuelDocument.Of(matchId), match =>
        {
            if (DuelDocument.ReadResult(match) is { } end) result.TrySetResult(end);
        });
        return await Task.WhenAny(result.Task, Task.Delay(patience, _clock)) == result.Task ? await result.Task : null;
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
            Log.Warning($"[DuelSettlement] The match stays under the player's name: {exception.Message}");
        }
    }

    private Task ForgetMatch(ICloud cloud, string matchId) => cloud.Documents.RunTransaction(async transaction =>
    {
        var pointer = Matchmaker.PointerOf(PlayerId);
        // He may be in another one by now.
        var isNoted = Matchmaker.TryReadMatchInstanceFromDocument(await transaction.Read(pointer), out var match) && match.MatchId == matchId;
        if (isNoted) transaction.Write(DocumentWrite.Delete(pointer));
        return isNoted;
    });
}
