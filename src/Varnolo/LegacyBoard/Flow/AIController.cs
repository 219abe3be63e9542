using Varnolo.Core.Utilities;
using Varnolo.Match.Older;
using Varnolo.Players.Profiles;

namespace Varnolo.LegacyBoard.Flow;

/// <summary>The settings for the bot's thinking in one game.</summary>
internal sealed record AiTerms(
    float Difficulty, int SearchDepth, float MinimumWait, float MaximumWait, float Timeout, int PowerupThreshold, int BoostScoreDifference,
    float BoostScoreAmount);

/// <summary>
/// The bot. It plans a whole turn in advance, waits as long as a human would think, and plays the plan move by move. If
/// the search fails or the next planned move is no longer valid, it sows a random pit.
/// </summary>
internal sealed class AIController : Controller
{
    /// <summary>How many seconds of the turn must be left when the bot moves.</summary>
    private const float MinSecondsLeft = .5f;

    private static readonly MindWeights Weights = new(Win: 100, FreeMove: 1, CaptureMove: 2, StoreValue: 2);

    private readonly Queue<MindAction> _plan = new();
    private Task<List<MindBoard>>? _search;
    private CancellationTokenSource? _cancellation;
    private AiTerms _terms = null!;

    /// <summary>The board on which the bot has to move, or null if it doesn't.</summary>
    private MindBoard? _root;

    /// <summary>The bot doesn't move before this time, even if it has already decided.</summary>
    private double _moveTime;

    /// <summary>If the search is still running at this time, the bot moves with what has been found so far.</summary>
    private double _searchDeadline;

    /// <summary>From 0 to 100. It drops whenever the player uses a powerup or accepts an offer to continue.</summary>
    public float Difficulty { get; private set; }

    /// <summary>Searches on another thread. Tests can replace it with a search that blocks.</summary>
    public Func<Mind, MindBoard, CancellationToken, Task<List<MindBoard>>> Search { get; set; } =
        static (mind, root, cancellation) => mind.GetBestMindBoards(root, cancellation);

    /// <summary>Called when the time is up before the search has finished.</summary>
    public Action? OnTimedOut { get; set; }

    public void Begin(AiTerms terms)
    {
        Stop();
        _terms = terms;
        Difficulty = Math.Clamp(terms.Difficulty, 0, 100);
    }

    public void DecreaseDifficulty(int amount) => Difficulty = Math.Clamp(Difficulty - amount, 0, 100);

    /// <summary>Cancels the search and drops the plan.</summary>
    public void Stop()
    {
        _cancellation?.Cancel();
        _cancellation = null;
        _search = null;
        _root = null;
        _plan.Clear();
    }

    /// <summary>Begins to think about the next move. A turn can have several.</summary>
    /// <param name="isNewTurn">If true, the rest of the old plan is dropped.</param>
    /// <param name="secondsLeft">The time left for the turn, or null if there is no limit.</param>
    public void BeginMove(MindBoard root, bool isNewTurn, double now, float? secondsLeft)
    {
        _root = root;
        _moveTime = now + ChooseWait(secondsLeft);
        if (isNewTurn) _plan.Clear();
        if (_plan.Count == 0) BeginSearch(root, now);
    }

    /// <summary>Returns the next move, or null while there is none.</summary>
    /// <param name="isAllowed">Checks whether a planned move is still valid.</param>
    public MindAction? Update(double now, Func<MindAction, bool> isAllowed)
    {
        if (_root is not { } root || now < _moveTime) return null;
        if (_search is { IsCompleted: false })
        {
            if (now >= _searchDeadline) CancelSearch();
            return null;
        }
        if (_search is { } search)
        {
            _search = null;
            if (search.IsCompletedSuccessfully) Plan(search.Result, root);
            else Log.Error($"[AIController] The search failed: {search.Exception?.InnerException}");
        }
        _root = null;
        return TakePlannedMove(isAllowed) ?? ChooseRandomSow(root, isAllowed);
    }

    /// <summary>Returns how many seconds the bot seems to think.</summary>
    private float ChooseWait(float? secondsLeft)
    {
        var wait = Random.Cosmetic(_terms.MinimumWait, Math.Max(_terms.MinimumWait, _terms.MaximumWait));
        if (secondsLeft == null) return wait;
        var longestWait = Math.Max(0, secondsLeft.Value - MinSecondsLeft);
        return Math.Clamp(wait, 0, longestWait);
    }

    private void BeginSearch(MindBoard root, double now)
    {
        _cancellation?.Cancel();
        _cancellation = new();
        _searchDeadline = now + Math.Max(_terms.Timeout, _terms.MaximumWait);
        _search = Search(new Mind(_terms.SearchDepth, Weights), root, _cancellation.Token);
    }

    /// <summary>Returns the next planned move. If that is no longer valid, drops the whole plan and returns null.</summary>
    private MindAction? TakePlannedMove(Func<MindAction, bool> isAllowed)
    {
        if (_plan.TryDequeue(out var next) && isAllowed(next)) return next;
        _plan.Clear();
        return null;
    }

    /// <summary>Makes the search return what it has found so far.</summary>
    private void CancelSearch()
    {
        if (_cancellation!.IsCancellationRequested) return;
        Log.Warning("[AIController] AI Timed out!");
        OnTimedOut?.Invoke();
        _cancellation.Cancel();
    }

    private static MindAction? ChooseRandomSow(MindBoard root, Func<MindAction, bool> isAllowed)
    {
        MindAction[] sows = [.. root.GetActions().Where(action => action.Powerup == null && isAllowed(action))];
        return sows.Length == 0 ? null : sows[ThreadSafeRandom.Range(0, sows.Length)];
    }

    private void Plan(List<MindBoard> boards, MindBoard root)
    {
        if (ChooseTurn(boards, root) is not { } chosen)
        {
            Log.Error("[AIController] Received no mindboards!");
            return;
        }
        var moves = chosen.GetMoves();
        Log.Info($"[AIController] Got moves: {string.Concat(moves.Select(static move => $" -> {move}"))}");
        moves.ForEach(_plan.Enqueue);
    }

    /// <summary>Chooses one of the turns that the search has found, depending on the difficulty.</summary>
    /// <param name="boards">The boards at the end of each turn, best first.</param>
    private MindBoard? ChooseTurn(List<MindBoard> boards, MindBoard root)
    {
        // Never end a round with a powerup except to win it, even if the round is lost anyway.
        boards.RemoveAll(static board => board is { IsOver: true, Action.Powerup: not null } && !board.HasAny(Tag.Victory));

        // Always take a win in this turn if it needs no powerup.
        var best = boards.FirstOrDefault();
        if (best is { Turns: 0, UsesPowerup: false } && best.HasAny(Tag.Victory)) return best;

        var skill = new SkillLevel(Difficulty, _terms.BoostScoreDifference, _terms.BoostScoreAmount, _terms.PowerupThreshold);
        return skill.Choose(boards, root.StoreDifference);
    }
}
