using Stagix;

namespace Varnolo.Ui.Toolkit.Displays;

/// <summary>Lets a picture pass by for ever.</summary>
internal sealed class InfiniteSpriteScroll : Stagelet
{
    public required RawPicture Picture { get; init; }

    /// <summary>In widths of the image a second.</summary>
    public float Speed { get; init; }

    protected override void Update()
    {
        var part = Picture.Part;
        Picture.Part = new(part.X + Speed * Stage.Clock.Delta, part.Y, part.Width, part.Height);
    }
}

/// <summary>Starts an endless motion somewhere in its middle, so that several side by side don't march in step.</summary>
internal sealed class AnimationOffset : Stagelet
{
    private const string State = "Dot";

    /// <summary>From 0 to 1.</summary>
    public float Offset { get; init; }

    protected override void Start() => Node.Get<Animator>()?.Play(State, Offset);
}
