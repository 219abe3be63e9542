/*
 * Drives the whole game into matches on the older board and steers them to a wanted moment. Play
 * and Duel start the game, and both go through Open, which switches off the newer board's feature
 * before the match begins and returns when the player can act or the game is halted. The other
 * helpers build on that: they change the stones through Fill or SetStones, submit moves to the
 * BoardFlow, and run the host until a condition holds. Switched-off features are kept in a shared
 * list, so SwitchOn has to be called before an entry that needs them.
 */
using Stagix;
using Varnolo.Config;
using Varnolo.LegacyBoard;
using Varnolo.LegacyBoard.Flow;
using Varnolo.Match.Older;
using Varnolo.Match.Session;
using Varnolo.Match.Session.Flow;
using Varnolo.Match.Session.Games;
using Varnolo.Match.Session.Sagas;
using Varnolo.Ui.Match.Boosts;
using Varnolo.Ui.Match.KeepPlaying;
using static Gallery.RunningGame;

namespace Gallery;

/// <summary>The older board, which the game uses if the newer one is switched off. It should look like the newer one.</summary>
static class OlderBoardEntries
{
    /// <summary>
    /// Holds the configuration's own flag objects, not just their IDs, so SwitchOn can set them
    /// without looking them up again.
    /// </summary>
    private static readonly List<FeatureState> DisabledFeatures = [];

    /// <summary>
    /// Several entries share a Play action and differ in the seconds given last: after Lose, 2.3
    /// shows the frozen board and 4 the offer to keep playing. Actions with two steps rely on their
    /// order, as Pause, Win and Score need a match that Play or Duel has already opened.
    /// </summary>
    public static readonly Entry[] All =
    [
        new("older-level", "a level on the older board", GameEntries.BuildGame) { Play = static host => Play(host, 12) },
        new("older-level-timed", "a level with a time limit for turns", GameEntries.BuildGame) { Play = static host => Play(host, 61) },
        new("older-level-paused", "the same while it is paused", GameEntries.BuildGame, .8f)
        {
            Play = static host => { Play(host, 61); GameEntries.Pause(host); },
        },
        new("older-time-out", "a turn has run out of time, and two more may", GameEntries.BuildGame, 10.2f) { Play = static host => Play(host, 61) },
        new("older-level-boss", "three rounds against a boss", GameEntries.BuildGame) { Play = static host => Play(host, 30) },
        new("older-level-hint", "a pit is suggested to a player who hesitates", GameEntries.BuildGame, 10) { Play = static host => Play(host, 8) },
        new("older-boost", "the pits on which a boost works", GameEntries.BuildGame, .5f) { Play = Boost },
        new("older-lesson-1", "the very first tap, without the newer lessons", GameEntries.BuildGame, 1.5f) { Play = static host => PlayLesson(host, 1) },
        new("older-lesson-2", "the lesson on extra moves", GameEntries.BuildGame, 1.5f) { Play = static host => PlayLesson(host, 2) },
        new("older-lesson-3", "the lesson on captures", GameEntries.BuildGame, 1.5f) { Play = static host => PlayLesson(host, 3) },
        new("older-lesson-perk", "the lesson on the perk", GameEntries.BuildGame, 1.5f) { Play = static host => PlayLesson(host, 12) },
        new("older-lesson-perk-pit", "the pit where the perk works best", GameEntries.BuildGame, 1.5f)
        {
            Play = static host => { PlayLesson(host, 12); SelectBoost(host); },
        },
        new("older-lesson-boss", "a boss uses a boost for the first time", GameEntries.BuildGame, .6f) { Play = WatchBoss },
        new("older-loss", "time is stopped, and pale stones show the opponent's winning move", GameEntries.BuildGame, 2.3f) { Play = Lose },
        new("older-loss-film", "a wave spreads from where the stones stop", GameEntries.BuildGame, 1.3f) { Play = Lose },
        new("older-praise", "praise for a good move, with its points", GameEntries.BuildGame, .5f) { Play = Praise },
        new("older-keep-playing", "the last chance in a lost round", GameEntries.BuildGame, 4) { Play = Lose },
        new("older-go-on-film", "the player continues the round", GameEntries.BuildGame) { Play = ContinueRound },
        new("older-boost-film", "a boost is used", GameEntries.BuildGame)
        {
            Play = static host => { Boost(host); host.Run(.5f); host.Tap(host.Stage.Scenes.FindFirst<Board>()!.Animator.Skin.GetSlotAgent(9).Node); },
        },
        new("older-end-film", "a level is won with more stones than necessary, up to its results", GameEntries.BuildGame) { Play = Overfill },
        new("older-duel", "a duel against a bot", GameEntries.BuildGame) { Play = Duel },
        new("older-duel-won", "the results of a won duel", GameEntries.BuildGame, 7) { Play = static host => { Duel(host); Win(host); } },
        new("older-victory", "the results of a won level", GameEntries.BuildGame, 7)
        {
            Play = static host => { Play(host, 12); GameEntries.WinLevelsBefore(12); Win(host); },
        },
        new("older-wide", "the moment before a loss in a wide window", GameEntries.BuildGame, 2.3f) { Window = (1600, 900), Play = Lose },
        new("older-round-film", "a round is won, and the next one begins", GameEntries.BuildGame) { Play = static host => { Play(host, 30); Score(host, 0); } },
        new("older-sow", "stones being sown", GameEntries.BuildGame, .7f) { Play = static host => { Play(host, 12); Sow(host); } },
        new("older-capture-film", "a sow that captures lights up its path", GameEntries.BuildGame) { Play = Capture },
    ];

    /// <summary>
    /// The level is chosen only through its character, whose profile is handed to
    /// ChallengeCharacter. GameEvent has to be initialized before that, and the services can be
    /// fetched only after Start.
    /// </summary>
    private static void Play(HeadlessHost host, int level, params string[] featuresToDisable)
    {
        GameEntries.Start(host);
        host.Run(Get<GameEvent>().Initialize);
        Open(host, () => Get<GameEvent>().ChallengeCharacter(Get<ISagaService>().GetLevelCharacterProfile(level)), featuresToDisable);
    }

    /// <summary>Switches the disabled features on again for the next entry.</summary>
    public static void SwitchOn()
    {
        foreach (var flag in DisabledFeatures) flag.Enabled = true;
        // Once cleared, a second call has nothing to switch on and does nothing.
        DisabledFeatures.Clear();
    }

    /// <param name="featuresToDisable">The IDs of features to switch off besides the newer board.</param>
    private static void Open(HeadlessHost host, Action startMatch, params string[] featuresToDisable)
    {
        // The flags are changed before the match starts, as that is when the choice of board
        // matters. "boardRebuild" is always among them, whatever the caller adds.
        foreach (var flag in Get<IFeaturesConfigProvider>().Data.FeaturesFlags.FindAll(
            flag => flag.Id == "boardRebuild" || featuresToDisable.Contains(flag.Id)))
        {
            flag.Enabled = false;
            DisabledFeatures.Add(flag);
        }
        // The scene is opened first and given two steps, so that the match started next finds it
        // ready.
        host.Stage.Scenes.FindFirst<OlderBoardScene>()!.Open();
        host.Step(2);
        startMatch();
        CloseCards();
        // A boss may use a boost immediately. The game then pauses until the player has read the explanation.
        host.RunUntil(() => host.Stage.Scenes.FindFirst<Board>()?.Flow is { IsOwnTurn: true } or { IsHalted: true });
        // Lets the board settle for half a second after the condition is met, so callers don't
        // begin in the very frame in which the turn changed.
        host.Run(.5f);
    }

    /// <summary>
    /// Ordinary levels leave "newFTUE" on; only with it off do the older board's own lessons
    /// appear.
    /// </summary>
    private static void PlayLesson(HeadlessHost host, int level) => Play(host, level, "newFTUE");

    private static void WatchBoss(HeadlessHost host)
    {
        Play(host, 30);
        var flow = host.Stage.Scenes.FindFirst<Board>()!.Flow;
        // The condition also does the playing: each time it is checked, it sows if it's the
        // player's turn and then looks whether the boss has halted the game. The long limit leaves
        // room for many turns.
        host.RunUntil(() => { SowFirst(flow); return flow.IsHalted; }, withinSeconds: 300);
    }

    /// <summary>Sows the first pit that can be sown, if it's the player's turn.</summary>
    private static void SowFirst(BoardFlow flow)
    {
        // A pit counts as playable if the preview of its move has any steps. First throws if there
        // is none, so this relies on the player having a move whenever it's their turn.
        if (flow.IsOwnTurn) flow.SubmitMove(new(flow.Players[0].Id, Enumerable.Range(0, 6).First(pit => flow.Preview(new(flow.Players[0].Id, pit)).Count > 0)));
    }

    private static void Boost(HeadlessHost host)
    {
        Play(host, 12);
        SelectBoost(host);
    }

    private static void SelectBoost(HeadlessHost host)
    {
        // The board holds the boosts of both sides, so the opponent's are filtered out before the
        // first is taken.
        host.Tap(host.Stage.Scenes.FindFirst<Board>()!.Node.AllBelow<BoostTouchable>().First(static boost => !boost.IsOpponentBoost).Node);
    }

    /// <summary>Plays until the game freezes just before the opponent's winning move, with the player close behind.</summary>
    private static void Lose(HeadlessHost host)
    {
        Play(host, 12);
        var board = host.Stage.Scenes.FindFirst<Board>()!;
        var isFrozen = false;
        board.Flow.Players[1].Stock = null;
        ((AIController)board.Flow.Players[1].Controller).DecreaseDifficulty(-100);
        // Subscribed before Score makes a move, so that an early freeze isn't missed. The event
        // also reports the end of a freeze, and isFrozen follows it both ways.
        board.Animator.EndGame.OnFrozen += frozen => isFrozen = frozen;
        // The player is put two stones short and the opponent, through Score, one short. A single
        // stone in the player's store thus doesn't win the round before the opponent can.
        Fill(board.Flow, seat: 0, missing: 2);
        Score(host, 1);
        host.RunUntil(() => { SowFirst(board.Flow); return isFrozen; }, withinSeconds: 300);
    }

    /// <summary>
    /// Goes on from the frozen board until the offer exists, since there is nothing to buy before
    /// that. The .6 seconds then let it be seen before it's accepted.
    /// </summary>
    private static void ContinueRound(HeadlessHost host)
    {
        Lose(host);
        var offers = Get<IKeepPlayingService>();
        host.RunUntil(() => offers.Offer != null);
        host.Run(.6f);
        offers.BuyKeepPlaying();
    }

    private static void Duel(HeadlessHost host)
    {
        GameEntries.Start(host);
        host.Run(Get<GameEvent>().Initialize);
        // A duel has no level of its own, so the match is described by hand. The character of
        // level 5 only provides the opponent's profile.
        Open(host, () => Get<GameModeManager>().LaunchGameMode(
            new GameParameters { Type = GameType.PvP, TimedTurns = new(true, 20, 0), OpponentName = "Mila", MatchConfig = new() { MatchId = "duel" } },
            Get<ISagaService>().GetLevelCharacterProfile(5)));
    }

    /// <summary>Fills the player's store, which ends the match.</summary>
    private static void Win(HeadlessHost host) => Fill(host.Stage.Scenes.FindFirst<Board>()!.Flow, 0, missing: 0);

    private static void Overfill(HeadlessHost host)
    {
        Play(host, 12);
        GameEntries.WinLevelsBefore(12);
        var flow = host.Stage.Scenes.FindFirst<Board>()!.Flow;
        // The opponent comes first, because filling the player's store past the target ends the
        // match. A missing count of -4 means four stones more than needed.
        Fill(flow, 1, missing: 8);
        Fill(flow, 0, missing: -4);
    }

    /// <summary>
    /// Adds stones to one store until that seat is the given number short of the target; the other
    /// slots get zero and keep what they have. With a target of 25, a score of 3 and 1 missing, 25
    /// - 1 - 3 = 21 stones are added. The score must not already be above the target minus the
    /// missing stones, or the number becomes negative.
    /// </summary>
    private static void Fill(BoardFlow flow, int seat, int missing)
    {
        var stones = new int[BoardState.SlotCount];
        stones[BoardRing.StoreOf(flow.Players[seat].Side)] = flow.Standings.Target - missing - flow.Players[seat].Score;
        flow.ChangeBoard(BoardRules.AddStones(flow.State, stones, [BallCollection.Pebble, BallCollection.Pebble]));
    }

    /// <summary>Fills a side's store until only one stone is missing, and lets that side score.</summary>
    private static void Score(HeadlessHost host, int seat)
    {
        var flow = host.Stage.Scenes.FindFirst<Board>()!.Flow;
        Fill(flow, seat, missing: 1);
        host.RunUntil(() => flow.IsTurn);
        // The move is the player's for either seat. To score for seat 0, pit 3 needs at least
        // three stones, as the third lands in slot 6, the store. For seat 1, the player just makes
        // a move from pit 0 so that the opponent gets a turn.
        flow.SubmitMove(new(flow.Players[0].Id, seat == 0 ? 3 : 0));
    }

    private static void Capture(HeadlessHost host)
    {
        Play(host, 12);
        var flow = host.Stage.Scenes.FindFirst<Board>()!.Flow;
        // Pit 0 holds four stones, which go to pits 1 to 4. Pit 4 is empty, so the last stone ends
        // there and captures.
        SetStones(flow, 4, 1, 2, 3, 0, 1, 9, 3, 7, 1, 4, 6, 2, 8);
        host.RunUntil(() => flow.IsTurn);
        flow.SubmitMove(new(flow.Players[0].Id, 0));
    }

    /// <summary>Sows a pit around the whole board, which earns praise and points.</summary>
    private static void Praise(HeadlessHost host)
    {
        Play(host, 12);
        var board = host.Stage.Scenes.FindFirst<Board>()!;
        var praised = false;
        // Praise without points doesn't count, and once set, the flag stays set through later
        // announcements.
        board.Flow.Encouragements.OnAnnounce += praise => praised |= praise.Points > 0;
        // Thirteen stones in pit 0 are enough to reach each slot from 1 to 12 with one left over.
        SetStones(board.Flow, 13, 0, 2, 3, 1, 1, 2, 3, 2, 1, 4, 6, 2, 3);
        host.RunUntil(() => board.Flow.IsTurn);
        board.Flow.SubmitMove(new(board.Flow.Players[0].Id, 0));
        // Waiting for the turn as well lets the sow finish, so the entry's time begins with a
        // board at rest.
        host.RunUntil(() => praised && board.Flow.IsTurn);
    }

    /// <summary>Replaces all stones on the board with these.</summary>
    private static void SetStones(BoardFlow flow, params int[] stones)
    {
        // Each old stone leaves and each new one arrives as a transfer, even if the slot keeps
        // some: going from 4 to 13 is a removal of 4 and an addition of 13, not an addition of 9.
        var removals = flow.State.ToCounts().Select(static (count, slot) => new Transfer(slot, Transfer.Nowhere, count));
        var additions = stones.Select(static (count, slot) => new Transfer(Transfer.Nowhere, slot, count));
        // The array becomes the complete list of slots, in board order, so callers must pass all
        // 14 numbers. All stones become pebbles.
        var state = flow.State.With(Array.ConvertAll(stones, static count => new BoardStateSlot(new BallCollection(BallCollection.Pebble, count))));
        // Removals come before additions, and empty transfers are dropped. The list is complete
        // before ChangeBoard replaces the state it was taken from.
        flow.ChangeBoard(new(BoardStepKind.Stones, state, [.. removals.Concat(additions).Where(static transfer => transfer.Count > 0)]));
    }

    private static void Sow(HeadlessHost host)
    {
        var flow = host.Stage.Scenes.FindFirst<Board>()!.Flow;
        var stones = flow.State.ToCounts();
        // Takes the filled pit nearest to the store. It doesn't wait for the turn, so it must
        // directly follow Play, and Last throws if all six pits are empty.
        flow.SubmitMove(new(flow.Players[0].Id, Enumerable.Range(0, 6).Last(pit => stones[pit] > 0)));
    }
}
