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

    private Vector2 _lastPosition;
    private int _restFrames;

    public Element Button { get; } = button;

    /// <summary>The position within the element's rectangle, from 0 to 1.</summary>
    public Vector2 Place { get; } = place;

    public string ButtonName => Button.Path.FromLast("/");

    public override float GUITime => ProbexResources.TapTime;

    internal override string Kind => "press";

    public static ButtonNavigationAction Read(Words words) =>
        new(Element.Read(words), words.Place("The position"), words.IsEmpty ? 0 : words.Number("The duration"));

    public override string GetDescription() => $"Press {ButtonName}";

    public override void DrawGUI(DrawList list, float progress) =>
        list.Sprite(
            ProbexResources.TapTexture,
            Rect.Around(_lastPosition * Canvas.PixelsPerUnit, new(ProbexResources.TapSize * ProbexResources.TapScale(progress))),
            Color.White);

    protected override IEnumerator OnCall(Stage stage)
    {
        Report(stage, InputKind.Press, _lastPosition);
        yield return heldSeconds > 0 ? Wait.Seconds(heldSeconds) : null;
        Report(stage, InputKind.Release, _lastPosition);
        yield return null;
    }

    internal override IEnumerable<string> Write() =>
        [.. Button.Write(), .. Words.Place(Place), .. heldSeconds > 0 ? [Words.Number(heldSeconds)] : Array.Empty<string>()];

    internal override Difference? FindObstacle(Stage stage)
    {
        if (Button.Find(stage) is not { } node) return new($"{Button}", Button.DescribeWhatIsThere(stage));
        var position = Element.ToWorld(node, Place);
        var hasMoved = Vector2.Distance(position, _lastPosition) > MaxRestMovement;
        _lastPosition = position;
        _restFrames = hasMoved ? 0 : _restFrames + 1;
        if (Element.FindPressTarget(stage.Input.FindNode(position)) is var top && top != node)
            return new(
                $"{Button}, not covered",
                top == null ? "it is outside the window, or covered by something that doesn't respond" : $"it is covered by {Element.Of(top)}");
        if (stage.Input.FindTarget(position) == null || node.Get<Button>() is { IsInteractable: false })
            return new($"{Button}, responding to presses", "it doesn't respond");
        return _restFrames < MinRestFrames ? new($"{Button}, at rest", "it is still moving") : null;
    }
}

/// <summary>A tap on a pit or store that resulted in a move. Can be replayed on a board with any design.</summary>
internal sealed class PitNavigationAction(int slot) : NavigationAction
{
    /// <summary>
    /// How long to wait for a move before tapping again, in seconds. In a tutorial that asks for another pit, it takes several taps to make the move.
    /// </summary>
    private const float RetrySeconds = .5f;

    private Vector2 _position;

    internal override string Kind => "pit";

    public static PitNavigationAction Read(Words words) => new((int)words.Number("The pit"));

    public override string GetDescription() => $"Tap pit {slot}";

    public override void DrawGUI(DrawList list, float progress) =>
        list.Sprite(
            ProbexResources.TapTexture,
            Rect.Around(_position * Canvas.PixelsPerUnit, new(ProbexResources.TapSize * ProbexResources.TapScale(progress))),
            Color.White);

    protected override IEnumerator OnCall(Stage stage)
    {
        var movesBefore = OwnMoves.Count;
        while (OwnMoves.Count == movesBefore)
        {
            Report(stage, InputKind.Press, _position);
            yield return null;
            Report(stage, InputKind.Release, _position);
            var tapTime = stage.Clock.Time;
            while (OwnMoves.Count == movesBefore && (stage.Clock.Time - tapTime < RetrySeconds || !OwnMoves.IsPossible)) yield return null;
        }
    }

    internal override IEnumerable<string> Write() => [$"{slot}"];

    internal override Difference? FindObstacle(Stage stage)
    {
        if (stage.Scenes.Roots.SelectMany(static root => root.AllBelow<SlotAgent>()).FirstOrDefault(agent => agent.SlotIndex == slot) is not { } pit)
            return new($"pit {slot}", "there is no such pit");
        _position = pit.Node.ToWorld(pit.Node.Rect.Center);
        if (Element.FindPressTarget(stage.Input.FindNode(_position)) is var top && top != pit.Node)
            return new($"pit {slot}, not covered", top == null ? "nothing there responds" : $"it is covered by {Element.Of(top)}");
        if (stage.Input.FindTarget(_position) == null) return new($"pit {slot}, responding to taps", "it doesn't respond");
        return OwnMoves.IsPossible ? null : new("the player's turn", "the board isn't waiting for a move");
    }
}

/// <summary>A drag of something other than a list, along the recorded path.</summary>
internal sealed class DragNavigationAction(Element target, Vector2 place, IReadOnlyList<(float Time, Vector2 Offset)> path) : NavigationAction
{
    private readonly ButtonNavigationAction _start = new(target, place);

    internal override string Kind => "drag";

    public static DragNavigationAction Read(Words words)
    {
        var target = Element.Read(words);
        var place = words.Place("The position");
        var path = new List<(float, Vector2)>();
        while (!words.IsEmpty) path.Add((words.Number("The time"), words.Place("The offset")));
        return new(target, place, path);
    }

    public override string GetDescription() => $"Drag {_start.ButtonName}";

    protected override IEnumerator OnCall(Stage stage)
    {
        if (target.Find(stage) is not { } node) yield break;
        var start = Element.ToWorld(node, place);
        var startTime = stage.Clock.Time;
        var position = start;
        Report(stage, InputKind.Press, start);
        foreach (var (time, offset) in path)
        {
            while (stage.Clock.Time - startTime < time) yield return null;
            Report(stage, InputKind.Move, position = start + offset / Canvas.PixelsPerUnit);
        }
        Report(stage, InputKind.Release, position);
        yield return null;
    }

    internal override IEnumerable<string> Write() =>
        [.. target.Write(), .. Words.Place(place), .. path.SelectMany(static point => (string[])[Words.Number(point.Time), .. Words.Place(point.Offset)])];

    internal override Difference? FindObstacle(Stage stage) => target.Find(stage) == null ? new($"{target}", target.DescribeWhatIsThere(stage)) : null;
}

/// <summary>Scrolls a list to where the player moved it, taking the same time.</summary>
internal sealed class ScrollNavigationAction(Element scrollRect, float duration, Vector2 startScroll, Vector2 targetScroll)
    : NavigationAction, NavigationAction.ITimeProvider
{
    public double StartTime { get; init; }

    internal override string Kind => "scroll";

    public static ScrollNavigationAction Read(Words words) =>
        new(Element.Read(words), words.Number("The duration"), words.Place("The start position"), words.Place("The end position"));

    public override string GetDescription() => $"Scroll {GetDirection()}";

    public double GetTime() => StartTime;

    public string GetDirection()
    {
        var distance = targetScroll - startScroll;
        var x = MathF.Abs(distance.X);
        var y = MathF.Abs(distance.Y);
        return x > y ? distance.X > 0 ? "Right" : "Left" : x < y ? distance.Y > 0 ? "Up" : "Down" : "";
    }

    protected override IEnumerator OnCall(Stage stage)
    {
        if (scrollRect.Find(stage)?.Get<ScrollView>() is not { } view) yield break;
        var from = view.NormalizedPosition;
        var startTime = stage.Clock.Time;
        for (var progress = 0f; progress < 1;)
        {
            yield return null;
            progress = duration <= 0 ? 1 : Math.Min(1, (float)(stage.Clock.Time - startTime) / duration);
            view.NormalizedPosition = Vector2.Lerp(from, targetScroll, CoreU.Ease(progress));
        }
        view.StopMovement();
        AutomatedTestManager.Instance!.ReseedRandom();
    }

    internal override IEnumerable<string> Write() => [.. scrollRect.Write(), Words.Number(duration), .. Words.Place(startScroll), .. Words.Place(targetScroll)];

    internal override Difference? FindObstacle(Stage stage) =>
        scrollRect.Find(stage)?.Get<ScrollView>() == null ? new($"{scrollRect}", scrollRect.DescribeWhatIsThere(stage)) : null;
}

/// <summary>A key press. The back button of a mouse is recorded as Escape.</summary>
internal sealed class KeyNavigationAction(Key key, KeyModifiers modifiers) : NavigationAction
{
    internal override string Kind => "key";

    public static KeyNavigationAction Read(Words words) =>
        new(words.Choice<Key>("The key"), words.IsEmpty ? KeyModifiers.None : words.Choice<KeyModifiers>("The modifier key"));

    public override string GetDescription() => $"Press key {key}";

    protected override IEnumerator OnCall(Stage stage)
    {
        stage.Input.Report(new(InputKind.Key) { Key = key, Modifiers = modifiers, IsReplayed = true });
        yield return null;
        stage.Input.Report(new(InputKind.KeyUp) { Key = key, IsReplayed = true });
        yield return null;
    }

    internal override IEnumerable<string> Write() => modifiers == KeyModifiers.None ? [$"{key}"] : [$"{key}", $"{modifiers}"];
}

/// <summary>Text that is typed at the cursor's position.</summary>
internal sealed class TextNavigationAction(string text) : NavigationAction
{
    internal override string Kind => "type";

    public static TextNavigationAction Read(Words words) => new(words.Next("The text"));

    public override string GetDescription() => $"Type {text}";

    protected override IEnumerator OnCall(Stage stage)
    {
        stage.Input.Report(new(InputKind.Text) { Text = text, IsReplayed = true });
        yield return null;
    }

    internal override IEnumerable<string> Write() => [text];

    internal override Difference? FindObstacle(Stage stage) =>
        stage.Input.Focus == null ? new("a text field with the focus", "no text field has the focus") : null;
}

/// <summary>A press of a QA button, identified by its script and method.</summary>
internal sealed class QANavigationAction(Element script, string method) : NavigationAction
{
    internal override string Kind => "qa";

    public static QANavigationAction Read(Words words) => new(Element.Read(words), words.Next("The method"));

    public override string GetDescription() => $"QA Method: {script.Path.FromLast("/")}-{method}";

    protected override IEnumerator OnCall(Stage stage)
    {
        ManualTestManager.Instance!.Call(Find(stage)!);
        AutomatedTestManager.Instance!.ReseedRandom();
        yield return null;
    }

    internal override IEnumerable<string> Write() => [.. script.Write(), method];

    internal override Difference? FindObstacle(Stage stage) =>
        Find(stage) == null ? new($"the QA button {method} at {script}", "there is no such button") : null;

    private QAMethod? Find(Stage stage) => script.Find(stage) is { } node
        ? ManualTestManager.Instance?.QaButtonMethods.FirstOrDefault(button => button.Probexable.Node == node && button.Method == method)
        : null;
}

/// <summary>Cheats that were called while the session was recorded.</summary>
internal sealed class CheatNavigationAction(string cheats) : NavigationAction
{
    internal override string Kind => "cheat";

    public static CheatNavigationAction Read(Words words)
    {
        var cheats = words.Rest();
        return CheatBook.TryRead(cheats, out _, out var problem) ? new(cheats) : throw new FormatException(problem.To("\n"));
    }

    public override string GetDescription() => $"Cheat {cheats}";

    protected override IEnumerator OnCall(Stage stage)
    {
        AutomatedTestManager.Instance!.ReseedRandom();
        var call = CheatBook.Call(cheats);
        while (!call.IsCompleted) yield return null;
    }

    internal override IEnumerable<string> Write() => cheats.Split(' ');
}
