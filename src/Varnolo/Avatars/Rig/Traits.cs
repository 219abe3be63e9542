using SkiaSharp;
using Stagix;

namespace Varnolo.Avatars.Rig;

/// <summary>Whoever knows the colours of an avatar: a look.</summary>
public interface TraitProvider
{
    TraitValue? GetTraitValue(string name);
}

/// <summary>A trait that a piece comes in, and the colours to choose from.</summary>
public sealed class TraitDefinition : TraitValue
{
    public ColorSet? ColorSet { get; init; }
}

/// <summary>Lists the traits of a piece and colours all that follows them.</summary>
public sealed class TraitDefiner(params IEnumerable<TraitDefinition> definitions) : RigStagelet
{
    private AvatarControl? _avatarControl;

    public List<TraitDefinition> TraitDefinitions { get; } = [.. definitions];

    public ColorSet? DefaultColorSet { get; init; }

    public void UpdateTraitsFromProvider()
    {
        _avatarControl ??= Node.GetAbove<AvatarControl>();
        if (_avatarControl?.TraitProvider is { } provider)
            foreach (var definition in TraitDefinitions)
                if (provider.GetTraitValue(definition.Name) is { } value) definition.Color = value.Color;
        UpdateColorTraits();
    }

    /// <summary>Of two definitions of one name the later holds.</summary>
    public void UpdateColorTraits()
    {
        foreach (var trait in GetColorTraits())
            if (TraitDefinitions.FindLast(definition => definition.Name == trait.Name) is { } definition) trait.SetColor(definition.Color);
        Node.GetAbove<AvatarControl>()?.List.Recolour();
    }

    public void AddTraitDefinition() => TraitDefinitions.Add(new());

    public void AddTraitDefinition(string name, Color color) => TraitDefinitions.Add(new() { Name = name, Color = color, ColorSet = DefaultColorSet });

    public void RemoveTraitDefinition(TraitDefinition definition) => TraitDefinitions.Remove(definition);

    protected override void OnCreated() => _avatarControl = Node.GetAbove<AvatarControl>();

    // All over the avatar, since an ear shows the colour of the skin wherever it is handed to; then what still waits at home.
    private IEnumerable<ColorTrait> GetColorTraits() =>
        (Node.GetAbove<AvatarControl>()?.Node ?? Node).AllBelow<ColorTrait>()
            .Concat(Node.AllBelow<SubmissionManager>()
                .SelectMany(static manager => manager.GetSubmissions())
                .SelectMany(static submission => submission.Node.AllBelow<ColorTrait>(onlyActive: false)));
}

/// <summary>Lets the shape on its node follow a trait.</summary>
public sealed class ColorTrait(string name) : RigStagelet
{
    public string Name { get; } = name;

    /// <summary>Makes shades of the trait's colour.</summary>
    public Color Multiplier { get; init; } = Color.White;

    public bool OverrideAlpha { get; init; }
    public float Alpha { get; init; }

    /// <summary>The trait's colour, as it was given last.</summary>
    public Color LastColor { get; private set; } = Color.Clear;

    public AvatarShape? Shape => field ??= Node.Get<AvatarShape>();

    public void SetColor(Color color)
    {
        LastColor = color;
        UpdateColor();
    }

    public void UpdateColor()
    {
        if (Shape == null) return;
        var color = LastColor * Multiplier;
        Shape.Color = OverrideAlpha ? color with { A = Alpha } : color;
    }

    public Color GetColor() => Shape?.Color ?? Color.White;
}

/// <summary>The colours that one may choose for a trait.</summary>
public sealed class ColorSet : Stageasset
{
    private const int LargestSum = 50;

    public ColorSet() { }

    public ColorSet(params IEnumerable<Color> colors) => Colors.AddRange(colors);

    /// <summary>A picture with a point for each colour.</summary>
    public SKBitmap? Palette { get; init; }

    public List<Color> Colors { get; } = [];

    public void AcquireColors()
    {
        Colors.Clear();
        if (Palette == null) return;
        for (var x = 0; x < Palette.Width; x++)
        {
            for (var y = 0; y < Palette.Height; y++)
            {
                if (x + y >= LargestSum) throw new InvalidOperationException("Palette image too large");
                // Its lowest row is the first.
                Color color = Palette.GetPixel(x, Palette.Height - 1 - y);
                if (!Colors.Contains(color)) Colors.Add(color);
            }
        }
    }
}
