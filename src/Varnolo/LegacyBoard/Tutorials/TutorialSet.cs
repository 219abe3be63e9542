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

    /// <summary>How many stones in the player's pits are as good as one in their store, when a tutorial chooses the best pit.</summary>
    private const int StoreStoneWeight = 3;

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
        board.Flow.Bot.UsePowerupListeners.Add(OnBossPowerup);
        board.Flow.OnPlayed += OnPlayed;
        board.Flow.OnChanged += CallNextTutorial;
        board.Animator.OnRoundEnded += (_, _) => Cancel();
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
        if (tutorial.ScoreMultiplier != 1) MultiplyPoints(tutorial.ScoreMultiplier);
    }

    /// <summary>Makes stars easier to earn while the player learns a rule, but not more than three.</summary>
    private void MultiplyPoints(float multiplier)
    {
        var points = Flow.Points;
        points.MultiplierAffect.AddAffect(new Affect<float>(multiplier, Affect<float>.Multiply));
        var pointsForThreeStars = points.GetThreshold(Rank.Three);
        if (pointsForThreeStars == 0) return;
        var limit = new Affect<float>(pointsForThreeStars, Affect<float>.Override);
        points.MaxRankAffect.AddAffect(limit);
    }

    private bool IsDue(BoardTutorial tutorial)
    {
        // The newer lessons replace most of these tutorials.
        var isReplaced = tutorial.DisableTutorial && Features.GetFeatureState("newFTUE");
        return !isReplaced && !_shownKeys.Contains(tutorial.Key) && !tutorial.IsLearned(Progress) && tutorial.IsValid(Flow, _level);
    }

    /// <summary>Points at the boost first, if the tutorial needs one, and then at the pit with the best result.</summary>
    private void PointAtNextTap()
    {
        if (_current is not { } tutorial || tutorial == BoardTutorial.BossPowerup || !Flow.IsTurn) return;
        var text = FindText(tutorial);
        if (FindBestPit(tutorial) is not { } best)
        {
            _explanation.ShowStepExplanation(text, target: null, trail: []);
            return;
        }
        var isBoostNext = tutorial.Powerup != _powerups.CurrentPowerup;
        if (isBoostNext)
        {
            var boost = _powerups.Find(tutorial.Powerup)?.Surroundings;
            _explanation.ShowStepExplanation(text, boost, trail: []);
            if (boost != null) Track(tutorial, step: 1, "boost");
            return;
        }
        var animator = _board.Animator;
        var trail = best.Steps
            .SelectMany(static step => step.Transfers)
            .Where(static transfer => transfer.To != Transfer.Nowhere)
            .Select(transfer => animator.Rotate(transfer.To));
        _explanation.ShowStepExplanation(text, animator.Skin.GetSlotAgent(best.Pit).Node, trail);
        var hasSelectedBoost = tutorial.Powerup != null;
        Track(tutorial, step: hasSelectedBoost ? 2 : 1, "pit");
    }

    private CombinedText FindText(BoardTutorial tutorial) =>
        Slides.GetSlides(tutorial.Key, out var deck)
            ? CombinedText.FromTable(deck.Slides.MinBy(static slide => slide.Order)?.Body)
            : CombinedText.Empty;

    /// <summary>Returns the pit with the best result among those that do what the tutorial teaches, or null if there is none.</summary>
    private (int Pit, IReadOnlyList<BoardStep> Steps)? FindBestPit(BoardTutorial tutorial)
    {
        (int Pit, IReadOnlyList<BoardStep> Steps)? best = null;
        var bestRating = 0;
        for (var pit = 0; pit < BoardState.SlotCount; pit++)
        {
            var steps = Flow.Preview(new BoardMove(Flow.LocalPlayer.Id, pit, tutorial.Powerup));
            if (!tutorial.IsCompletedBy(steps)) continue;
            var rating = RateResult(steps[^1].State);
            if (best != null && rating <= bestRating) continue;
            best = (pit, steps);
            bestRating = rating;
        }
        return best;
    }

    private int RateResult(BoardState state)
    {
        var stones = state.ToCounts();
        var side = Flow.LocalPlayer.Side;
        var store = BoardRing.StoreOf(side);
        return StoreStoneWeight * stones[store] + stones[BoardRing.FirstPitOf(side)..store].Sum();
    }

    private void OnPlayed(Player player, BoardMove move, IReadOnlyList<BoardStep> steps)
    {
        if (_current is not { } tutorial) return;
        // The boss has used its boost. Give the player time to read before their turn.
        if (tutorial == BoardTutorial.BossPowerup) Flow.Halt(this);
        else if (player.IsPlayerControlled && move.PowerupId == tutorial.Powerup && tutorial.IsCompletedBy(steps)) Finish();
        else _explanation.HideExplanation();
    }

    /// <summary>Called when the opponent is about to use a boost.</summary>
    /// <returns>How many seconds the boost must wait: none, because players should watch its effect while they read.</returns>
    private float OnBossPowerup(string powerup)
    {
        ExplainBossPowerup();
        return 0;
    }

    private void ExplainBossPowerup()
    {
        if (_current != null || _level == 0 || !IsDue(BoardTutorial.BossPowerup)) return;
        Teach(BoardTutorial.BossPowerup);
        _readUntil = Stage.Clock.Time + SecondsToRead;
        _explanation.ShowStepExplanation(Phrases.BoardBossBoost, target: null, trail: [], waitsForTap: true);
        Track(BoardTutorial.BossPowerup, step: 1, "watch");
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
