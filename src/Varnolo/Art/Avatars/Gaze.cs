using System.Numerics;
using Stagix;
using Varnolo.Avatars.Rig;

namespace Varnolo.Art.Avatars;

/// <summary>Turns an avatar's eyes towards something for a moment, and then back. While an expression plays, it controls the eyes instead.</summary>
sealed class Gaze : RigStagelet
{
    private const float Seconds = 1.2f, Speed = 14;

    /// <summary>The smallest movement that is worth redrawing the avatar for.</summary>
    private const float VisibleDistance = .04f;

    private AvatarControl? _avatar;
    private Blender? _horizontal, _vertical;
    private Vector2 _direction;
    private float _secondsLeft;

    public void LookTowards(Vector2 direction)
    {
        if (direction == Vector2.Zero) return;
        _direction = Vector2.Normalize(direction);
        _secondsLeft = Seconds;
    }

    protected override void OnCreated()
    {
        _avatar = Node.GetAbove<AvatarControl>();
        _horizontal = Node.Find(Gestures.GazeX)?.Get<Blender>();
        _vertical = Node.Find(Gestures.GazeY)?.Get<Blender>();
    }

    protected override void Update()
    {
        _secondsLeft -= Stage.Clock.Delta;
        if (_avatar is { ExpressionManager.IsBusy: true }) return;
        var direction = _secondsLeft > 0 ? _direction : Vector2.Zero;
        Move(_horizontal, direction.X);
        Move(_vertical, direction.Y);
    }

    /// <param name="direction">From −1 to 1.</param>
    private void Move(Blender? eyes, float direction)
    {
        if (eyes == null) return;
        var distance = (1 + direction) / 2 - eyes.Ratio;
        if (Math.Abs(distance) > VisibleDistance) eyes.Ratio += distance * Math.Min(1, Speed * Stage.Clock.Delta);
    }
}
