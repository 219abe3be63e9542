using System.Collections;
using Stagix;
using Varnolo.Boards;
using Varnolo.Debug.Cheats;
using Varnolo.Debug.Visits;
using Varnolo.Match.Engine;

namespace Bench.Tours;

/// <summary>
/// Plays the game like a person: it finds buttons by their text and pits by their stones. That way, tours can be recorded again after their screens have
/// changed.
/// </summary>
sealed class Guide(Func<Guide, IEnumerator> script) : Stagelet
{
    /// <summary>
    /// How long a person needs to react, how long the guide waits for something to appear, and how long it looks at a prize, in seconds.
    /// </summary>
    private const float ReactionSeconds = .35f, Timeout = 30, PrizeSeconds = 2.5f;

    /// <summary>The name of the node that covers an opening chest and receives the taps.</summary>
    private const string ChestCover = "Cover";

    private readonly List<Stagenode> _buttons = [];
    private double _searchMilliseconds;

    public bool IsDone { get; private set; }

    /// <summary>Returns the milliseconds spent on finding buttons since the last call. A player's game doesn't need this time.</summary>
    public double TakeSearchTime()
    {
        var milliseconds = _searchMilliseconds;
        _searchMilliseconds = 0;
        return milliseconds;
    }

    /// <summary>Waits for a button with one of these texts or names and presses it.</summary>
    public IEnumerator Press(params string[] names)
    {
        Stagenode? button = null;
        yield return Until(() => (button = Find(names)) != null, string.Join(" or ", names));
        yield return Tap(button!);
    }

    /// <summary>Presses any of these buttons as they appear, until the condition is met.</summary>
    public IEnumerator PressUntil(Func<bool> condition, params string[] names)
    {
        var since = Stage.Clock.Time;
        while (!condition())
        {
            yield return null;
            if (Stage.Clock.Time - since > Timeout)
                throw new TimeoutException($"Timed out after {Timeout} s while pressing {string.Join(", ", names)}. On screen: {Describe()}");
            if (Find(names) is not { } button) continue;
            yield return Tap(button);
            since = Stage.Clock.Time;
        }
    }

    public IEnumerator Until(Func<bool> condition, string what)
    {
        var since = Stage.Clock.Time;
        while (!condition())
        {
            yield return null;
            if (Stage.Clock.Time - since > Timeout)
                throw new TimeoutException($"Timed out after {Timeout} s while waiting for {what}. On screen: {Describe()}");
        }
    }

    /// <summary>Makes a number of moves, or plays until the match is over. Prefers moves that give another turn.</summary>
    public IEnumerator Play(int moves = int.MaxValue)
    {
        var triedPits = new HashSet<int>();
        while (moves > 0 && ScreenState.Match?.IsMatchCompleted() != true)
        {
            yield return null;
            if (!OwnMoves.IsPossible || !ScreenState.Match.TryGetLastBoardState(out var board)) continue;
            var before = OwnMoves.Count;
            var pits = Enumerable.Range(0, BoardStateData.PlayerStore).Where(pit => board.Slots[pit].StoneCount > 0 && !triedPits.Contains(pit)).ToArray();
            if (pits.Length == 0)
            {
                triedPits.Clear();
                continue;
            }
            var pit = pits.Where(pit => board.Slots[pit].StoneCount == BoardStateData.PlayerStore - pit).Append(pits[^1]).First();
            triedPits.Add(pit);
            yield return Tap(FindPit(pit));
            if (OwnMoves.Count == before) continue;
            triedPits.Clear();
            moves--;
        }
    }

    /// <summary>Uses a boost on the first pit where it works.</summary>
    public IEnumerator Use(string boost)
    {
        yield return Until(() => OwnMoves.IsPossible, "the player's turn");
        var before = OwnMoves.Count;
        yield return Press(boost);
        for (var pit = 0; pit < BoardStateData.SlotCount && OwnMoves.Count == before; pit++)
            if (pit != BoardStateData.PlayerStore) yield return Tap(FindPit(pit));
    }

    /// <summary>
    /// Opens a chest and waits a moment at each prize. Tapping during an animation would speed it up, or could press something else that has just appeared.
    /// </summary>
    public IEnumerator WatchChest()
    {
        yield return Until(() => Shows(ChestCover), "a chest");
        while (Shows(ChestCover))
        {
            yield return Wait.Seconds(PrizeSeconds);
            if (Shows(ChestCover)) yield return Press(ChestCover);
            yield return Wait.Seconds(1);
        }
    }

    /// <summary>
    /// Calls cheats as soon as the board is at rest. Does nothing if the match is already over. Beating a boss takes one call for each round.
    /// </summary>
    public IEnumerator Cheat(string cheats)
    {
        yield return Until(() => OwnMoves.IsPossible || !IsOn("Board"), "the player's turn");
        yield return Wait.Seconds(1);
        if (!OwnMoves.IsPossible) yield break;
        var call = CheatBook.Call(cheats);
        while (!call.IsCompleted) yield return null;
        yield return Wait.Seconds(1);
    }

    /// <summary>Returns from the results of a won level to the map, without watching an advert.</summary>
    public IEnumerator LeaveVictory()
    {
        // The other button shows more gems, for an advert.
        const string LevelGems = "5";
        return PressUntil(() => IsOn("Saga"), LevelGems, "MainButton", "Main");
    }

    public bool Shows(params string[] names) => Find(names) != null;

    public bool IsOn(string screen) => ScreenState.Now.Screen == screen;

    protected override void Start() => StartRoutine(script(this)).Ended += ranToEnd =>
    {
        IsDone = ranToEnd;
        Stage.Quit();
    };

    private Stagenode FindPit(int pit) => Stage.Scenes.Roots.SelectMany(static root => root.AllBelow<SlotAgent>()).First(agent => agent.SlotIndex == pit).Node;

    private IEnumerator Tap(Stagenode node)
    {
        yield return Wait.Seconds(ReactionSeconds);
        if (node is not { IsDestroyed: false, ActiveInTree: true }) yield break;
        var position = node.ToWorld(node.Rect.Center);
        Stage.Input.Press(position);
        yield return Wait.Seconds(.08f);
        Stage.Input.Release(position);
        yield return Wait.Seconds(ReactionSeconds);
    }

    private Stagenode? Find(string[] names)
    {
        var begun = ThreadTime.Milliseconds;
        var collections = GC.CollectionCount(0);
        FindButtons();
        var found = names.Select(name => _buttons.Find(button => Element.Of(button) is var element
                && (element.Text.Split(" | ").Contains(name) || button.Name == name)))
            .FirstOrDefault(static button => button != null);
        // Don't count searches that a garbage collection interrupted, because it would have happened anyway.
        if (GC.CollectionCount(0) == collections) _searchMilliseconds += ThreadTime.Milliseconds - begun;
        return found;
    }

    /// <summary>Finds everything that responds to a tap in its centre, even if its edges are outside the window.</summary>
    private void FindButtons()
    {
        _buttons.Clear();
        var window = Rect.Around(default, Stage.View.Visible.Size);
        foreach (var node in Stage.Scenes.Roots.SelectMany(static root => root.AllBelow<IPointerClick>())
            .Select(static target => ((Stagelet)target).Node)
            .Distinct())
        {
            var centre = node.ToWorld(node.Rect.Center);
            if (window.Contains(centre * Canvas.PixelsPerUnit) && Element.FindPressTarget(Stage.Input.FindTarget(centre)) == node) _buttons.Add(node);
        }
    }

    private string Describe()
    {
        FindButtons();
        return $"{ScreenState.Now.Screen}: {string.Join(", ", _buttons.Select(static button => Element.Of(button).ToString()))}";
    }
}
