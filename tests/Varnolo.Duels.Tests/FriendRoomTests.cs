using Varnolo.Economy.Payments;
using Varnolo.Match.Online;
using Varnolo.Match.Session;
using Varnolo.Online;
using Varnolo.Online.Cloud;
using Varnolo.Online.Referee;
using Varnolo.Players.Wallets;
using Varnolo.Save;

namespace Varnolo.Tests.Match.Online;

/// <summary>Tests rooms in which the player waits for a friend, and rematches.</summary>
public sealed class FriendRoomTests : OnlineGameTests
{
    private IPwfSaveDataProvider Rooms => Game.Get<IPwfSaveDataProvider>();

    [Fact]
    public void A_room_ignores_earlier_matches_and_reopens_if_the_friend_leaves()
    {
        PairWithOpponent(Friends.PayWithFree);
        LetOpponentLeave();
        LetOpponentEnter();
        LetOpponentJoin();
        RunUntil(() => IsMatchFound);

        // The match above is never finished, so the cloud keeps its documents. A new room must ignore them.
        IsMatchFound = false;
        PairWithOpponent(Friends.OpenRoom);
        Assert.False(IsMatchFound);
    }

    [Fact]
    public void After_cancelling_and_creating_a_room_again_the_new_code_is_shown()
    {
        Game.Get<CloudConditions>().Delay = TimeSpan.FromSeconds(.5);
        Game.Host.Do(Friends.PayWithFree);
        Game.Host.Run(.1f);
        Game.Host.Do(() =>
        {
            Friends.CloseRoom();
            Friends.PayWithFree();
        });
        RunUntil(() => !string.IsNullOrEmpty(Friends.RoomCode) && Matchmaking.EarlierSearches.IsCompleted);
        var queueEntry = Read(CloudPath.Of(FirestoreConstants.MatchQueueCollectionName, PlayerId));
        Assert.True(queueEntry.TryGet<string>(MatchQueue.RoomCode, out var code));
        Assert.Equal(Friends.RoomCode, code);
    }

    [Fact]
    public void A_closed_room_does_not_replace_the_friends_room()
    {
        const string FriendsCode = "123456";
        Game.Get<CloudConditions>().Delay = TimeSpan.FromSeconds(.5);
        Game.Host.Do(Friends.PayWithFree);
        Game.Host.Run(.1f);
        Game.Host.Do(() =>
        {
            Friends.CloseRoom();
            Friends.JoinRoom(FriendsCode);
        });
        RunUntil(() => !Matchmaking.IsFindingMatch);
        Assert.Equal(FriendsCode, Friends.RoomCode);
    }

    [Fact]
    public void A_room_is_charged_if_the_friend_joins()
    {
        MeetOpponentInRoom();
        RunUntil(() => !Matchmaking.IsFindingMatch);
        Assert.Equal(1, Rooms.GetUsedFreeRoomCount());
    }

    [Theory]
    [InlineData("the room times out")]
    [InlineData("the player closes the room")]
    [InlineData("the player quits the game")]
    [InlineData("the game crashes")]
    public void A_room_costs_nothing_if_nobody_joins(string ending)
    {
        // Start a search that times out sooner than the room's own. Only one search runs at a time.
        if (ending == "the room times out") Game.Host.Do(() => Matchmaking.WaitForFriend(seconds: 2));
        Game.Host.Do(Friends.PayWithFree);
        RunUntil(() => !string.IsNullOrEmpty(Friends.RoomCode));
        Assert.Equal(1, Rooms.GetUsedFreeRoomCount());

        switch (ending)
        {
            case "the player closes the room":
                Game.Host.Do(Friends.CloseRoom);
                break;
            case "the player quits the game":
                Game.Quit();
                StartGame();
                break;
            case "the game crashes":
                SaveAndCrash();
                StartGame();
                break;
        }
        RunUntil(() => !Matchmaking.IsFindingMatch);
        Assert.Equal(0, Rooms.GetUsedFreeRoomCount());
    }

    /// <summary>On a slow connection, the player can open a room before the game learns that an earlier search has found an opponent.</summary>
    [Theory]
    [InlineData("a stranger", 0)]
    [InlineData("a rematch", 0)]
    [InlineData("a friend in an earlier room", 1)]
    public void A_new_room_does_not_disturb_a_match_from_an_earlier_search(string awaited, int usedRooms)
    {
        if (awaited == "a rematch")
        {
            PairWithOpponent(Friends.OpenRoom);
            LetOpponentJoin();
            RunUntil(() => IsMatchFound);
            IsMatchFound = false;
            PairWithOpponent(() => Matchmaking.FindRematch(MatchId, seconds: 30), code: MatchId);
        }
        else PairWithOpponent(awaited == "a stranger" ? Search : Friends.PayWithFree);
        RunUntil(() => DuelDocument.IsPresent(ReadMatch(), Terms!, PlayerId));
        LetOpponentJoin();
        Game.Host.Do(() =>
        {
            Friends.CloseRoom();
            Friends.PayWithFree();
        });
        RunUntil(() => IsMatchFound);
        Assert.Equal(usedRooms, Rooms.GetUsedFreeRoomCount());
        // The room must not be created any more, because its notices would lead the player away from the match.
        Game.Host.Run(1);
        Assert.False(IsInQueue);
    }

    [Fact]
    public void Only_the_last_of_several_rooms_is_paid_for()
    {
        Game.Host.Do(() =>
        {
            Friends.PayWithFree();
            Friends.PayWithFree();
        });
        Assert.Equal(1, Rooms.GetUsedFreeRoomCount());
    }

    [Fact]
    public void A_double_click_pays_for_only_one_room()
    {
        Game.Wallet.SetAmount(WalletConst.GemID, 10);
        // The second click comes while the first payment is being saved.
        Game.Get<ITransactionModule>().Granted += _ => Friends.PayWithGems();
        Game.Host.Do(Friends.PayWithGems);
        RunUntil(() => Matchmaking.IsFindingMatch);
        Assert.Equal(10 - Friends.GetRoomGemPrice(), Gems);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_crash_while_paying_for_a_room_costs_no_gems(bool hasOtherRoom)
    {
        while (Rooms.GetUsedFreeRoomCount() < Game.Get<IPwFConfigProvider>().NumberOfFreeRoomGenerations) Rooms.UseFreeRoomGeneration();
        Game.Wallet.SetAmount(WalletConst.GemID, 10);
        if (hasOtherRoom)
        {
            Game.Host.Do(Friends.PayWithGems);
            RunUntil(() => !string.IsNullOrEmpty(Friends.RoomCode));
        }
        Game.SaveNow();
        Game.Get<CloudConditions>().Delay = TimeSpan.FromSeconds(3);
        var saveFile = Path.Combine(GameFolder, "localFileSave.json");
        var lastSaved = File.GetLastWriteTimeUtc(saveFile);
        Game.Host.Do(Friends.PayWithGems);
        // Crash after the local save, before the cloud has responded.
        RunUntil(() => File.GetLastWriteTimeUtc(saveFile) > lastSaved);
        Crash();
        StartGame();
        Assert.Equal(10, Gems);
    }

    /// <summary>The player declines a rematch, but then asks for one after all. That search ends because Bo declines or the time is up.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_declined_rematch_does_not_affect_the_next_search(bool opponentDeclines)
    {
        MeetOpponentInRoom();
        Launch();
        WaitForOwnTurn();
        GiveUp();
        RunUntil(() => !Game.Get<IBoardGameService>().IsMatchRunning);
        DeclineRematchOffline();
        RunUntil(() => DuelDocument.ReadAnswer(ReadMatch(), Terms!, PlayerId) == false);

        if (opponentDeclines)
        {
            GoOffline();
            RequestRematch(secondsToWait: 120);
            Game.Host.Run(1);
            GoOnline();
            RunUntil(() => IsInQueue);
            AnswerAsOpponent(wantsRematch: false);
        }
        else RequestRematch(secondsToWait: .1f);
        RunUntil(() => !Matchmaking.IsFindingMatch);

        Game.Host.Do(Search);
        RunUntil(() => IsInQueue);
        AnswerAsOpponent(wantsRematch: true);
        AnswerAsOpponent(wantsRematch: false);
        Assert.True(Matchmaking.IsFindingMatch);
    }

    /// <summary>Declines a rematch while the cloud is unavailable, which isn't an error. The game sends the answer later.</summary>
    private void DeclineRematchOffline()
    {
        // Finish all uploads first, because an interrupted one would log errors of its own.
        Game.Host.Run(((GameStateService)Game.Get<IGameStateService>()).SaveGameState);
        using var log = new ErrorLog();
        GoOffline();
        Game.Host.Do(() => AnswerRematch(isWanted: false));
        Game.Host.Run(() => log.WaitFor("[Rematches]", TestContext.Current.CancellationToken));
        GoOnline();
        Assert.Empty(log.Errors);
    }

    private void RequestRematch(float secondsToWait) => Game.Host.Do(() =>
    {
        AnswerRematch(isWanted: true);
        Matchmaking.FindRematch(MatchId, secondsToWait);
    });

    private void AnswerRematch(bool isWanted)
    {
        var rematches = Game.Get<Rematches>();
        rematches.Open();
        rematches.Answer(isWanted);
    }

    private void AnswerAsOpponent(bool wantsRematch)
    {
        Game.Host.Run(() => OpponentCloud.Documents.Write([DuelDocument.CreateAnswerWrite(Terms!, OpponentId, wantsRematch)]));
        RunInRealTime(seconds: .2);
    }
}
