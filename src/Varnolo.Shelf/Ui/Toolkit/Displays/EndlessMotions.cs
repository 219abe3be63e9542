using Stagix;

namespace Varnolo.Ui.Toolkit.Displays;

/// <summary>Scrolls a picture endlessly.</summary>
internal sealed class InfiniteSpriteScroll : Stagelet
{
    public required RawPicture Picture { get; init; }

    /// <summary>The scrolling speed, in image widths per second.</summary>
    public float Speed { get; init; }

    protected override void Update()
    {
        var part = Picture.Part;
        Picture.Part = new(part.X + Speed * Stage.Clock.Delta, part.Y, part.Width, part.Height);
    }
}

/// <summary>Starts an endless animation at an offset, so that several side by side aren't synchronised.</summary>
internal sealed class AnimationOffset : Stagelet
{
    private const string State = "Dot";

    /// <summary>The starting point, as a fraction of the animation from 0 to 1.</summary>
    public float Offset { get; init; }

    protected override void Start() => Node.Get<Animator>()?.Play(State, Offset);
}
