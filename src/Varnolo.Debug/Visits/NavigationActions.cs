using System.Collections;
using System.Numerics;
using Stagix;
using Varnolo.Boards;
using Varnolo.Core.Utilities;
using Varnolo.Debug.Cheats;
using Varnolo.Debug.Qa;

namespace Varnolo.Debug.Visits;

/// <summary>A press on an element. The replay presses the same position within it.</summary>
internal sealed class ButtonNavigationAction(Element button, Vector2 place, float heldSeconds = 0) : NavigationAction
{
    // An element must stay still for several frames before it's pressed, or the press could hit its neighbour. Tiny movements are ignored.
    private const int MinRestFrames = 3;
    private const float MaxRestMovement = .015f;

    /// <summary>The press position on the stage in the last frame.</summary>
    private Vector2 _position;
    private int _restFrames;

    public Element Button { get; } = button;

    /// <summary>The position within the element's rectangle, from 0 to 1.</summary>
    public Vector2 Place { get; } = place;

    public string ButtonName => Button.Name;

    public override float GUITime => ProbexResources.TapTime;

    internal override string Kind => "press";

    public static ButtonNavigationAction Read(Words words) =>
        new(Element.Read(words), words.ReadPlace("The position"), words.IsEmpty ? 0 : words.ReadNumber("The duration"));

    public override string GetDescription() => $"Press {ButtonName}";

    public override void DrawGUI(DrawList list, float progress) => ProbexResources.DrawTap(list, _position, progress);

    protected override IEnumerator OnCall(Stage stage)
    {
        Report(stage, InputKind.Press, _position);
        // A short press lasts one frame.
        yield return heldSeconds > 0 ? Wait.Seconds(heldSeconds) : null;
        // The text can have changed since the press, but the recorded one must be clicked.
        while (Button.Find(stage) == null) yield return null;
        Report(stage, InputKind.Release, _position);
        yield return null;
    }

    private protected override IEnumerable<string> WriteDetails()
    {
        string[] words = [.. Button.Write(), .. Words.FormatPlace(Place)];
        return heldSeconds > 0 ? [.. words, Words.FormatNumber(heldSeconds)] : words;
    }

    internal override Difference? FindObstacle(Stage stage)
    {
        var node = Button.Find(stage);
        if (node == null) return new Difference($"{Button}", Button.DescribeWhatIsThere(stage));
        TrackMovement(node);
        var isInWindow = stage.View.Visible.Contains(_position * Canvas.PixelsPerUnit);
        var top = isInWindow ? Element.FindPressTarget(stage.Input.FindNode(_position)) : null;
        if (top == null) return new Difference($"{Button}, not covered", "it is outside the window, or covered by something that doesn't respond");
        if (top != node) return new Difference($"{Button}, not covered", $"it is covered by {Element.Of(top)}");
        var isDisabled = node.Get<Button>() is { IsInteractable: false };
        if (isDisabled || stage.Input.FindTarget(_position) == null) return new Difference($"{Button}, responding to presses", "it doesn't respond");
        return _restFrames < MinRestFrames ? new Difference($"{Button}, at rest", "it is still moving") : null;
    }

    /// <summary>Updates the position, and the number of frames for which it has been the same. Called once per frame until the press.</summary>
    private void TrackMovement(Stagenode node)
    {
        var position = Element.ToWorld(node, Place);
        var hasMoved = Vector2.Distance(position, _position) > MaxRestMovement;
        _position = position;
        _restFrames = hasMoved ? 0 : _restFrames + 1;
    }
}

/// <summary>A tap on a pit or store that resulted in a move. Can be replayed on a board with any design.</summary>
internal sealed class PitNavigationAction(int slot) : NavigationAction
{
    /// <summary>
    /// How long to wait for a move before tapping again, in seconds. In a tutorial that asks for another pit, it takes several taps to make the move.
    /// </summary>
    private const float RetrySeconds = .5f;

    /// <summary>The pit's centre on the stage, as of the last call of <see cref="FindObstacle"/>.</summary>
    private Vector2 _position;

    internal override string Kind => "pit";

    public static PitNavigationAction Read(Words words) => new((int)words.ReadNumber("The pit"));

    public override string GetDescription() => $"Tap pit {slot}";

    public override void DrawGUI(DrawList list, float progress) => ProbexResources.DrawTap(list, _position, progress);

    protected override IEnumerator OnCall(Stage stage)
    {
        var movesBefore = OwnMoves.Count;
        while (OwnMoves.Count == movesBefore)
        {
            Report(stage, InputKind.Press, _position);
            yield return null;
            Report(stage, InputKind.Release, _position);
            var tapTime = stage.Clock.Time;
            while (OwnMoves.Count == movesBefore && !CanTapAgain(tapTime)) yield return null;
        }

        bool CanTapAgain(double tapTime) => stage.Clock.Time - tapTime >= RetrySeconds && OwnMoves.IsPossible;
    }

    private protected override IEnumerable<string> WriteDetails() => [$"{slot}"];

    internal override Difference? FindObstacle(Stage stage)
    {
        var pit = stage.Scenes.Roots.SelectMany(static root => root.AllBelow<SlotAgent>()).FirstOrDefault(agent => agent.SlotIndex == slot);
        if (pit == null) return new Difference($"pit {slot}", "there is no such pit");
        _position = pit.Node.ToWorld(pit.Node.Rect.Center);
        var top = Element.FindPressTarget(stage.Input.FindNode(_position));
        if (top == null) return new Difference($"pit {slot}, not covered", "nothing there responds");
        if (top != pit.Node) return new Difference($"pit {slot}, not covered", $"it is covered by {Element.Of(top)}");
        if (stage.Input.FindTarget(_position) == null) return new Difference($"pit {slot}, responding to taps", "it doesn't respond");
        return OwnMoves.IsPossible ? null : new Difference("the player's turn", "the board isn't waiting for a move");
    }
}

/// <summary>A drag of something other than a list, along the recorded path.</summary>
internal sealed class DragNavigationAction(Element target, Vector2 place, IReadOnlyList<(float Time, Vector2 Offset)> path) : NavigationAction
{
    internal override string Kind => "drag";

    public static DragNavigationAction Read(Words words)
    {
        var target = Element.Read(words);
        var place = words.ReadPlace("The position");
        var path = new List<(float, Vector2)>();
        while (!words.IsEmpty) path.Add((words.ReadNumber("The time"), words.ReadPlace("The offset")));
        return new(target, place, path);
    }

    public override string GetDescription() => $"Drag {target.Name}";

    protected override IEnumerator OnCall(Stage stage)
    {
        var node = target.Find(stage);
        if (node == null) yield break;
        var start = Element.ToWorld(node, place);
        var startTime = stage.Clock.Time;
        var position = start;
        Report(stage, InputKind.Press, start);
        foreach (var (time, offset) in path)
        {
            while (stage.Clock.Time - startTime < time) yield return null;
            position = start + offset / Canvas.PixelsPerUnit;
            Report(stage, InputKind.Move, position);
        }
        Report(stage, InputKind.Release, position);
        yield return null;
    }

    private protected override IEnumerable<string> WriteDetails()
    {
        List<string> words = [.. target.Write(), .. Words.FormatPlace(place)];
        foreach (var (time, offset) in path)
        {
            words.Add(Words.FormatNumber(time));
            words.AddRange(Words.FormatPlace(offset));
        }
        return words;
    }

    internal override Difference? FindObstacle(Stage stage) => target.Find(stage) == null ? new($"{target}", target.DescribeWhatIsThere(stage)) : null;
}

/// <summary>Scrolls a list to where the player moved it, taking the same time.</summary>
/// <param name="scrollRect">Describes the list, so that a replay can find it.</param>
internal sealed class ScrollNavigationAction(Element scrollRect, float duration, Vector2 startScroll, Vector2 targetScroll)
    : NavigationAction, NavigationAction.ITimeProvider
{
    // A thousandth of the map is a whole level.
    private const string PlaceFormat = "0.######";

    public double StartTime { get; init; }

    internal override string Kind => "scroll";

    public static ScrollNavigationAction Read(Words words) =>
        new(Element.Read(words), words.ReadNumber("The duration"), words.ReadPlace("The start position"), words.ReadPlace("The end position"));

    public override string GetDescription() => $"Scroll {GetDirection()}";

    public double GetTime() => StartTime;

    public string GetDirection()
    {
        var distance = targetScroll - startScroll;
        var x = MathF.Abs(distance.X);
        var y = MathF.Abs(distance.Y);
        if (x > y) return distance.X > 0 ? "Right" : "Left";
        if (x < y) return distance.Y > 0 ? "Up" : "Down";
        return "";
    }

    protected override IEnumerator OnCall(Stage stage)
    {
        var view = scrollRect.Find(stage)?.Get<ScrollView>();
        if (view == null) yield break;
        var from = view.NormalizedPosition;
        var startTime = stage.Clock.Time;
        var progress = 0f;
        while (progress < 1)
        {
            yield return null;
            progress = duration <= 0 ? 1 : Math.Min(1, (float)(stage.Clock.Time - startTime) / duration);
            view.NormalizedPosition = Vector2.Lerp(from, targetScroll, CoreU.Ease(progress));
        }
        view.StopMovement();
        // A recording reseeds when the list has come to rest.
        AutomatedTestManager.Instance!.ReseedRandom();
    }

    private protected override IEnumerable<string> WriteDetails() =>
    [
        .. scrollRect.Write(), Words.FormatNumber(duration),
        .. Words.FormatPlace(startScroll, PlaceFormat), .. Words.FormatPlace(targetScroll, PlaceFormat),
    ];

    internal override Difference? FindObstacle(Stage stage) =>
        scrollRect.Find(stage)?.Get<ScrollView>() == null ? new($"{scrollRect}", scrollRect.DescribeWhatIsThere(stage)) : null;
}

/// <summary>A key press. The back button of a mouse is recorded as Escape.</summary>
internal sealed class KeyNavigationAction(Key key, KeyModifiers modifiers) : NavigationAction
{
    internal override string Kind => "key";

    public static KeyNavigationAction Read(Words words) =>
        new(words.ReadChoice<Key>("The key"), words.IsEmpty ? KeyModifiers.None : words.ReadChoice<KeyModifiers>("The modifier key"));

    public override string GetDescription() => $"Press key {key}";

    protected override IEnumerator OnCall(Stage stage)
    {
        stage.Input.Report(new(InputKind.Key) { Key = key, Modifiers = modifiers, IsReplayed = true });
        yield return null;
        stage.Input.Report(new(InputKind.KeyUp) { Key = key, IsReplayed = true });
        yield return null;
    }

    private protected override IEnumerable<string> WriteDetails() => modifiers == KeyModifiers.None ? [$"{key}"] : [$"{key}", $"{modifiers}"];
}

/// <summary>Text that is typed at the cursor's position.</summary>
internal sealed class TextNavigationAction(string text) : NavigationAction
{
    internal override string Kind => "type";

    public static TextNavigationAction Read(Words words) => new(words.ReadNext("The text"));

    public override string GetDescription() => $"Type {text}";

    protected override IEnumerator OnCall(Stage stage)
    {
        stage.Input.Report(new(InputKind.Text) { Text = text, IsReplayed = true });
        yield return null;
    }

    private protected override IEnumerable<string> WriteDetails() => [text];

    internal override Difference? FindObstacle(Stage stage) =>
        stage.Input.Focus == null ? new("a text field with the focus", "no text field has the focus") : null;
}

/// <summary>A press of a QA button, identified by its script and method.</summary>
/// <param name="scriptNode">The node of the script that adds the button.</param>
internal sealed class QANavigationAction(Element scriptNode, string method) : NavigationAction
{
    internal override string Kind => "qa";

    public static QANavigationAction Read(Words words) => new(Element.Read(words), words.ReadNext("The method"));

    public override string GetDescription() => $"QA Method: {scriptNode.Name}-{method}";

    protected override IEnumerator OnCall(Stage stage)
    {
        // A recording reseeds before the button's action.
        AutomatedTestManager.Instance!.ReseedRandom();
        ManualTestManager.Instance!.Call(Find(stage)!);
        yield return null;
    }

    private protected override IEnumerable<string> WriteDetails() => [.. scriptNode.Write(), method];

    internal override Difference? FindObstacle(Stage stage) =>
        Find(stage) == null ? new($"the QA button {method} at {scriptNode}", "there is no such button") : null;

    private QAMethod? Find(Stage stage)
    {
        var node = scriptNode.Find(stage);
        if (node == null) return null;
        return ManualTestManager.Instance?.Buttons.Find(button => button.Script.Node == node && button.Id == method);
    }
}

/// <summary>Cheats that were called while the session was recorded.</summary>
internal sealed class CheatNavigationAction(string cheats) : NavigationAction
{
    internal override string Kind => "cheat";

    public static CheatNavigationAction Read(Words words)
    {
        var cheats = words.ReadRest();
        if (!CheatBook.TryRead(cheats, out _, out var problem)) throw new FormatException(problem.Split('\n')[0]);
        return new CheatNavigationAction(cheats);
    }

    public override string GetDescription() => $"Cheat {cheats}";

    protected override IEnumerator OnCall(Stage stage)
    {
        // A recording reseeds before the first cheat runs.
        AutomatedTestManager.Instance!.ReseedRandom();
        var call = CheatBook.Call(cheats);
        while (!call.IsCompleted) yield return null;
    }

    private protected override IEnumerable<string> WriteDetails() => cheats.Split(' ');
}
