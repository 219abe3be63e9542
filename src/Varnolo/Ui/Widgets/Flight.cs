using System.Numerics;
using Stagix;
using Varnolo.Sound;

namespace Varnolo.Ui.Widgets;

/// <summary>Pictures that fly to a target one after another, each in its own arc. If the target is full, they fall off it.</summary>
public sealed class Flight(Sprite picture) : Graphic
{
    private const int MaxCount = 12;
    private const float Interval = .06f, FlightSeconds = .6f, DropSeconds = .7f;

    /// <summary>The scale of a picture at both ends of its flight.</summary>
    private const float SmallScale = .55f;

    private readonly Noise _countSound = new(UiSounds.Count);
    private Func<Vector2> _getGoal = static () => default;
    private Action<float> _onArrival = static _ => { };
    private Vector2 _from;
    private int _count;
    private float _time;
    private bool _hasRoom;

    public float Size { get; init; } = 72;

    public bool IsFlying => _count > 0;

    /// <param name="from">In world coordinates.</param>
    /// <param name="getGoal">Returns the target in world coordinates. Called every frame, because the target may move.</param>
    /// <param name="onArrival">Called with the fraction that has arrived. The last call passes 1, even if the flight is cut short.</param>
    public void Fly(int count, Vector2 from, Func<Vector2> getGoal, Action<float> onArrival, bool hasRoom = true)
    {
        End();
        _count = Math.Min(count, MaxCount);
        _from = from;
        _getGoal = getGoal;
        _onArrival = onArrival;
        _hasRoom = hasRoom;
        _time = 0;
    }

    protected override void OnDisable() => End();

    protected override void Update()
    {
        if (!IsFlying) return;
        var previousTime = _time;
        _time += Stage.Clock.UnscaledDelta;
        // End reports the last arrival.
        for (var i = 0; i < _count - 1; i++)
        {
            var arrival = i * Interval + FlightSeconds;
            var arrivesNow = previousTime < arrival && _time >= arrival;
            if (!arrivesNow) continue;
            var arrivedShare = (i + 1f) / _count;
            _countSound.Pitch = Notes.ClimbTo(arrivedShare);
            _countSound.Play();
            _onArrival(arrivedShare);
        }
        var lastArrival = (_count - 1) * Interval + FlightSeconds;
        if (_time >= lastArrival + (_hasRoom ? 0 : DropSeconds)) End();
    }

    protected override void Draw(DrawList list)
    {
        if (!IsFlying) return;
        var from = Node.ToLocal(_from);
        var goal = Node.ToLocal(_getGoal());
        for (var i = 0; i < _count; i++)
        {
            var time = _time - i * Interval;
            if (time is > 0 and < FlightSeconds) DrawFlying(list, i, from, goal, time / FlightSeconds);
            else if (!_hasRoom && time is >= FlightSeconds and < FlightSeconds + DropSeconds) DrawFalling(list, i, goal, time - FlightSeconds);
        }
    }

    // Pictures fly to the right and left in turn, in three different arcs. They are largest and farthest from the direct way in the middle of the flight.
    private void DrawFlying(DrawList list, int index, Vector2 from, Vector2 goal, float progress)
    {
        var side = GetSide(index);
        var height = MathF.Sin(progress * MathF.PI);
        var arc = new Vector2(side * (70 + 25 * (index % 3)), 60) * height;
        var smoothProgress = progress * progress * (3 - 2 * progress);
        var position = Vector2.Lerp(from, goal, smoothProgress) + arc;
        list.Sprite(picture, new(Size), position, side * 90 * progress, new(SmallScale + .55f * height), Color);
    }

    private void DrawFalling(DrawList list, int index, Vector2 goal, float time)
    {
        const float leap = 260, gravity = 1100;
        var side = GetSide(index);
        var position = goal + new Vector2(side * (120 + 40 * (index % 3)) * time, leap * time - gravity * time * time);
        list.Sprite(picture, new(Size), position, side * 300 * time, new(SmallScale), Color with { A = 1 - time / DropSeconds });
    }

    private static int GetSide(int index) => index % 2 == 0 ? 1 : -1;

    private void End()
    {
        if (!IsFlying) return;
        _count = 0;
        _onArrival(1);
    }
}
