using Stagix;
using Colors = Varnolo.Ui.Toolkit.Effects.ColorProfile.Colors;

namespace Varnolo.Ui.Toolkit.Effects;

/// <summary>Colours the pictures and particles on its node with one entry of a colour profile. Texts always take the profile's text style.</summary>
public sealed class ColorProfileAssign : GComponent
{
    /// <summary>The entry to take from a profile.</summary>
    public Colors Color { get; init; }

    /// <summary>A colour by which the pictures' new colours are multiplied.</summary>
    public Color Multiply { get; init; } = Stagix.Color.White;

    /// <summary>Whether pictures and particles keep their opacity.</summary>
    public bool KeepAlpha { get; init; }

    /// <summary>Whether a profile changes only the node itself. A colour, hue or gradient without a profile always changes the nodes below it, too.</summary>
    public bool Local { get; init; } = true;

    private bool TakesColor => Color is Colors.Color1 or Colors.Color2 or Colors.Color3 or Colors.Contrastor;

    public static void AssignAllComponents(Stagenode node, ColorProfile profile, bool includeInactive = false) =>
        Each(node, includeInactive, assign => assign.AssignColorProfile(profile));

    public static void AssignAllComponents(Stagenode node, Color color, bool includeInactive = false) =>
        Each(node, includeInactive, assign => assign.AssignColor(color, keepAlpha: true));

    public static void AssignAllComponents(Stagenode node, Hue hue, bool includeInactive = false) =>
        Each(node, includeInactive, assign => assign.AssignHue(hue));

    public static void AssignAllComponents(Stagenode node, TextStyle material, bool includeInactive = false) =>
        Each(node, includeInactive, assign => assign.AssignFontMaterial(material));

    public void AssignColorProfile(ColorProfile profile)
    {
        if (TakesColor)
        {
            var color = profile.GetColorOf(Color);
            SetColors(pictures: color * Multiply, particles: color, KeepAlpha, Local);
        }
        else if (Color == Colors.Gradient)
        {
            // Only particles can show a gradient. Pictures get a transparent black, so they disappear or, if they keep their opacity, turn black.
            SetColors(pictures: Stagix.Color.Clear, particles: profile.ParticleGradient, KeepAlpha, Local);
        }
        else if (Color == Colors.Hue)
        {
            foreach (var picture in Targets<Picture>(Local)) profile.Hue.Apply(picture, Multiply);
        }
        if (profile.FontMaterial != null) SetTextStyle(profile.FontMaterial);
    }

    // The following methods assign a single value without a profile. They do nothing if the component takes another kind of entry.

    public void AssignColor(Color color, bool keepAlpha)
    {
        if (TakesColor) SetColors(pictures: color, particles: color, keepAlpha, local: false);
    }

    public void AssignHue(Hue hue)
    {
        if (Color != Colors.Hue) return;
        foreach (var picture in Targets<Picture>(local: false)) hue.Apply(picture);
    }

    public void AssignMaterial(Material material)
    {
        if (Color != Colors.Material) return;
        foreach (var picture in Targets<Picture>(local: false)) picture.Blend = material.Blend;
    }

    public void AssignFontMaterial(TextStyle material)
    {
        if (Color == Colors.FontMaterial) SetTextStyle(material);
    }

    public void AssignGradient(ParticleColors colors)
    {
        if (Color != Colors.Gradient) return;
        foreach (var system in Targets<ParticleSystem>(local: false)) SetParticleColors(system, colors, keepAlpha: false);
    }

    private static void Each(Stagenode node, bool includeInactive, Action<ColorProfileAssign> assign)
    {
        foreach (var found in node.AllBelow<ColorProfileAssign>(!includeInactive).ToArray()) assign(found);
    }

    private static Color Replace(Color oldColor, Color newColor, bool keepAlpha) => keepAlpha ? newColor with { A = oldColor.A } : newColor;

    private static void SetParticleColors(ParticleSystem system, ParticleColors colors, bool keepAlpha)
    {
        var style = system.Style;
        if (keepAlpha)
        {
            // Several colours have no common opacity that could be kept, so all particles get the first colour.
            var firstColor = Replace(style.Colors[0], colors.Colors[0], keepAlpha: true);
            colors = new ParticleColors([firstColor]);
        }
        system.Style = style with { Colors = colors.Colors, EndColor = colors.EndColor };
    }

    private void SetColors(Color pictures, ParticleColors particles, bool keepAlpha, bool local)
    {
        foreach (var picture in Targets<Picture>(local)) picture.Color = Replace(picture.Color, pictures, keepAlpha);
        foreach (var system in Targets<ParticleSystem>(local)) SetParticleColors(system, particles, keepAlpha);
    }

    private void SetTextStyle(TextStyle style)
    {
        foreach (var label in Node.GetAll<Label>()) label.Style = style with { Size = label.Style.Size };
    }

    private IEnumerable<T> Targets<T>(bool local) where T : class => local ? Node.GetAll<T>() : Node.AllBelow<T>();
}
