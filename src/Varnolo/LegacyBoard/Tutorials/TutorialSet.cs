using Stagix;
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Core.Utilities;
using Varnolo.LegacyBoard.Displays;
using Varnolo.LegacyBoard.Flow;
using Varnolo.Match.Older;
using Varnolo.Match.Session;
using Varnolo.Match.Session.Games;
using Varnolo.Match.Session.Levels;
using Varnolo.Players;
using Varnolo.Players.Loadouts;
using Varnolo.Players.Powerups;
using Varnolo.Players.Profiles;
using Varnolo.Save.Providers;
using Varnolo.Tracking;
using Varnolo.Ui.Navigation;

namespace Varnolo.LegacyBoard.Tutorials;

/// <summary>
/// Explains new features during a level, one at a time. Each explanation appears once per game, and none after the game's end.
/// </summary>
internal sealed partial class TutorialSet : StageletServiceReceiver
{
    /// <summary>How long the text about the boss's boost stays if the player doesn't tap.</summary>
    private const float SecondsToRead = 4;

    private readonly Board _board;
    private readonly PowerupDisplayManager _powerups;
    private readonly ExplanationDisplay _explanation;
    private readonly HashSet<string> _shownKeys = [];
    private BoardTutorial? _current;
    private int _level, _shownStep;
    private double _readUntil;

    [Injected] private partial IFeaturesConfigProvider Features { get; }
    [Injected] private partial UIService UIService { get; }
    [Injected] private partial IBoardGameService BoardGameService { get; }
    [Injected] private partial IProgressDataProvider Progress { get; }
    [Injected] private partial IBoardRulesSlidesConfigDataProvider Slides { get; }
    [Injected] private partial CharacterManager CharacterManager { get; }
    [Injected] private partial InventoryManager InventoryManager { get; }
    [Injected] private partial IResourceLoadTask<AssetRepository> Assets { get; }
    [Injected] private partial ITrackingManager TrackingManager { get; }

    public TutorialSet(Board board, PowerupDisplayManager powerups)
    {
        _board = board;
        _powerups = powerups;
        _explanation = new(board.Animator);
        _explanation.Continued += Finish;
        powerups.OnSelected += PointAtNextTap;
        board.OnGameStarted += Begin;
        board.Flow.Bot.UsePowerupListeners.Add(ExplainBossPowerup);
        board.Flow.OnPlayed += OnPlayed;
        board.Flow.OnChanged += CallNextTutorial;
        board.Animator.OnEnd += (_, _, _) => Cancel();
    }

    private BoardFlow Flow => _board.Flow;

    public Stagenode Build() => new Stagenode("Tutorials") { this, _explanation.Build() };

    public bool HasActiveTutorial() => _current != null;

    protected override void Update()
    {
        var isCovered = UIService.CurrentPopup != PopupMenu.None || BoardGameService.IsPaused;
        _explanation.IsCovered = isCovered;
        if (_current != BoardTutorial.BossPowerup) return;
        // Don't count the time while the text is covered or the window isn't focused.
        if (isCovered || !Stage.HasFocus) _readUntil += Stage.Clock.Delta;
        else if (Stage.Clock.Time >= _readUntil) Finish();
    }

    private void Begin(GameParameters parameters)
    {
        _shownKeys.Clear();
        _level = parameters.Type == GameType.Saga ? parameters.Level : 0;
        Cancel();
    }

    private void CallNextTutorial()
    {
        if (_level == 0 || !Flow.IsOwnTurn) return;
        if (_current == null && Array.Find(BoardTutorial.All, IsDue) is { } tutorial) Teach(tutorial);
        else PointAtNextTap();
    }

    /// <summary>Starts a tutorial now, even if the player has already learned it.</summary>
    public void Teach(BoardTutorial tutorial)
    {
        _current = tutorial;
        _shownStep = 0;
        _shownKeys.Add(tutorial.Key);
        PointAtNextTap();
        if (tutorial.ScoreMultiplier == 1) return;
        var points = Flow.Points;
        points.MultiplierAffect.AddAffect(new(tutorial.ScoreMultiplier, Affect<float>.Multiply));
        if (points.GetThreshold(Rank.Three) is > 0 and var maxPoints) points.MaxRankAffect.AddAffect(new(maxPoints, Affect<float>.Override));
    }

    private bool IsDue(BoardTutorial tutorial)
    {
        var isReplaced = tutorial.DisableTutorial && Features.GetFeatureState("newFTUE");
        return !isReplaced && !_shownKeys.Contains(tutorial.Key) && !tutorial.IsLearned(Progress) && tutorial.IsValid(Flow, _level);
    }

    /// <summary>Points at the boost first, if the tutorial needs one, and then at the pit with the best result.</summary>
    private void PointAtNextTap()
    {
        if (_current is not { } tutorial || tutorial == BoardTutorial.BossPowerup || !Flow.IsTurn) return;
        var text = Slides.GetSlides(tutorial.Key, out var deck)
            ? CombinedText.FromTable(deck.Slides.MinBy(static slide => slide.Order)?.Body)
            : CombinedText.Empty;
        var player = Flow.Players[0];
        var isPitNext = tutorial.Powerup == _powerups.CurrentPowerup;
        var (bestPit, steps) = Enumerable.Range(0, BoardState.SlotCount)
            .Select(pit => (Pit: pit, Steps: Flow.Preview(new(player.Id, pit, tutorial.Powerup))))
            .Where(move => tutorial.IsCompletedBy(move.Steps))
            .OrderByDescending(move => RateResult(move.Steps))
            .FirstOrDefault();
        Stagenode? target = null;
        IEnumerable<Transfer> transfers = [];
        if (steps != null && isPitNext)
        {
            target = _board.Animator.Skin.GetSlotAgent(bestPit).Node;
            transfers = steps.SelectMany(static step => step.Transfers).Where(static transfer => transfer.To != Transfer.Nowhere);
        }
        else if (steps != null) target = _powerups.Find(tutorial.Powerup);
        _explanation.ShowStepExplanation(text, target, transfers.Select(transfer => _board.Animator.Rotate(transfer.To)));
        if (target != null) Track(tutorial, isPitNext && tutorial.Powerup != null ? 2 : 1, isPitNext ? "pit" : "boost");

        int RateResult(IReadOnlyList<BoardStep> steps)
        {
            var stones = steps[^1].State.ToCounts();
            var side = player.Side * BoardState.SlotsPerSide;
            return 3 * stones[side + BoardState.PitsPerSide] + stones[side..(side + BoardState.PitsPerSide)].Sum();
        }
    }

    private void OnPlayed(Player player, BoardMove move, IReadOnlyList<BoardStep> steps)
    {
        if (_current is not { } tutorial) return;
        // The boss has used its boost. Give the player time to read before their turn.
        if (tutorial == BoardTutorial.BossPowerup) Flow.Halt(this);
        else if (player.IsPlayerControlled && move.PowerupId == tutorial.Powerup && tutorial.IsCompletedBy(steps)) Finish();
        else _explanation.HideExplanation();
    }

    /// <summary>Explains the boss's boost. Always returns 0, so that the boost isn't delayed: players should watch its effect.</summary>
    private float ExplainBossPowerup(string powerup)
    {
        if (_current != null || _level == 0 || !IsDue(BoardTutorial.BossPowerup)) return 0;
        Teach(BoardTutorial.BossPowerup);
        _readUntil = Stage.Clock.Time + SecondsToRead;
        _explanation.ShowStepExplanation(Phrases.BoardBossBoost, null, [], waitsForTap: true);
        Track(BoardTutorial.BossPowerup, 1, "watch");
        return 0;
    }

    private void Finish()
    {
        if (_current is not { } tutorial) return;
        SaveCompletion(tutorial);
        _current = null;
        _explanation.HideExplanation(isDone: true);
        Flow.Proceed(this);
    }

    private void SaveCompletion(BoardTutorial tutorial)
    {
        Progress.PlayerCompletedABoardRuleTutorial(tutorial.Key);
        var player = CharacterManager.Player;
        if (tutorial.Level is { } ruleLevel)
        {
            player.LearnedGameRules = Math.Max(player.LearnedGameRules, ruleLevel);
            if (ruleLevel == BoardTutorial.LastRuleLevel) Achievements.Achieve(Achievements.Apprentice);
        }
        else if (Assets.Resource?.GetComponent<Powerup>(tutorial.Powerup) is { } powerup) player.AddTutoredPowerUp(powerup);
        InventoryManager.ReportTutorial();
    }

    /// <summary>Logs a step. Pointing at the same thing again isn't a new step.</summary>
    private void Track(BoardTutorial tutorial, int step, string name)
    {
        if (step == _shownStep) return;
        _shownStep = step;
        TrackingManager.LogTutorialEngage(tutorial.Key, name, step);
    }

    private void Cancel()
    {
        _current = null;
        _explanation.HideExplanation();
    }
}
