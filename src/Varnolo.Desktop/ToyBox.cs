/*
 * Builds a small scene of draggable stones and runs its physics. Build creates the bowl first,
 * because every stone needs it to convert the hand's position into the bowl's coordinates. It
 * registers each stone twice: in Stones for the physics and as a node for the display. In each
 * fixed step, the bowl moves all stones and keeps them inside, then compares them in pairs,
 * changing their Place and Speed directly.
 */
using System.Numerics;
using Stagix;
using Varnolo.Art;

namespace Varnolo.Desktop;

/// <summary>A few glass stones in a carved bowl that can be dragged and bump into each other.</summary>
static class ToyBox
{
    private const int Stones = 12;

    public static IEnumerable<Stagenode> Build()
    {
        var bowl = new Bowl();
        var board = new Stagenode("Board", Rect.Around(0, 0, 860, 1100))
        {
            new Picture(BoardArt.Wood),
            new Stagenode("Hollow", Rect.Around(0, 0, 700, 900)) { new Picture(BoardArt.Hollow), bowl },
        };
        for (var i = 0; i < Stones; i++)
        {
            // Three columns and four rows around the centre: stone 0 is at (-170, -255), stone 11
            // at (170, 255). The spacing of 170 exceeds the diameter of 124, so no stones overlap
            // at the start.
            var place = new Vector2(i % 3 - 1, i / 3 - 1.5f) * 170;
            var stone = new Stone(bowl);
            bowl.Stones.Add(stone);
            bowl.Add(new Stagenode("Stone", Rect.Around(place, new(Stone.Radius * 2)))
            {
                stone,
                new Stagenode("Shadow", Rect.Around(0, -14, Stone.Radius * 2, Stone.Radius * 2)) { new Picture(StoneArt.Shadow) },
                new Stagenode("Glass", Rect.Around(0, 0, Stone.Radius * 2, Stone.Radius * 2)) { new Picture(StoneArt.Glass[i % 6]) },
            });
        }
        return [new Stagenode("Backdrop", Rect.Around(0, 0, Canvas.Width, Canvas.Height)) { new Picture(BackdropArt.Dusk) }, board];
    }
}

/// <summary>Keeps the stones inside and lets them push each other away.</summary>
sealed class Bowl : Stagelet
{
    private const float Bounce = .72f;

    private static readonly Sound Clink = new(.35f, static time =>
        .5f * Wave.Ring(time, .05f) * Wave.Sine(time, 2100) + .3f * Wave.Ring(time, .03f) * Wave.Sine(time, 3340) + .2f * Wave.Ring(time, .01f) * Wave.Noise(time));

    public List<Stone> Stones { get; } = [];

    private readonly List<Stagenode> _waiting = [];

    /// <summary>
    /// Only collects the node; Awake attaches what has been collected by then.
    /// </summary>
    public void Add(Stagenode stone) => _waiting.Add(stone);

    protected override void Awake() => _waiting.ForEach(Node.Add);

    protected override void FixedUpdate()
    {
        foreach (var stone in Stones)
        {
            stone.Move(Clock.FixedStep);
            KeepInside(stone);
        }
        for (var i = 0; i < Stones.Count; i++)
            for (var j = i + 1; j < Stones.Count; j++)
                Bump(Stones[i], Stones[j]);
    }

    private void KeepInside(Stone stone)
    {
        // The limit for a stone's centre: a bowl of 700 by 900 gives 274 and 374 in each
        // direction.
        var room = Node.Size / 2 - new Vector2(Stone.Radius + 14);
        var inside = Vector2.Clamp(stone.Place, -room, room);
        if (inside == stone.Place) return;
        var push = Vector2.Normalize(inside - stone.Place);
        stone.Place = inside;
        var speed = -Vector2.Dot(stone.Speed, push);
        if (speed <= 0) return;
        // The 1 cancels the outward speed and Bounce adds the way back: 100 outwards becomes 72
        // inwards.
        stone.Speed += push * speed * (1 + Bounce);
        Sound(speed);
    }

    private void Bump(Stone a, Stone b)
    {
        var way = b.Place - a.Place;
        var distance = way.Length();
        // Two stones in the same place have no direction to part in, and dividing by zero would
        // spoil their positions.
        if (distance >= Stone.Radius * 2 || distance == 0) return;
        way /= distance;
        var overlap = way * (Stone.Radius * 2 - distance) / 2;
        (a.Place, b.Place) = (a.Place - overlap, b.Place + overlap);
        // Positive only while the stones approach each other. At 100, each changes by 86, so they
        // part at 72.
        var speed = Vector2.Dot(a.Speed - b.Speed, way);
        if (speed <= 0) return;
        (a.Speed, b.Speed) = (a.Speed - way * speed * (1 + Bounce) / 2, b.Speed + way * speed * (1 + Bounce) / 2);
        Sound(speed);
    }

    private void Sound(float speed)
    {
        if (speed > 60) Stage.Sound.Play(Clink, Math.Min(1, speed / 1500), variation: .12f);
    }
}

/// <summary>A stone that follows the hand and flies on when it is let go.</summary>
sealed class Stone(Bowl bowl) : Stagelet, IPointerDown, IPointerUp, IPointerDrag
{
    public const float Radius = 62;

    private Pointer? _hand;

    public Vector2 Speed { get; set; }

    public Vector2 Place { get => Node.Position; set => Node.Position = value; }

    public void Move(float seconds)
    {
        // A held stone chases the hand, faster the further away it is: a gap of 10 gives a speed
        // of 140. The last speed remains after letting go.
        if (_hand != null) Speed = (bowl.Node.ToLocal(_hand.Position) - Place) * 14;
        Place += Speed * seconds;
        Speed = Speed.Length() < 4 ? Vector2.Zero : Speed * .985f;
    }

    public void OnPointerDown(Pointer pointer) => _hand = pointer;

    public void OnPointerUp(Pointer pointer) => _hand = null;

    public void OnDrag(Pointer pointer) { }
}
