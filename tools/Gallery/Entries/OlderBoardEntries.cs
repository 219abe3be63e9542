using Stagix;
using Varnolo.Config;
using Varnolo.LegacyBoard;
using Varnolo.Match.Older;
using Varnolo.Match.Session;
using Varnolo.Match.Session.Flow;
using Varnolo.Match.Session.Games;
using Varnolo.Match.Session.Sagas;
using Varnolo.Ui.Match.Boosts;
using Varnolo.Ui.Match.KeepPlaying;

namespace Gallery;

/// <summary>The board that plays while the newer one is switched off. It should look the same.</summary>
static class OlderBoardEntries
{
    public static readonly Entry[] All =
    [
        new("older-level", "a level on the older board", GameEntries.BuildGame) { Play = static host => Play(host, 12) },
        new("older-level-timed", "one whose turns have a limit", GameEntries.BuildGame) { Play = static host => Play(host, 61) },
        new("older-level-boss", "three rounds against a boss", GameEntries.BuildGame) { Play = static host => Play(host, 30) },
        new("older-level-hint", "whoever hesitates gets a pit suggested", GameEntries.BuildGame, 10) { Play = static host => Play(host, 8) },
        new("older-boost", "pits on which a boost works", GameEntries.BuildGame, .5f) { Play = Boost },
        new("older-lesson-1", "the first tap of all, without the newer lessons", GameEntries.BuildGame, 1.5f) { Play = static host => Teach(host, 1) },
        new("older-lesson-2", "another move", GameEntries.BuildGame, 1.5f) { Play = static host => Teach(host, 2) },
        new("older-lesson-3", "a capture", GameEntries.BuildGame, 1.5f) { Play = static host => Teach(host, 3) },
        new("older-lesson-perk", "what the perk is for", GameEntries.BuildGame, 1.5f) { Play = static host => Teach(host, 12) },
        new("older-lesson-perk-pit", "and where it works best", GameEntries.BuildGame, 1.5f) { Play = static host => { Teach(host, 12); TakeBoost(host); } },
        new("older-lesson-boss", "a boss strikes for the first time", GameEntries.BuildGame, .6f) { Play = WatchBoss },
        new("older-loss", "time stands still, and pale stones show what is about to happen", GameEntries.BuildGame, 2.3f) { Play = Lose },
        new("older-keep-playing", "then comes the last chance", GameEntries.BuildGame, 4) { Play = Lose },
        new("older-go-on-film", "the player goes on after all", GameEntries.BuildGame) { Play = GoOn },
        new("older-boost-film", "a boost is used", GameEntries.BuildGame) { Play = static host => { Boost(host); host.Run(.5f); host.Tap(host.Stage.Scenes.FindFirst<Board>()!.Show.Skin.GetSlotAgent(9).Node); } },
        new("older-end-film", "a level is won, down to its results", GameEntries.BuildGame) { Play = static host => { Play(host, 12); Score(host, 0); } },
        new("older-duel", "a duel against a bot", GameEntries.BuildGame) { Play = Duel },
        new("older-round-film", "a round is won, and the next one begins", GameEntries.BuildGame) { Play = static host => { Play(host, 30); Score(host, 0); } },
        new("older-sow", "stones on their way", GameEntries.BuildGame, .7f) { Play = static host => { Play(host, 12); Sow(host); } },
    ];

    private static void Play(HeadlessHost host, int level, params string[] off)
    {
        GameEntries.Start(host);
        host.Run(GameEntries.Get<GameEvent>().Initialize);
        Open(host, () => GameEntries.Get<GameEvent>().ChallengeCharacter(GameEntries.Get<ISagaService>().GetLevelCharacterProfile(level)), off);
    }

    /// <param name="off">What else is switched off.</param>
    private static void Open(HeadlessHost host, Action begin, params string[] off)
    {
        var flags = GameEntries.Get<IFeaturesConfigProvider>().Data.FeaturesFlags.FindAll(flag => flag.Id == "boardRebuild" || off.Contains(flag.Id));
        foreach (var flag in flags) flag.Enabled = false;
        host.Stage.Scenes.FindFirst<OlderBoardScene>()!.Open();
        host.Step(2);
        begin();
        // A boss may strike at once, and then waits for the player to have read why.
        host.RunUntil(() => host.Stage.Scenes.FindFirst<Board>()?.Flow is { IsOwnTurn: true } or { IsHalted: true });
        host.Run(.5f);
        foreach (var flag in flags) flag.Enabled = true;
    }

    private static void Teach(HeadlessHost host, int level) => Play(host, level, "newFTUE");

    private static void WatchBoss(HeadlessHost host)
    {
        Play(host, 30);
        var flow = host.Stage.Scenes.FindFirst<Board>()!.Flow;
        host.RunUntil(() =>
        {
            if (flow.IsOwnTurn) flow.SubmitMove(new(flow.Players[0].Id, Enumerable.Range(0, 6).First(pit => flow.Foresee(new(flow.Players[0].Id, pit)).Count > 0)));
            return flow.IsHalted;
        }, withinSeconds: 300);
    }

    private static void Boost(HeadlessHost host)
    {
        Play(host, 12);
        TakeBoost(host);
    }

    private static void TakeBoost(HeadlessHost host)
    {
        host.Tap(host.Stage.Scenes.FindFirst<Board>()!.Node.AllBelow<BoostTouchable>().First(static boost => !boost.IsOpponentBoost).Node);
    }

    /// <summary>The opponent lacks one stone, and gets it.</summary>
    private static void Lose(HeadlessHost host)
    {
        Play(host, 12);
        var (board, isFrozen) = (host.Stage.Scenes.FindFirst<Board>()!, false);
        board.Flow.Players[1].Hand = null;
        board.Show.OnFrozen += frozen => isFrozen = frozen;
        Score(host, 1);
        host.RunUntil(() =>
        {
            // He may miss his chance, and then gets another one.
            if (board.Flow.IsOwnTurn) Sow(host);
            return isFrozen;
        }, withinSeconds: 120);
    }

    private static void GoOn(HeadlessHost host)
    {
        Lose(host);
        var offers = GameEntries.Get<IKeepPlayingService>();
        host.RunUntil(() => offers.Offer != null);
        host.Run(.6f);
        offers.BuyKeepPlaying();
    }

    private static void Duel(HeadlessHost host)
    {
        GameEntries.Start(host);
        host.Run(GameEntries.Get<GameEvent>().Initialize);
        Open(host, () => GameEntries.Get<GameModeManager>().LaunchGameMode(
            new GameParameters { Type = GameType.PvP, TimedTurns = new(true, 20, 0), MatchConfig = new() { MatchId = "duel" } }, GameEntries.Get<ISagaService>().GetLevelCharacterProfile(5)));
    }

    /// <summary>Puts so many stones into a store that one more wins, and lets that side move.</summary>
    private static void Score(HeadlessHost host, int seat)
    {
        var flow = host.Stage.Scenes.FindFirst<Board>()!.Flow;
        var stones = new int[BoardState.SlotCount];
        stones[BoardRing.StoreOf(flow.Players[seat].Side)] = flow.Target - 1 - flow.Players[seat].Score;
        flow.Override(BoardRules.AddStones(flow.State, stones, [BallCollection.Pebble, BallCollection.Pebble]));
        host.RunUntil(() => flow.IsTurn);
        flow.SubmitMove(new(flow.Players[0].Id, seat == 0 ? 5 : 0));
    }

    private static void Sow(HeadlessHost host)
    {
        var flow = host.Stage.Scenes.FindFirst<Board>()!.Flow;
        var stones = flow.State.ToCounts();
        flow.SubmitMove(new(flow.Players[0].Id, Enumerable.Range(0, 6).Last(pit => stones[pit] > 0)));
    }
}
