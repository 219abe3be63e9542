using Stagix;
using Varnolo.Config;
using Varnolo.LegacyBoard;
using Varnolo.Match.Older;
using Varnolo.Match.Session.Flow;
using Varnolo.Match.Session.Sagas;
using Varnolo.Ui.Match.Boosts;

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
        new("older-loss", "time stands still, and pale stones show what is about to happen", GameEntries.BuildGame, 2.3f) { Play = Lose },
        new("older-keep-playing", "then comes the last chance", GameEntries.BuildGame, 4) { Play = Lose },
        new("older-round-film", "a round is won, and the next one begins", GameEntries.BuildGame) { Play = static host => { Play(host, 30); Score(host, 0); } },
        new("older-sow", "stones on their way", GameEntries.BuildGame, .7f) { Play = static host => { Play(host, 12); Sow(host); } },
    ];

    private static void Play(HeadlessHost host, int level)
    {
        GameEntries.Start(host);
        host.Run(GameEntries.Get<GameEvent>().Initialize);
        var flag = GameEntries.Get<IFeaturesConfigProvider>().Data.FeaturesFlags.Find(static flag => flag.Id == "boardRebuild")!;
        flag.Enabled = false;
        host.Stage.Scenes.FindFirst<OlderBoardScene>()!.Open();
        host.Step(2);
        GameEntries.Get<GameEvent>().ChallengeCharacter(GameEntries.Get<ISagaService>().GetLevelCharacterProfile(level));
        host.RunUntil(() => host.Stage.Scenes.FindFirst<Board>()?.Flow is { IsTurn: true } flow && flow.ActivePlayer == flow.Players[0]);
        host.Run(.5f);
        flag.Enabled = true;
    }

    private static void Boost(HeadlessHost host)
    {
        Play(host, 12);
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
        host.RunUntil(() => isFrozen);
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
