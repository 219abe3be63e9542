using Gallery;
using Stagix;
using Varnolo.Boards;
using Varnolo.Core.Services;
using Varnolo.Match.Ai.Search;
using Varnolo.Match.Engine;
using Varnolo.Match.Session;
using Varnolo.Sound;
using Varnolo.Ui.Navigation;
using static Gallery.RunningGame;

namespace Bench;

/// <summary>One or more sounds that started together, and the player who caused them.</summary>
sealed record HeardMoment(double Time, string Player, string Sounds)
{
    public double Pitch { get; init; }
    public double Seconds { get; init; }
    public double Loudness { get; init; }
}

/// <summary>
/// Plays a match of the real game, deliberately winning or losing it, and records everything that the player would hear: music and effects as the mixer passes
/// them to the device.
/// </summary>
sealed class HeardMatch : IMoveListener
{
    private const double Rate = Sound.SampleRate, MaxSecondsApart = .06, MaxMomentSeconds = 1.6, LoudnessSeconds = .8, MaxMatchSeconds = 400;

    private const int FramesToThink = 40, FramesAfterwards = 360;

    // The sounds of moving stones. They are so frequent that consecutive ones count as one moment.
    private const string Stones = "stones";

    private static readonly string[] StoneSounds = ["SowPlay", "StoneLaunch", "StoneLanding", "ManyStonesLanding", "StoreLanding"];

    // Prefers captures, because the benchmark judges their sounds.
    private static readonly HeuristicsData Greedy = new(WinWeight: 100, ExtraMoveWeight: 0, CaptureWeight: 12, StoreValueWeight: 2, BoostWeight: 0);

    private static readonly Dictionary<Sound, string> Names = Clips.Effects.ToDictionary(static clip => clip.Sound, static clip => clip.Name);

    private readonly HeadlessHost _host;
    private readonly bool _wantsToWin;
    private readonly List<float> _samples = [];
    private readonly List<string> _newSounds = [];
    private readonly List<(double Time, string Whose, string Name)> _sounds = [];
    private readonly float[] _frame = new float[(int)Math.Round(Rate * HeadlessHost.FrameTime)];
    private string _player = "";
    private int _playerTurns;
    private bool _isOver;

    private HeardMatch(HeadlessHost host, bool wantsToWin)
    {
        _host = host;
        _wantsToWin = wantsToWin;
        host.Stage.Sound.Played += sound => { if (Names.TryGetValue(sound, out var name)) _newSounds.Add(name); };
    }

    public float[] Samples { get; private set; } = [];
    public HeardMoment[] Moments { get; private set; } = [];
    public bool IsWon { get; private set; }

    string IMoveListener.MoveListenerType => MoveType.All;
    bool IMoveListener.IsBusy => false;

    /// <summary>Plays a level with a time limit for turns.</summary>
    public static HeardMatch PlayLevel(bool wantsToWin) => Play(wantsToWin, static host =>
    {
        GameEntries.Start(host);
        GameEntries.StartLevel(host, 61, seconds: 0);
        CloseCards();
    });

    /// <summary>Plays a duel, beginning with the search for an opponent.</summary>
    public static HeardMatch PlayDuel(bool wantsToWin) =>
        Play(wantsToWin, static host => OnlineEntries.Open(host, GameMenu.PvPMatchMaking, 475, meetsOthers: false));

    void IMoveListener.OnMove(ProcessedMove move)
    {
        var match = Core!.LastGameMatchData!;
        _player = move.MovePlayed.MoveData switch
        {
            StartTurnMoveData turn => Name(turn.TurnPlayerId),
            SowMoveData or BoostMoveData => Name(move.MovePlayed.MoveData.PlayerId),
            ScoreVictoryMoveData end => Name(end.WinningPlayerId),
            EndMatchMoveData end => Name(end.WinningPlayerId),
            StartMatchMoveData or StartRoundMoveData => "",
            _ => _player,
        };
        if (move.MovePlayed.MoveData is StartTurnMoveData && _player == "you") _playerTurns++;
        if (move.MovePlayed.MoveData is not EndMatchMoveData) return;
        IsWon = _player == "you";
        _isOver = true;

        string Name(string? player) => player == match.MatchParameters.PlayerId ? "you" : "other";
    }

    private static IVarnoloCoreService? Core => Get<IBoardGameService>().VarnoloCoreService;

    private static HeardMatch Play(bool wantsToWin, Action<HeadlessHost> begin)
    {
        using var host = new Entry("heard", "", GameEntries.BuildGame) { Play = begin }.Open();
        var match = new HeardMatch(host, wantsToWin);
        match.Play();
        match.Samples = [.. match._samples];
        HeardMoment[] moments = [.. match.GroupSounds()];
        match.Moments = Array.ConvertAll(moments, moment =>
        {
            var nextMoment = Array.Find(moments, next => next.Time > moment.Time + MaxSecondsApart);
            return match.Measure(moment, nextMoment?.Time ?? double.MaxValue);
        });
        return match;
    }

    private void Play()
    {
        var input = ServicesConfigurationProvider.Instance.GetSceneScopedServicesConfiguration(BoardScene.BuildIndex).Registry.GetService<IInputController>()!;
        Core!.RegisterMoveListener(this);
        var idleFrames = 0;
        while (!_isOver && _samples.Count < MaxMatchSeconds * Rate)
        {
            RecordFrame();
            // Bots think in real time, so don't run the frames at full speed.
            Thread.Sleep(1);
            // Let the time run out in the player's second turn, to record the countdown.
            if (_player != "you" || _playerTurns == 2 || Core.AreListenersBusy() || ++idleFrames < FramesToThink) continue;
            idleFrames = 0;
            if (Core.LastGameMatchData is not { } match || match.IsMatchCompleted() || !match.TryGetLastBoardState(out var board)) continue;
            input.TrySubmitMove(new(MoveType.Sow, new SowMoveData { PlayerId = match.MatchParameters.PlayerId, SlotIndex = Choose(match, board) }));
        }
        for (var i = 0; i < FramesAfterwards; i++) RecordFrame();
    }

    private int Choose(MatchData match, BoardStateData board)
    {
        var ranker = new MoveRanker(match, Core!.GetRules(), Greedy, match.MatchParameters.PlayerId) { MaxDepth = 4 };
        var moves = ranker.RankMoves(board, new(TimeSpan.FromSeconds(9)), includeBoostMoves: false);
        return ((SowMoveData)moves[_wantsToWin ? 0 : ^1].Move.MoveData!).SlotIndex;
    }

    /// <summary>Advances one frame and records what the device would play during it.</summary>
    private void RecordFrame()
    {
        var mixer = _host.Stage.Sound;
        var time = _samples.Count / Rate;
        mixer.AdvancesWithoutDevice = false;
        _host.Step();
        mixer.Mix(_frame);
        _samples.AddRange(_frame);
        foreach (var name in _newSounds) _sounds.Add((time, _player, name));
        _newSounds.Clear();
    }

    private IEnumerable<HeardMoment> GroupSounds()
    {
        HeardMoment? moment = null;
        foreach (var (time, player, name) in _sounds)
        {
            var sound = StoneSounds.Contains(name) ? Stones : name;
            if (moment != null && BelongsTo(moment, time, player, sound))
            {
                if (!moment.Sounds.Split(' ').Contains(sound)) moment = moment with { Sounds = $"{moment.Sounds} {sound}" };
                continue;
            }
            if (moment != null) yield return moment;
            moment = new(time, player, sound);
        }
        if (moment != null) yield return moment;
    }

    /// <summary>Whether a sound is part of a moment: one of many moving stones, or another sound that starts almost at the same time.</summary>
    private static bool BelongsTo(HeardMoment moment, double time, string player, string sound)
    {
        if (player != moment.Player) return false;
        if (sound == Stones || moment.Sounds == Stones) return sound == moment.Sounds;
        return time - moment.Time < MaxSecondsApart;
    }

    /// <summary>Measures the sounds of a moment, up to the start of the next one. Long moments are cut off, because the music soon drowns them out.</summary>
    private HeardMoment Measure(HeardMoment moment, double nextTime)
    {
        var start = (int)(moment.Time * Rate);
        var momentSamples = Samples.AsSpan(start, (int)Math.Min(Samples.Length - start, Math.Min(nextTime - moment.Time, MaxMomentSeconds) * Rate));
        // Used to subtract the music, which was already playing.
        var earlierSamples = Samples.AsSpan(Math.Max(0, start - momentSamples.Length)..start);
        var loudnessSamples = Samples.AsSpan(start, Math.Min(Samples.Length - start, (int)(LoudnessSeconds * Rate))).ToArray();
        return moment with
        {
            Pitch = SoundAnalysis.PitchOf(momentSamples, earlierSamples),
            Loudness = SoundAnalysis.LoudnessOf(loudnessSamples),
            Seconds = SoundAnalysis.LengthOf(momentSamples.ToArray()),
        };
    }
}
