using System.Numerics;
using Stagix;
using Varnolo.Sound;

namespace Varnolo.Ui.Widgets;

/// <summary>Things that fly to where they are kept, one by one, each in its own arc. Without room for them, they drop off.</summary>
public sealed class Flight(Sprite thing) : Graphic
{
    private const int Max = 12;
    private const float Gap = .06f, Seconds = .6f, DropSeconds = .7f;

    private readonly Noise _step = new(UiSounds.Count);
    private Func<Vector2> _goal = static () => default;
    private Action<float> _arrived = static _ => { };
    private Vector2 _from;
    private int _count;
    private float _time;
    private bool _hasRoom;

    public float Size { get; init; } = 72;

    public bool IsFlying => _count > 0;

    /// <param name="from">In world coordinates, like <paramref name="goal"/>, which may move.</param>
    /// <param name="arrived">Called with the share that has arrived. The last call has 1, even if the flight is cut short.</param>
    public void Fly(int count, Vector2 from, Func<Vector2> goal, Action<float> arrived, bool hasRoom = true)
    {
        End();
        _count = Math.Min(count, Max);
        _from = from;
        _goal = goal;
        _arrived = arrived;
        _hasRoom = hasRoom;
        _time = 0;
    }

    protected override void OnDisable() => End();

    protected override void Update()
    {
        if (!IsFlying) return;
        var before = _time;
        _time += Stage.Clock.UnscaledDelta;
        for (var i = 0; i < _count - 1; i++)
        {
            var arrival = i * Gap + Seconds;
            if (before >= arrival || _time < arrival) continue;
            _step.Pitch = Notes.ClimbTo((i + 1f) / _count);
            _step.Play();
            _arrived((i + 1f) / _count);
        }
        if (_time >= (_count - 1) * Gap + Seconds + (_hasRoom ? 0 : DropSeconds)) End();
    }

    protected override void Draw(DrawList list)
    {
        if (!IsFlying) return;
        var from = Node.ToLocal(_from);
        var goal = Node.ToLocal(_goal());
        for (var i = 0; i < _count; i++)
        {
            var time = _time - i * Gap;
            var side = i % 2 == 0 ? 1 : -1;
            if (time is > 0 and < Seconds)
            {
                var way = time / Seconds;
                var bend = new Vector2(side * (70 + 25 * (i % 3)), 60) * MathF.Sin(way * MathF.PI);
                list.Sprite(
                    thing, new(Size), Vector2.Lerp(from, goal, way * way * (3 - 2 * way)) + bend, side * 90 * way, new(.55f + .55f * MathF.Sin(way * MathF.PI)),
                    Color);
            }
            else if (!_hasRoom && time is >= Seconds and < Seconds + DropSeconds)
            {
                var drop = time - Seconds;
                var place = goal + new Vector2(side * (120 + 40 * (i % 3)) * drop, 260 * drop - 1100 * drop * drop);
                list.Sprite(thing, new(Size), place, side * 300 * drop, new(.55f), Color with { A = 1 - drop / DropSeconds });
            }
        }
    }

    private void End()
    {
        if (!IsFlying) return;
        _count = 0;
        _arrived(1);
    }
}
