using SkiaSharp;
using Stagix;

namespace Varnolo.Ui.Toolkit.Effects;

/// <summary>The colours of particles. Each particle starts with one of them and may change to the end colour.</summary>
public sealed record ParticleColors(IReadOnlyList<Color> Colors, Color? EndColor = null)
{
    public static implicit operator ParticleColors(Color color) => new([color]);
}

/// <summary>How a picture is blended with what is behind it.</summary>
public sealed record Material(SKBlendMode Blend);

/// <summary>The colours of a player, a chapter or a rarity, applied to nodes with a <see cref="ColorProfileAssign"/>.</summary>
public sealed record ColorProfile
{
    public enum Colors { Color1 = 0, Color2 = 1, Color3 = 2, Contrastor = 3, Gradient = 4, Hue = 5, FontMaterial = 6, Material = 7 }

    /// <summary>Builds a profile from individual colours. The profile is created on first use, so later changes to the colours have no effect.</summary>
    public sealed class Field
    {
        public Color Light { get; set; } = Color.White;
        public Color Normal { get; set; } = new(.75f, .75f, .75f, 1.5f);
        public Color Dark { get; set; } = new(.5f, .5f, .5f);
        public Color Contrastor { get; set; } = Color.Black;
        public ParticleColors ParticleGradient { get; set; } = Color.White;
        public Hue Hue { get; set; } = Hue.White;
        public TextStyle? FontMaterial { get; set; }

        public ColorProfile ColorProfile => field ??= new()
        {
            Color1 = Light, Color2 = Normal, Color3 = Dark, Contrastor = Contrastor,
            ParticleGradient = ParticleGradient, Hue = Hue, FontMaterial = FontMaterial,
        };

        public static implicit operator ColorProfile(Field field) => field.ColorProfile;
    }

    public Color Color1 { get; init; }
    public Color Color2 { get; init; }
    public Color Color3 { get; init; }
    public Color Contrastor { get; init; }
    public ParticleColors ParticleGradient { get; init; } = Color.White;
    public Hue Hue { get; init; } = Hue.White;

    /// <summary>The text style, except for the font size.</summary>
    public TextStyle? FontMaterial { get; init; }

    public Color GetColorOf(Colors color) => color switch
    {
        Colors.Color1 => Color1,
        Colors.Color2 => Color2,
        Colors.Color3 => Color3,
        Colors.Contrastor => Contrastor,
        _ => Color.Clear,
    };
}

/// <summary>A colour, and which of the scene's two materials to draw it with.</summary>
public readonly record struct Hue(Color Color, Hue.Type Kind = Hue.Type.Follow)
{
    public enum Type { Follow = 0, Invert = 1 }

    public static readonly Hue White = new(Color.White);

    public void Apply(Picture image) => Apply(image, Color.White);

    public void Apply(Picture image, Color multiply)
    {
        if (HueMaterials.GetMaterial(Kind) is not { } material) return;
        image.Color = (Color with { A = image.Color.A }) * multiply;
        image.Blend = material.Blend;
    }
}

/// <summary>The two materials that a <see cref="Hue"/> can use. The most recently created instance applies.</summary>
internal sealed class HueMaterials : Stagelet
{
    public static HueMaterials? Instance { get => field.IfAlive(); private set; }

    public required Material FollowMaterial { get; init; }
    public required Material InvertMaterial { get; init; }

    public static Material? GetMaterial(Hue.Type type) => type == Hue.Type.Invert ? Instance?.InvertMaterial : Instance?.FollowMaterial;

    protected override void Awake() => Instance = this;
}
