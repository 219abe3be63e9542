using System.Diagnostics;
using System.Diagnostics.CodeAnalysis;
using Newtonsoft.Json;
using Varnolo.Boards;
using Varnolo.Core.Services;
using Varnolo.Core.Utilities;
using Varnolo.Match.Duels;
using Varnolo.Match.Engine;
using Varnolo.Match.Online;
using Varnolo.Match.Session;
using Varnolo.Match.Session.Flow;
using Varnolo.Online;
using Varnolo.Online.Cloud;
using Varnolo.Online.Cloud.Backend;
using Varnolo.Online.Cloud.Embedded;
using Varnolo.Online.Referee;
using Varnolo.Players.Profiles;
using Varnolo.Players.SaveGame;
using Varnolo.Save;
using OnlinePlayer = Varnolo.Tests.Online.OnlinePlayer;

namespace Varnolo.Tests.Match.Online;

/// <summary>
/// The complete game and Bo, a simulated opponent, in the same cloud. The player has the first turn in every match, unless a test says otherwise.
/// </summary>
public abstract class OnlineGameTests : IDisposable
{
    /// <summary>Bo's ID. It looks like a bot's, because players may have the same ID as bots.</summary>
    private protected const string OpponentId = "Bot";

    /// <summary>Cloud files for <see cref="SwitchCloud"/>. The second one is the original cloud at a new address.</summary>
    private protected const string OriginalCloud = "cloud.db", OriginalCloudMoved = "./cloud.db", OtherCloud = "elsewhere.db";

    /// <summary>A board on which either player wins by sowing the pit next to their store.</summary>
    private static readonly int[] BoardBeforeLastMove = [1, 0, 0, 0, 0, 1, 24, 1, 0, 0, 0, 0, 1, 24];

    /// <summary>The pit next to a player's store, counted from that player's seat.</summary>
    private protected const int LastPit = 5;

    private readonly string _folder = Directory.CreateTempSubdirectory("varnolo").FullName;
    private readonly OnlineOptions _originalOptions = OnlineOptions.Current;

    protected OnlineGameTests()
    {
        SwitchCloud(OriginalCloud);
        StartGame();
        Game.SaveNow();
        Database = new(GetCloudFile(OriginalCloud));
        OpponentCloud = new(GetCloudFile(OriginalCloud), Path.Combine(_folder, "other.json"));
        OpponentCloud.Account.SignInAnonymously(default).Wait();
        var card = new { multiplayerProfile = new { Name = "Bo", Trophies = 40 } };
        OpponentCloud.Documents.Set(CloudPath.Of(FirestoreConstants.UserSavesCollectionName, OpponentId), card).Wait();
        Opponent = new(OpponentCloud.Documents, OpponentCloud.Functions, OpponentId, seed: 3);
    }

    public void Dispose()
    {
        GameClock.Shift = default;
        Opponent.Dispose();
        Game.Dispose();
        OpponentCloud.Dispose();
        Database.Dispose();
        OnlineOptions.Current = _originalOptions;
        TestFolder.Delete(_folder);
    }

    private protected GameRun Game { get; private set; }

    private protected OnlinePlayer Opponent { get; }

    private protected EmbeddedCloud OpponentCloud { get; }

    /// <summary>Direct access to the original cloud's database, without permission checks.</summary>
    private protected CloudDatabase Database { get; }

    /// <summary>The last match against Bo, or null before the first one.</summary>
    private protected DuelTerms? Terms { get; private set; }

    private protected string MatchId => Terms!.MatchId;

    /// <summary>Whether the player's search has found an opponent who has joined the match.</summary>
    private protected bool IsMatchFound { get; set; }

    private protected string GameFolder => Path.Combine(_folder, "game");

    private protected PlayerProfile Player => Game.Player;
    private protected string PlayerId => Player.PlayerId;
    private protected int LifeCount => Game.Get<Lives>().Count;
    private protected int Gems => Game.Gems;
    private protected int Coins => Game.Coins;

    private protected IPvPService Duels => Game.Get<IPvPService>();
    private protected IPwFService Friends => Game.Get<IPwFService>();
    private protected MatchmakingManager Matchmaking => Game.Get<MatchmakingManager>();
    private protected DuelSettlement Settlement => Game.Get<DuelSettlement>();

    private protected static IServiceRegistry Board =>
        ServicesConfigurationProvider.Instance.GetSceneScopedServicesConfiguration(BoardScene.BuildIndex).Registry;

    private protected static IVarnoloCoreService Core => Board.GetService<IVarnoloCoreService>()!;

    private protected static int[] Stones =>
        Core.LastGameMatchData.TryGetLastBoardState(out var board) ? [.. board.Slots.Select(static slot => slot.StoneCount)] : [];

    private protected bool IsOwnTurn => !Core.AreListenersBusy() && Board.GetService<IMatchStateService>()!.IsWaitingForMove
        && Core.LastGameMatchData.TryGetLastTurn(out var turn) && turn.TurnPlayerId == PlayerId;

    private protected bool IsInQueue => Read(CloudPath.Of(FirestoreConstants.MatchQueueCollectionName, PlayerId)).Exists;

    /// <param name="startsOffline">Whether the player can't sign in until <see cref="GoOnline"/> is called.</param>
    [MemberNotNull(nameof(Game))]
    private protected void StartGame(bool startsOffline = false)
    {
        var run = new GameRun(Directory.CreateDirectory(GameFolder).FullName, startsOffline);
        run.Host.Run(() => run.Host.Stage.Scenes.Load(BoardScene.BuildIndex).Done);
        run.Host.Run(() => Task.WhenAll(run.Get<GameEvent>().Initialize(), run.Get<IBoardGameService>().Initialize()));
        run.Host.Run(() => Board.GetService<IMatchController>()!.Initialize());
        run.Host.Run(() => Task.WhenAll(run.Get<DuelSettlement>().Initialize(), run.Get<IPwFService>().Initialize()));
        run.Get<IPvPService>().SubscribeToMatchFound(() => IsMatchFound = true);
        Game = run;
    }

    /// <summary>Saves everything and then crashes the game. Nothing is saved or sent afterwards.</summary>
    private protected void SaveAndCrash()
    {
        Game.SaveNow();
        Crash();
    }

    private protected void Crash() => TestFolder.Crash(GameFolder, () =>
    {
        GoOffline();
        Game.Dispose();
    });

    /// <summary>Connects the game to another cloud from its next start on.</summary>
    private protected void SwitchCloud(string cloudFile) => OnlineOptions.Current = new(CloudFile: GetCloudFile(cloudFile));

    private protected string GetCloudFile(string name) => Path.Combine(_folder, name);

    private protected void GoOffline() => Game.Get<CloudConditions>().IsOffline = true;

    private protected void GoOnline() => Game.Get<CloudConditions>().IsOffline = false;

    /// <summary>Saves the player's card with a name. Without one, the cloud doesn't show it to anybody.</summary>
    private protected void SaveCard()
    {
        Player.SetUsername("Ada");
        // Wait for earlier uploads, which don't contain the name yet and would remove it from the card.
        Game.Host.Run(Game.Get<IGameStateService>().SaveGameState);
        var save = CloudPath.Of(FirestoreConstants.UserSavesCollectionName, PlayerId);
        var card = new Dictionary<string, object?> { [FirestoreConstants.MultiplayerProfileFieldName] = new { Name = "Ada" } };
        Game.Host.Run(() => Game.Get<ICloud>().Documents.Write([DocumentWrite.Merge(save, card)]));
    }

    private protected void AddTrophiesInCloud(int trophies)
    {
        var player = PlayerId;
        Game.Host.Run(() => Database.Run(session => new CardTable(session).AddTrophies(player, trophies)));
    }

    /// <summary>Searches for a stranger. After 30 seconds, a bot steps in.</summary>
    private protected void Search() => Matchmaking.FindMatch(roomCode: "", matchmakingDurationSeconds: 30);

    /// <summary>Finds a bot, because the search has no time to find a person.</summary>
    private protected void FindBot()
    {
        IsMatchFound = false;
        Game.Host.Do(() => Matchmaking.FindMatch(roomCode: "", matchmakingDurationSeconds: 0));
        RunUntil(() => IsMatchFound);
        ChangeBotDuel(terms => terms with { StartingPlayer = PlayerId });
    }

    private void ChangeBotDuel(Func<DuelTerms, DuelTerms> change)
    {
        var duel = Duels.GetDuel();
        duel.MakeReady(duel.Parameters with { Terms = change(duel.Parameters.Terms!) });
    }

    private protected void StartBotDuel()
    {
        FindBot();
        Launch();
        WaitForOwnTurn();
    }

    /// <summary>Starts a duel against a bot that the player's next move wins.</summary>
    private protected void StartBotDuelBeforeLastMove()
    {
        FindBot();
        ChangeBotDuel(static terms => terms with { Board = BoardBeforeLastMove });
        Launch();
        WaitForOwnTurn();
    }

    /// <summary>Starts the player's search and pairs them with Bo, who doesn't join the match yet.</summary>
    /// <param name="code">The ID of the last match if this is a rematch.</param>
    private protected void PairWithOpponent(Action search, string? code = null)
    {
        Game.Host.Do(search);
        LetOpponentEnter(code);
    }

    /// <summary>Starts a search that loses the connection. The cloud pairs the player with Bo, but the game doesn't know that yet.</summary>
    private protected void PairWithOpponentWhileOffline()
    {
        Game.Host.Do(Search);
        RunUntil(() => IsInQueue);
        GoOffline();
        LetOpponentEnter();
    }

    /// <summary>Lets Bo search for a stranger or enter the player's room, once the player is waiting there.</summary>
    private protected void LetOpponentEnter(string? code = null)
    {
        RunUntil(() => IsInQueue && Friends.RoomCode != null);
        Game.Host.Run(() => Opponent.Enter(code ?? Friends.RoomCode!));
        PrepareMatch(PlayerId);
    }

    /// <summary>Lets Bo join the match that they were paired for, without making any moves.</summary>
    private protected void LetOpponentJoin() => RunBetweenFrames(() => SetOpponentPresence(isPresent: true));

    private protected Task SetOpponentPresence(bool isPresent) =>
        OpponentCloud.Documents.Write([DuelDocument.CreatePresenceWrite(Terms!, OpponentId, isPresent)]);

    /// <summary>Lets Bo leave the match that they were paired for before it begins.</summary>
    private protected void LetOpponentLeave() =>
        Game.Host.Run(() => Matchmaker.TryVoidMatch(OpponentCloud.Functions, OpponentId, MatchId, VoidReason.Leaving));

    /// <summary>Finds Bo as a stranger. Bo then plays the match to the end.</summary>
    private protected void FindOpponent(string? startingPlayer = null)
    {
        Game.Host.Run(() => Opponent.Enter());
        Game.Host.Do(Search);
        BeginMatch(startingPlayer ?? PlayerId);
    }

    /// <summary>Lets Bo enter the player's room. Bo then plays the match to the end.</summary>
    private protected void MeetOpponentInRoom()
    {
        Game.Host.Do(Friends.PayWithFree);
        RunUntil(() => !string.IsNullOrEmpty(Friends.RoomCode));
        Game.Host.Run(() => Opponent.Enter(Friends.RoomCode!));
        BeginMatch(PlayerId);
    }

    private void BeginMatch(string startingPlayer)
    {
        PrepareMatch(startingPlayer);
        RunBetweenFrames(() => Opponent.Play(MatchId));
        RunUntil(() => IsMatchFound);
    }

    /// <summary>Waits for the match that the cloud has paired the players for. Both games read its terms only after Bo has joined.</summary>
    private void PrepareMatch(string startingPlayer)
    {
        string? matchId = null;
        Game.Host.Run(async () => matchId = await Opponent.WaitForMatch(after: Terms?.MatchId));
        // The cloud chooses the starting player at random.
        ChangeMatch(matchId!, new() { [FirestoreConstants.StartingPlayerIdFieldName] = startingPlayer });
        Terms = DuelDocument.ReadTerms(Read(DuelDocument.GetPath(matchId!)));
    }

    /// <summary>Starts the match that was found.</summary>
    private protected void Launch() => Game.Host.Do(() => Assert.True(Duels.LaunchPvPMatch()));

    /// <summary>Finds Bo as a stranger and starts the match.</summary>
    private protected void StartDuel()
    {
        FindOpponent();
        Launch();
    }

    /// <summary>Starts a match against Bo on a board on which either player's next move wins. Bo has the first turn.</summary>
    /// <param name="hasOpponentMoved">Whether Bo has already made a move that doesn't win, so that it's the player's turn.</param>
    private protected void StartDuelBeforeLastMove(bool hasOpponentMoved = true)
    {
        PairWithOpponent(Search);
        ChangeMatch(new() { [DuelDocument.Board] = BoardBeforeLastMove, [FirestoreConstants.StartingPlayerIdFieldName] = OpponentId });
        if (hasOpponentMoved) RecordAction(new() { Kind = DuelActionKind.Sow, Player = OpponentId, Slot = 0 });
        LetOpponentJoin();
        RunUntil(() => IsMatchFound);
        Launch();
        if (hasOpponentMoved) WaitForOwnTurn();
    }

    private protected void WaitForOwnTurn() => RunUntil(() => IsOwnTurn);

    private protected void SowWinningMove() => Assert.True(TrySow(LastPit));

    private protected bool TrySow(int pit) => Board.GetService<IInputController>()!.TrySubmitMove(
        new(MoveType.Sow, new SowMoveData { PlayerId = PlayerId, SlotIndex = pit, StoneCount = Stones[pit] }));

    /// <summary>Sows the first pit that has stones.</summary>
    private protected void SowFirstPit()
    {
        for (var pit = 0; pit <= LastPit; pit++)
            if (TrySow(pit))
                return;
    }

    private protected void GiveUp() => AbortMatch(PlayerId, "The player has given up");

    private protected void LetOpponentGiveUp() => AbortMatch(Duels.GetDuel().OpponentProfile!.PlayerId, "The opponent has given up");

    private void AbortMatch(string player, string reason) => Game.Host.Do(() => Board.GetService<IMatchStateService>()!.TryAbortMatch(player, reason));

    /// <summary>Waits for the result of the match that the cloud has sent to Bo.</summary>
    private protected DuelResult WaitForOpponentsResult() => Opponent.Result.GetAwaiter().GetResult();

    /// <summary>Reads the last match against Bo from the cloud.</summary>
    private protected CloudDocument ReadMatch() => Read(DuelDocument.GetPath(MatchId));

    /// <summary>Reads the result of the last match against Bo from the cloud. Returns null if it has none yet.</summary>
    private protected DuelResult? ReadResult() => DuelDocument.ReadResult(ReadMatch());

    private protected CloudDocument Read(CloudPath path) => Database.Run(session => new DocumentTable(session).Read(path)).Result;

    private protected void ChangeMatch(Dictionary<string, object?> fields) => ChangeMatch(MatchId, fields);

    private void ChangeMatch(string matchId, Dictionary<string, object?> fields) => WriteToDatabase(DocumentWrite.Merge(DuelDocument.GetPath(matchId), fields));

    private protected void DeleteMatch() =>
        Game.Host.Run(() => Database.Run(session => session.Execute("DELETE FROM documents WHERE path = $0", $"{DuelDocument.GetPath(MatchId)}")));

    private protected void WriteToDatabase(DocumentWrite write) => RunBetweenFrames(() => Database.Run(session =>
    {
        new DocumentTable(session).Write(write);
        return true;
    }));

    /// <summary>Adds an action to the referee's record of the match.</summary>
    private protected void RecordAction(DuelAction action) => RunBetweenFrames(() => Database.Run(session =>
    {
        var documents = new DocumentTable(session);
        var number = documents.Find(new(DuelDocument.GetRecordPath(MatchId))).Count;
        CloudMatch.Of(session, documents.Read(DuelDocument.GetPath(MatchId))).Record(DuelDocument.FormatNumber(number), JsonConvert.SerializeObject(action));
        return true;
    }));

    /// <summary>Ends the match in the cloud.</summary>
    /// <param name="winner">Null for a match that doesn't count.</param>
    private protected void EndMatch(string? winner) => RunBetweenFrames(() => Database.Run(session =>
    {
        CloudMatch.Of(session, new DocumentTable(session).Read(DuelDocument.GetPath(MatchId))).End(winner);
        return true;
    }));

    /// <summary>Blocks the game while the work runs, so that the game sees all its changes at once.</summary>
    private protected static void RunBetweenFrames(Func<Task> work) => Task.Run(work).Wait();

    private protected void RunUntil(Func<bool> condition) => Game.Host.Await(condition);

    /// <summary>Runs the game for this many real seconds, to give the cloud's threads time to respond.</summary>
    private protected void RunInRealTime(double seconds)
    {
        var stopwatch = Stopwatch.StartNew();
        RunUntil(() => stopwatch.Elapsed.TotalSeconds > seconds);
    }
}
