namespace Stagix;

/// <summary>A property of a node that a clip can animate.</summary>
public sealed class ClipProperty(Func<Stagenode, float> get, Action<Stagenode, float> set)
{
    public static readonly ClipProperty X = new(
        static node => node.AnchoredPosition.X, static (node, value) => node.AnchoredPosition = node.AnchoredPosition with { X = value });
    public static readonly ClipProperty Y = new(
        static node => node.AnchoredPosition.Y, static (node, value) => node.AnchoredPosition = node.AnchoredPosition with { Y = value });
    public static readonly ClipProperty Rotation = new(static node => node.Rotation, static (node, value) => node.Rotation = value);
    public static readonly ClipProperty Scale = new(static node => node.Scale.X, static (node, value) => node.Scale = new(value));
    public static readonly ClipProperty ScaleX = new(static node => node.Scale.X, static (node, value) => node.Scale = node.Scale with { X = value });
    public static readonly ClipProperty ScaleY = new(static node => node.Scale.Y, static (node, value) => node.Scale = node.Scale with { Y = value });
    public static readonly ClipProperty Width = new(
        static node => node.SizeDelta.X, static (node, value) => node.SizeDelta = node.SizeDelta with { X = value });
    public static readonly ClipProperty Height = new(
        static node => node.SizeDelta.Y, static (node, value) => node.SizeDelta = node.SizeDelta with { Y = value });

    /// <summary>The opacity of the node's group, including everything below the node.</summary>
    public static readonly ClipProperty Alpha = new(
        static node => node.Group?.Alpha ?? 1, static (node, value) => { if (node.Group != null) node.Group.Alpha = value; });

    // The colour components of the node's own graphics.
    public static readonly ClipProperty Red = Tint(static color => color.R, static (color, value) => color with { R = value });
    public static readonly ClipProperty Green = Tint(static color => color.G, static (color, value) => color with { G = value });
    public static readonly ClipProperty Blue = Tint(static color => color.B, static (color, value) => color with { B = value });

    /// <summary>The opacity of the node's own graphics.</summary>
    public static readonly ClipProperty Opacity = Tint(static color => color.A, static (color, value) => color with { A = value });

    /// <summary>Whether the node is active. Values above 0.5 activate it.</summary>
    public static readonly ClipProperty Active = new(static node => node.Active ? 1 : 0, static (node, value) => node.Active = value > .5f);

    public float Get(Stagenode node) => get(node);

    public void Set(Stagenode node, float value) => set(node, value);

    private static ClipProperty Tint(Func<Color, float> get, Func<Color, float, Color> change)
    {
        return new ClipProperty(GetFromFirst, SetOnAll);

        float GetFromFirst(Stagenode node) => node.Graphics.Length == 0 ? 1 : get(node.Graphics[0].Color);

        void SetOnAll(Stagenode node, float value)
        {
            foreach (var graphic in node.Graphics) graphic.Color = change(graphic.Color, value);
        }
    }
}

/// <summary>Animates one property of a node during a clip.</summary>
/// <param name="Path">The path from the node that plays the clip to the animated one, for example "Panel/Title". Empty if they are the same.</param>
public sealed record ClipTrack(ClipProperty Property, Curve Curve, string Path = "")
{
    internal Stagenode? FindTarget(Stagenode node) => Path.Length == 0 ? node : node.Find(Path);
}

/// <summary>An animation of a node's properties and those of its descendants, with numbered events.</summary>
public sealed class Clip(params ClipTrack[] tracks)
{
    public IReadOnlyList<ClipTrack> Tracks => tracks;

    /// <summary>The length of the clip, in seconds. By default, the length of the longest curve.</summary>
    public float Duration { get; init; } = tracks.Length == 0 ? 0 : tracks.Max(static track => track.Curve.Duration);

    public bool Loops { get; init; }

    /// <summary>The numbered events and when they are raised, sorted by time.</summary>
    public IReadOnlyList<(float Time, int Number)> Events { get; init; } = [];
}
