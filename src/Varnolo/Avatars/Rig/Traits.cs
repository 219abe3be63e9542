using SkiaSharp;
using Stagix;

namespace Varnolo.Avatars.Rig;

/// <summary>Provides the colours of an avatar, for example from a player's look.</summary>
public interface TraitProvider
{
    TraitValue? GetTraitValue(string name);
}

/// <summary>A trait that a piece uses, and the colours to choose from.</summary>
public sealed class TraitDefinition : TraitValue
{
    public ColorSet? ColorSet { get; init; }
}

/// <summary>Defines the traits of a piece and colours everything that uses them.</summary>
public sealed class TraitDefiner(params IEnumerable<TraitDefinition> definitions) : RigStagelet
{
    public List<TraitDefinition> TraitDefinitions { get; } = [.. definitions];

    public ColorSet? DefaultColorSet { get; init; }

    private AvatarControl? Avatar => Node.GetAbove<AvatarControl>();

    /// <summary>Takes the colours from the avatar's <see cref="TraitProvider"/>, if it has one, and applies them.</summary>
    public void UpdateTraitsFromProvider()
    {
        if (Avatar?.TraitProvider is { } provider)
            foreach (var definition in TraitDefinitions)
                if (provider.GetTraitValue(definition.Name) is { } value) definition.Color = value.Color;
        UpdateColorTraits();
    }

    /// <summary>Applies the colours. If there are two definitions with the same name, the last one is used.</summary>
    public void UpdateColorTraits()
    {
        foreach (var trait in GetColorTraits())
            if (TraitDefinitions.FindLast(definition => definition.Name == trait.Name) is { } definition) trait.SetColor(definition.Color);
        Avatar?.DrawList.Invalidate();
    }

    /// <summary>Adds an empty definition, to be filled in with an avatar editor.</summary>
    public void AddTraitDefinition() => TraitDefinitions.Add(new());

    public void AddTraitDefinition(string name, Color color) => TraitDefinitions.Add(new() { Name = name, Color = color, ColorSet = DefaultColorSet });

    public void RemoveTraitDefinition(TraitDefinition definition) => TraitDefinitions.Remove(definition);

    /// <summary>Finds everything that this piece colours. Its submissions appear in other pieces, so the whole avatar is searched.</summary>
    private IEnumerable<ColorTrait> GetColorTraits()
    {
        var visibleTraits = (Avatar?.Node ?? Node).AllBelow<ColorTrait>();
        // Submissions that aren't in another piece at the moment are inactive, but need their colours for later.
        var traitsOfSubmissions = Node.AllBelow<SubmissionManager>()
            .SelectMany(static manager => manager.GetSubmissions())
            .SelectMany(static submission => submission.Node.AllBelow<ColorTrait>(onlyActive: false));
        return visibleTraits.Concat(traitsOfSubmissions);
    }
}

/// <summary>Applies the colour of a trait to the shape on its node.</summary>
public sealed class ColorTrait(string name) : RigStagelet
{
    public string Name { get; } = name;

    /// <summary>Multiplied with the trait's colour to create shades of it.</summary>
    public Color Multiplier { get; init; } = Color.White;

    public bool OverrideAlpha { get; init; }
    public float Alpha { get; init; }

    /// <summary>The trait's most recently set colour.</summary>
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

/// <summary>The colours that players can choose from for a trait. They're listed directly, or read from an image that was painted for this purpose.</summary>
public sealed class ColorSet : Stageasset
{
    public ColorSet() { }

    public ColorSet(params IEnumerable<Color> colors) => Colors.AddRange(colors);

    /// <summary>The image, with one pixel for each colour.</summary>
    public SKBitmap? Palette { get; init; }

    public List<Color> Colors { get; } = [];
}
