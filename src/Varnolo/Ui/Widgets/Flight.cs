using System.Numerics;
using Stagix;
using Varnolo.Sound;

namespace Varnolo.Ui.Widgets;

/// <summary>Pictures that fly to a target one after another, each in its own arc. If the target is full, they fall off it.</summary>
public sealed class Flight(Sprite picture) : Graphic
{
    private const int MaxCount = 12;
    private const float Interval = .06f, FlightSeconds = .6f, DropSeconds = .7f;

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
        for (var i = 0; i < _count - 1; i++)
        {
            var arrival = i * Interval + FlightSeconds;
            if (previousTime >= arrival || _time < arrival) continue;
            _countSound.Pitch = Notes.ClimbTo((i + 1f) / _count);
            _countSound.Play();
            _onArrival((i + 1f) / _count);
        }
        if (_time >= (_count - 1) * Interval + FlightSeconds + (_hasRoom ? 0 : DropSeconds)) End();
    }

    protected override void Draw(DrawList list)
    {
        if (!IsFlying) return;
        var from = Node.ToLocal(_from);
        var goal = Node.ToLocal(_getGoal());
        for (var i = 0; i < _count; i++)
        {
            var time = _time - i * Interval;
            var side = i % 2 == 0 ? 1 : -1;
            if (time is > 0 and < FlightSeconds)
            {
                var progress = time / FlightSeconds;
                var arc = new Vector2(side * (70 + 25 * (i % 3)), 60) * MathF.Sin(progress * MathF.PI);
                list.Sprite(
                    picture, new(Size), Vector2.Lerp(from, goal, progress * progress * (3 - 2 * progress)) + arc,
                    side * 90 * progress, new(.55f + .55f * MathF.Sin(progress * MathF.PI)), Color);
            }
            else if (!_hasRoom && time is >= FlightSeconds and < FlightSeconds + DropSeconds)
            {
                var dropTime = time - FlightSeconds;
                var position = goal + new Vector2(side * (120 + 40 * (i % 3)) * dropTime, 260 * dropTime - 1100 * dropTime * dropTime);
                list.Sprite(picture, new(Size), position, side * 300 * dropTime, new(.55f), Color with { A = 1 - dropTime / DropSeconds });
            }
        }
    }

    private void End()
    {
        if (!IsFlying) return;
        _count = 0;
        _onArrival(1);
    }
}
