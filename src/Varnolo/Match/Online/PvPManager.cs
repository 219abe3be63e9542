using Stagix;
using Varnolo.Art;
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Core.Timing;
using Varnolo.Core.Utilities;
using Varnolo.Match.Duels;
using Varnolo.Match.Session;
using Varnolo.Match.Session.Games;
using Varnolo.Online;
using Varnolo.Online.Cloud;
using Varnolo.Online.Referee;
using Varnolo.Players;
using Varnolo.Players.Looks;
using Varnolo.Players.Profiles;
using Varnolo.Players.Wallets;
using MatchConfig = Varnolo.Match.Older.MatchConfig;

namespace Varnolo.Match.Online;

/// <summary>Finds and prepares a match: against a stranger, a friend ("PwF"), or a bot if no player is found.</summary>
public sealed partial class PvPManager(TimeProvider? clock = null) : BaseService(autoInitialize: false)
{
    /// <summary>Sent as the player's level with every search. The cloud ignores it.</summary>
    private const int PlayerLevel = 10;

    private const string LastMatchKey = "Last match with a person";

    /// <summary>
    /// How many matches to try with the same friend. The second attempt is for a friend whose connection was
    /// down for a moment. The cloud would mistake more attempts for code guessing or an endless search.
    /// </summary>
    private const int MaxFriendAttempts = 2;

    private static readonly TimeSpan RetryPause = TimeSpan.FromSeconds(1);

    /// <summary>How long to wait for the opponent's card if the connection fails. After that, the duel starts without it.</summary>
    private static readonly TimeSpan CardTimeout = TimeSpan.FromSeconds(4);

    private readonly TimeProvider _clock = clock ?? GameClock.Instance;
    private readonly AvatarView _pvpOpponentAvatarView = new("character_you_stagemold", "Dawn");

    [Injected] private partial IFirestoreProvider Firestore { get; }
    [Injected] private partial ICloud Cloud { get; }
    [Injected] private partial CharacterManager CharacterManager { get; }
    [Injected] private partial IResourceLoadTask<AssetRepository> Assets { get; }
    [Injected] private partial IGeneralConfigProvider GeneralConfig { get; }
    [Injected] private partial IWalletDataProvider Wallet { get; }
    [Injected] private partial IFeaturesConfigProvider Features { get; }

    /// <summary>Raised when a match is ready to be played.</summary>
    public event Action? OnFindMatchComplete;

    /// <summary>Raised when a search ends without an opponent, even if a bot then takes their place.</summary>
    public event Action? OnCancelMatchmaking;

    public OnlineDuel Duel { get; } = new();

    /// <summary>Whether the last search failed because the connection was lost.</summary>
    internal bool HasLostConnection { get; private set; }

    /// <summary>
    /// The last match against a person that the player joined on this machine. The save can't tell,
    /// because it's shared between the player's machines.
    /// </summary>
    internal static string LastMatchHere
    {
        get => Stage.Current.Prefs.GetString(LastMatchKey);
        private set
        {
            Stage.Current.Prefs.Set(LastMatchKey, value);
            // Save immediately. The preferences are otherwise only saved when the game loses focus or ends, and it may crash before that.
            Stage.Current.Prefs.Save();
        }
    }

    private QueueExit QueueExit => field ??= new(Cloud, _clock);

    private PlayerProfile Player => CharacterManager.Player;

    private LeagueData League => LeaguesConfig.GetLeagueData(LeaguesConfig.GetLeagueFromTrophies(Player.Trophies));

    /// <summary>Waits until the cloud has created a match with another player.</summary>
    /// <param name="isRetry">Whether one of the players has not joined the match that was found before.</param>
    private delegate Task<MatchConfig> MatchFinder(IDocumentStore store, bool isRetry, CancellationToken cancellation);

    /// <summary>What differs between searches for strangers, friends and rematches. <see cref="Run"/> is the same for all.</summary>
    /// <param name="ManualCancellation">Cancelled by the player.</param>
    private sealed record Search(TimeSpan Timeout, CancellationToken ManualCancellation)
    {
        public required MatchFinder Find { get; init; }

        /// <summary>Called if the search fails, but not if the player has cancelled it.</summary>
        public Action? NobodyJoined { get; init; }

        /// <summary>Whether the player waits in their own room.</summary>
        public bool IsInOwnRoom { get; init; }

        /// <summary>How many matches to try. Each of them is void if one of its players doesn't join.</summary>
        public int MaxAttempts { get; init; } = int.MaxValue;

        /// <summary>Logged when the player has cancelled the search.</summary>
        public string CancelMessage { get; init; } = "Cancel PwF Match";

        public bool HasPlayerCancelled => ManualCancellation.IsCancellationRequested;
    }

    /// <summary>Searches for a stranger. If none is found in time, the player gets a bot.</summary>
    /// <returns>The match's ID, or null if the player has cancelled.</returns>
    public async Task<string?> FindStranger(TimeSpan botMatchTimeOut, CancellationToken manualCancellation)
    {
        var terms = await Run(new Search(botMatchTimeOut, manualCancellation)
        {
            Find = (store, _, cancellation) => Matchmaker.FindStranger(store, CreateSeeker(), cancellation),
            CancelMessage = "Cancel Match",
        });
        if (terms == null && manualCancellation.IsCancellationRequested) return null;
        terms ??= StartBotMatch(League);
        PopulateGameParameters(League, terms);
        OnFindMatchComplete?.Invoke();
        return terms.MatchId;
    }

    /// <summary>Waits for a friend in the player's own room.</summary>
    /// <param name="roomClosed">Called when the room is closed without a match, unless the player has cancelled.</param>
    /// <returns>The match's ID, or null if there is no match.</returns>
    public Task<string?> WaitForFriend(TimeSpan roomTimeOut, Action? roomClosed, CancellationToken manualCancellation) =>
        FindFriend(new Search(roomTimeOut, manualCancellation)
        {
            // If a friend has entered the room but not joined the match, the cloud has reopened the room.
            Find = (store, isRetry, cancellation) => Matchmaker.WaitForFriend(store, Player.PlayerId, cancellation, isOpenAgain: isRetry),
            NobodyJoined = roomClosed,
            IsInOwnRoom = true,
        });

    /// <summary>Joins a friend's room. The callbacks are not called after the player has cancelled.</summary>
    /// <param name="roomUnavailable">Called if there is no such room or its owner doesn't join the match.</param>
    /// <param name="joinComplete">Called with whether the player could enter the room, and if not, why.</param>
    /// <returns>The match's ID, or null if there is no match.</returns>
    public Task<string?> JoinFriend(
        TimeSpan roomTimeOut, string roomCode, Action? roomUnavailable, Action<bool, string?>? joinComplete, CancellationToken manualCancellation)
    {
        var hasEntered = false;
        return FindFriend(new Search(roomTimeOut, manualCancellation)
        {
            Find = (store, _, cancellation) => Matchmaker.JoinFriend(store, CreateSeeker(), roomCode, OnAnswer, cancellation),
            NobodyJoined = OnOwnerMissing,
            MaxAttempts = MaxFriendAttempts,
        });

        void OnAnswer(string? refusal)
        {
            hasEntered = refusal == null;
            if (manualCancellation.IsCancellationRequested) return;
            joinComplete?.Invoke(hasEntered, refusal);
            if (refusal == Matchmaker.InvalidCode) roomUnavailable?.Invoke();
        }

        void OnOwnerMissing()
        {
            // If the player couldn't even enter the room, OnAnswer has already reported the reason.
            if (hasEntered) roomUnavailable?.Invoke();
        }
    }

    /// <summary>Asks the last opponent for a rematch.</summary>
    /// <param name="roomClosed">Called when the opponent hasn't joined.</param>
    /// <returns>The match's ID, or null if there is no match.</returns>
    public Task<string?> FindRematch(TimeSpan timeOut, string lastMatchId, Action? roomClosed, CancellationToken manualCancellation) =>
        FindFriend(new Search(timeOut, manualCancellation)
        {
            Find = (store, _, cancellation) => WaitForLastOpponent(store, lastMatchId, cancellation),
            NobodyJoined = roomClosed,
            MaxAttempts = MaxFriendAttempts,
        });

    public override void Dispose()
    {
        QueueExit.Stop();
        base.Dispose();
    }

    protected override async Task OnInitialize()
    {
        await Task.WhenAll(
            CharacterManager.Initialize(), Assets.Initialize(), GeneralConfig.Initialize(), BotNames.Instance.Initialize(),
            LeaguesConfig.Instance.Initialize());
    }

    /// <summary>The rules version of the current board.</summary>
    internal int Rules => Features.GetFeatureState("boardRebuild") ? DuelTerms.CurrentRules : DuelTerms.OlderBoardRules;

    /// <summary>The equipped boosts without duplicates, under the names used in matches.</summary>
    internal string[] EquippedBoosts
    {
        get
        {
            // Perks aren't used up, so the player always has them.
            var available = Player.Loadout.AllBoostsAndPerks.Where(powerup => powerup.IsPerk || Player.GetPowerupAmount(powerup) > 0);
            var names = available.Select(static powerup => GameParameterOperations.ConvertBoostIdToMatchItem(powerup.ID));
            // Boosts that matches don't know have an empty name.
            return [.. names.Where(static name => name != "").Distinct()];
        }
    }

    private MatchSeeker CreateSeeker() => new(Player.PlayerId, PlayerLevel, EquippedBoosts, Rules);

    /// <returns>The match's ID, or null if the search has failed.</returns>
    private async Task<string?> FindFriend(Search search)
    {
        if (await Run(search) is not { } terms) return null;
        Duel.MakeReady(CreateParameters(GameType.PwF, terms), search.IsInOwnRoom);
        OnFindMatchComplete?.Invoke();
        return terms.MatchId;
    }

    /// <summary>Waits for the last opponent. If the connection fails, tries again, because the opponent may be waiting too.</summary>
    private async Task<MatchConfig> WaitForLastOpponent(IDocumentStore store, string lastMatchId, CancellationToken cancellation)
    {
        while (true)
        {
            try
            {
                return await Matchmaker.FindRematch(store, CreateSeeker(), lastMatchId, cancellation);
            }
            catch (CloudException exception) when (exception.Code == CloudError.Unavailable)
            {
                await Task.Delay(RetryPause, _clock, cancellation)
                    .ConfigureAwait(ConfigureAwaitOptions.SuppressThrowing | ConfigureAwaitOptions.ContinueOnCapturedContext);
                // Report the connection failure instead of the cancellation. The player may still be in the queue, and OnSearchFailed then removes them.
                if (cancellation.IsCancellationRequested) throw;
            }
        }
    }

    /// <summary>Searches until both players have joined a match. Returns null if the time is up, the player cancels, or the search fails.</summary>
    private async Task<DuelTerms?> Run(Search search)
    {
        HasLostConnection = false;
        await QueueExit.Stop().ConfigureAwait(ConfigureAwaitOptions.SuppressThrowing | ConfigureAwaitOptions.ContinueOnCapturedContext);
        using var timeoutCancellation = new CancellationTokenSource(search.Timeout, _clock);
        using var findCancellation = CancellationTokenSource.CreateLinkedTokenSource(timeoutCancellation.Token, search.ManualCancellation);
        try
        {
            if (await FindAndJoin(search, findCancellation.Token) is { } terms) return terms;
        }
        catch (OperationCanceledException)
        {
            // The player has cancelled, the time is up, the friend's room can't be entered, or the cloud hasn't started the match in time.
        }
        catch (Exception exception) when (exception is CloudException or InvalidOperationException or FormatException)
        {
            HasLostConnection = exception is CloudException { Code: CloudError.Unavailable };
            OnSearchFailed(exception, search.HasPlayerCancelled);
        }
        if (search.HasPlayerCancelled) Log.Info($"[PvPManager] {search.CancelMessage}");
        else search.NobodyJoined?.Invoke();
        OnCancelMatchmaking?.Invoke();
        return null;
    }

    /// <param name="findCancellation">Cancelled when the player cancels or the time is up. A match that has been found by then can still be joined.</param>
    /// <returns>The terms of the match once both players have joined it, or null if there won't be one.</returns>
    private async Task<DuelTerms?> FindAndJoin(Search search, CancellationToken findCancellation)
    {
        string? voidMatchId = null;
        for (var attempt = 0; attempt < search.MaxAttempts; attempt++)
        {
            if (await Firestore.TryGetFirebaseFirestore() is not { IsSuccess: true, Data: { } store })
            {
                HasLostConnection = true;
                return null;
            }
            var match = await search.Find(store, isRetry: attempt > 0, findCancellation);
            // A reopened room leads to another match. If the cloud still returns the void one, the room has stayed closed.
            if (match.MatchId == voidMatchId) return null;
            if (await OnRemoteMatchFound(match, store, search.ManualCancellation) is { } terms) return terms;
            if (search.HasPlayerCancelled) return null;
            Log.Info("[PvPManager] One of the players did not join; continuing the search");
            voidMatchId = match.MatchId;
        }
        return null;
    }

    private void OnSearchFailed(Exception exception, bool hasPlayerCancelled)
    {
        switch (exception)
        {
            case CloudException { Code: CloudError.Unavailable or CloudError.Aborted }:
                // The player may still be in the queue. Aborted means that other players joined or left at the same time.
                Log.Warning($"[PvPManager] The cloud did not complete the search: {exception.Message}");
                QueueExit.Begin(Player.PlayerId);
                break;
            case CloudException { Code: CloudError.FailedPrecondition or CloudError.NotFound }:
                // The opponent may use different rules or have left.
                Log.Info($"[PvPManager] Could not start a match: {exception.Message}");
                break;
            default:
                // After the player has cancelled, errors are expected, because the cloud may have closed.
                if (!hasPlayerCancelled) Log.Exception(exception, "[PvPManager] The search failed");
                break;
        }
    }

    /// <summary>Joins a match that the cloud has created, and loads everything about the opponent.</summary>
    /// <returns>The match's terms, or null if the match is void because one of the players didn't join.</returns>
    private async Task<DuelTerms?> OnRemoteMatchFound(MatchConfig config, IDocumentStore store, CancellationToken manualCancellation)
    {
        LastMatchHere = config.MatchId!;
        if (await new Arrival(Cloud, Player.PlayerId, _clock).JoinMatch(config, manualCancellation) is not { } match) return null;
        var terms = DuelDocument.ReadTerms(match);
        if (!terms.IsPlayer(Player.PlayerId) || terms.Rules != Rules || match.Id == Player.LastDuelId)
            throw new FormatException($"Match {match.Id} is for other players or another board, or is already over");
        await DescribeDuel(match, terms, store);
        Log.Info("[PvPManager] Found Match");
        return terms;
    }

    /// <summary>Stores the opponent, the start and the stakes of a match against a person in <see cref="Duel"/>.</summary>
    private async Task DescribeDuel(CloudDocument match, DuelTerms terms, IDocumentStore store)
    {
        var opponent = terms.GetOpponent(Player.PlayerId);
        Duel.IsRemoteGame = true;
        Duel.OpponentProfile = await GetPvpOpponentProfile(opponent, DuelDocument.ReadTrophies(match, terms, opponent), store);
        Faces.SetOutfit(Duel.OpponentProfile.Username, Duel.OpponentProfile.Outfit);
        Duel.StartsAt = DuelDocument.ReadStart(match);
        Duel.PaysTrophies = DuelDocument.PaysForWin(match, terms, Player.PlayerId);
        // The player only loses trophies if the opponent gets some for the win.
        Duel.CostsTrophies = DuelDocument.PaysForWin(match, terms, opponent);
    }

    /// <summary>Loads the opponent's profile. If their card isn't available, uses default values and a made-up name.</summary>
    private async Task<PvpOpponentProfile> GetPvpOpponentProfile(string opponent, int trophies, IDocumentStore store)
    {
        MultiplayerProfile card;
        try
        {
            card = await _clock.RetryWhileUnavailable(CardTimeout, () => MultiplayerProfileHelpers.GetUserMultiplayerProfile(store, opponent));
        }
        catch (Exception exception) when (exception is InvalidOperationException or CloudException)
        {
            Log.Warning($"[PvPManager] Could not load the opponent's card: {exception.Message}");
            card = new();
        }
        if (string.IsNullOrWhiteSpace(card.Name)) card.Name = PlayerNames.MakeUp(opponent);
        card.Trophies = trophies;
        return new(card, opponent, _pvpOpponentAvatarView, Player.DefaultInventory, Assets.Resource!);
    }

    /// <summary>Makes a bot the opponent, and returns the terms of the match.</summary>
    private DuelTerms StartBotMatch(LeagueData league)
    {
        Log.Info("[PvPManager] Start Bot Match");
        var generator = new ProfileGenerator([.. BotNames.Instance.Names], LeaguesConfig.GetLeagueData, Assets.Resource!);
        var bot = generator.GenerateCharacterProfile(league, _pvpOpponentAvatarView, Player);
        Duel.IsRemoteGame = false;
        // On a server, wins against bots earn trophies until the player reaches the highest league.
        Duel.PaysTrophies = !OnlineOptions.Current.UsesServer || !LeaguesConfig.Table.IsHighest(Player.Trophies);
        Duel.CostsTrophies = true;
        Duel.OpponentProfile = bot;
        var random = new System.Random(ThreadSafeRandom.Next());
        var botStarts = random.Next(2) == 1;
        return new()
        {
            MatchId = Guid.NewGuid().ToString(),
            Player1 = Player.PlayerId,
            Player2 = bot.PlayerId,
            StartingPlayer = botStarts ? bot.PlayerId : Player.PlayerId,
            Board = DuelTerms.CreateRandomBoard(random),
            AfterDraw = DuelTerms.CreateStonesAfterDraw(random),
            Boosts1 = EquippedBoosts,
            Boosts2 = [.. GameParameterOperations.ToInventory(league.LoadoutData?.Boosts).Items!.Select(static item => item.Id!)],
            TargetScore = OnlineModes.DuelTarget,
            TurnSeconds = GeneralConfig.Data.TimePerRoundSeconds,
        };
    }

    private void PopulateGameParameters(LeagueData league, DuelTerms terms)
    {
        var parameters = CreateParameters(GameType.PvP, terms);
        Duel.MakeReady(Duel.IsRemoteGame ? parameters : parameters with { Ai = CreateAiSettings(league) });
    }

    private AiSettings CreateAiSettings(LeagueData league)
    {
        var general = GeneralConfig.Data;
        // The bot waits before each move, as if it were thinking. Its actual search may take as long as the longest wait.
        return new(
            MinYieldingTimeSeconds: general.PvpBotMinThinkingTimeSeconds,
            MaxYieldingTimeSeconds: general.PvpBotMaxThinkingTimeSeconds,
            ThinkingTimeoutSeconds: general.PvpBotMaxThinkingTimeSeconds,
            // The bot even uses boosts that gain no stones.
            PowerupsStoreCountDifferenceThreshold: 0,
            Difficulty: Random.Range(league.MinBotDifficulty, league.MaxBotDifficulty),
            SearchDepth: league.BotSearchDepth,
            Profile: league.BotProfile);
    }

    private GameParameters CreateParameters(GameType type, DuelTerms terms)
    {
        var general = GeneralConfig.Data;
        return new()
        {
            GameId = terms.MatchId,
            Type = type,
            MatchConfig = new()
            {
                MatchId = terms.MatchId,
                Player1Id = terms.Player1,
                Player2Id = terms.Player2,
                StartingPlayerId = terms.StartingPlayer,
                BallCountGoal = terms.TargetScore,
                DisconnectBufferSeconds = general.PvpDisconnectBufferSeconds,
            },
            Terms = terms,
            PlayerId = Player.PlayerId,
            OpponentName = Duel.OpponentProfile?.Username,
            Powerups = new(Enabled: true, PowerupType.Consumable),
            TimedTurns = new(Enabled: true, terms.TurnSeconds, general.PvpDisconnectBufferSeconds),
            BoardID = Wallet.GetEquippedId(WalletConst.BoardCosmeticID),
            PlayerStoneID = Wallet.GetEquippedId(WalletConst.StoneCosmeticID),
            OpponentStoneID = "default",
        };
    }
}
