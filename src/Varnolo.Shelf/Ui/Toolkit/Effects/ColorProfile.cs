using SkiaSharp;
using Stagix;

namespace Varnolo.Ui.Toolkit.Effects;

/// <summary>The colours of a player, a chapter or a rarity, applied to nodes with a <see cref="ColorProfileAssign"/>.</summary>
public sealed record ColorProfile
{
    /// <summary>The entries of a profile. A <see cref="ColorProfileAssign"/> takes one of them.</summary>
    public enum Colors
    {
        Light = 0,
        Normal = 1,
        Dark = 2,

        /// <summary>The colour that stands out from the other three.</summary>
        Contrastor = 3,

        /// <summary>The colours of particles.</summary>
        Gradient = 4,
        Hue = 5,
        TextStyle = 6,

        /// <summary>Nothing. For nodes to which a material is assigned without a profile.</summary>
        Material = 7,

        // Other names for some of the entries.
        Color1 = Light,
        Color2 = Normal,
        Color3 = Dark,
        FontMaterial = TextStyle,
    }

    public Color Light { get; init; }
    public Color Normal { get; init; }
    public Color Dark { get; init; }

    /// <summary>The colour that stands out from the other three.</summary>
    public Color Contrastor { get; init; }
    public ParticleColors ParticleGradient { get; init; } = new(Color.White);
    public Hue Hue { get; init; } = Hue.White;

    /// <summary>The text style, except for the font size.</summary>
    public TextStyle? FontMaterial { get; init; }

    /// <summary>Returns one of the four colours. The other entries aren't colours: for them, it returns a transparent one.</summary>
    public Color GetColorOf(Colors entry) => entry switch
    {
        Colors.Light => Light,
        Colors.Normal => Normal,
        Colors.Dark => Dark,
        Colors.Contrastor => Contrastor,
        _ => Color.Clear,
    };

    // Other names for the first three colours.
    public Color Color1 { get => Light; init => Light = value; }
    public Color Color2 { get => Normal; init => Normal = value; }
    public Color Color3 { get => Dark; init => Dark = value; }

    /// <summary>Builds a profile, with defaults for missing entries. The profile is created on first use, so later changes have no effect.</summary>
    public sealed class Field
    {
        public Color Light { get; set; } = Color.White;

        // An opacity above 1 is drawn as 1. The reserve keeps a picture solid when this colour is multiplied by a slightly transparent one.
        public Color Normal { get; set; } = new(.75f, .75f, .75f, 1.5f);
        public Color Dark { get; set; } = new(.5f, .5f, .5f);
        public Color Contrastor { get; set; } = Color.Black;
        public ParticleColors ParticleGradient { get; set; } = new(Color.White);
        public Hue Hue { get; set; } = Hue.White;
        public TextStyle? FontMaterial { get; set; }

        public ColorProfile ColorProfile => field ??= new()
        {
            Light = Light,
            Normal = Normal,
            Dark = Dark,
            Contrastor = Contrastor,
            ParticleGradient = ParticleGradient,
            Hue = Hue,
            FontMaterial = FontMaterial,
        };

        public static implicit operator ColorProfile(Field field) => field.ColorProfile;
    }
}

/// <summary>The colours of particles. Each particle starts with one of them and may change to the end colour.</summary>
public sealed record ParticleColors(IReadOnlyList<Color> Colors, Color? EndColor = null)
{
    public ParticleColors(Color color) : this([color]) { }
}

/// <summary>How a picture is blended with what is behind it.</summary>
public sealed record Material(SKBlendMode Blend);

/// <summary>A colour for pictures, and which of the two <see cref="HueMaterials"/> blends it with what is behind them.</summary>
public readonly record struct Hue(Color Color, Hue.Type Kind = Hue.Type.Follow)
{
    /// <summary>The blend mode: <see cref="HueMaterials.FollowMaterial"/> or <see cref="HueMaterials.InvertMaterial"/>. Each scene defines its own.</summary>
    public enum Type { Follow = 0, Invert = 1 }

    public static readonly Hue White = new(Color.White);

    public void Apply(Picture image) => Apply(image, Color.White);

    /// <summary>Colours a picture, but keeps its opacity. Does nothing if the scene has no <see cref="HueMaterials"/>.</summary>
    public void Apply(Picture image, Color multiply)
    {
        var material = HueMaterials.GetMaterial(Kind);
        if (material == null) return;
        image.Blend = material.Blend;
        var color = Color with { A = image.Color.A };
        image.Color = color * multiply;
    }
}

/// <summary>The blend modes that a scene offers to each <see cref="Hue"/>. The most recently created instance applies.</summary>
internal sealed class HueMaterials : Stagelet
{
    public static HueMaterials? Instance { get => field.IfAlive(); private set; }

    public required Material FollowMaterial { get; init; }
    public required Material InvertMaterial { get; init; }

    public static Material? GetMaterial(Hue.Type type) => type == Hue.Type.Invert ? Instance?.InvertMaterial : Instance?.FollowMaterial;

    protected override void Awake() => Instance = this;
}
