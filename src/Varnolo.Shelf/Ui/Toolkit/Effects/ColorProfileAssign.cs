using Stagix;
using Colors = Varnolo.Ui.Toolkit.Effects.ColorProfile.Colors;

namespace Varnolo.Ui.Toolkit.Effects;

/// <summary>Colours the pictures and particles on its node with one entry of a colour profile. Texts always take the profile's text style.</summary>
public sealed class ColorProfileAssign : GComponent
{
    /// <summary>The entry to take from a profile.</summary>
    public Colors Entry { get; set; }

    /// <summary>A colour by which the pictures' new colours are multiplied.</summary>
    public Color Multiply { get; init; } = Color.White;

    /// <summary>Whether pictures and particles keep their opacity.</summary>
    public bool KeepAlpha { get; init; }

    /// <summary>Whether a profile changes only the node itself. Without a profile, everything but text styles always changes the nodes below it, too.</summary>
    public bool Local { get; init; } = true;

    private bool TakesColor => Entry is Colors.Light or Colors.Normal or Colors.Dark or Colors.Contrastor;

    public static void AssignAllComponents(Stagenode node, ColorProfile profile, bool includeInactive = false) =>
        ForEachBelow(node, includeInactive, assign => assign.AssignColorProfile(profile));

    public static void AssignAllComponents(Stagenode node, Color color, bool includeInactive = false) =>
        ForEachBelow(node, includeInactive, assign => assign.AssignColor(color, keepAlpha: true));

    public static void AssignAllComponents(Stagenode node, Hue hue, bool includeInactive = false) =>
        ForEachBelow(node, includeInactive, assign => assign.AssignHue(hue));

    public static void AssignAllComponents(Stagenode node, TextStyle style, bool includeInactive = false) =>
        ForEachBelow(node, includeInactive, assign => assign.AssignTextStyle(style));

    public void AssignColorProfile(ColorProfile profile)
    {
        switch (Entry)
        {
            case Colors.Light or Colors.Normal or Colors.Dark or Colors.Contrastor:
                var color = profile.GetColorOf(Entry);
                SetColor(Targets<Picture>(), color * Multiply, KeepAlpha);
                SetColors(Targets<ParticleSystem>(), new ParticleColors(color), KeepAlpha);
                break;
            case Colors.Gradient:
                // Pictures can't show several colours. They disappear or, if they keep their opacity, turn black.
                SetColor(Targets<Picture>(), Color.Clear, KeepAlpha);
                SetColors(Targets<ParticleSystem>(), profile.ParticleGradient, KeepAlpha);
                break;
            case Colors.Hue:
                foreach (var picture in Targets<Picture>()) profile.Hue.Apply(picture, Multiply);
                break;
        }
        if (profile.FontMaterial != null) SetTextStyle(profile.FontMaterial);
    }

    // The following methods assign a single value without a profile. They do nothing if the component takes another kind of entry.

    public void AssignColor(Color color, bool keepAlpha)
    {
        if (!TakesColor) return;
        SetColor(Node.AllBelow<Picture>(), color, keepAlpha);
        SetColors(Node.AllBelow<ParticleSystem>(), new ParticleColors(color), keepAlpha);
    }

    public void AssignGradient(ParticleColors colors)
    {
        if (Entry == Colors.Gradient) SetColors(Node.AllBelow<ParticleSystem>(), colors, keepAlpha: false);
    }

    public void AssignHue(Hue hue)
    {
        if (Entry != Colors.Hue) return;
        foreach (var picture in Node.AllBelow<Picture>()) hue.Apply(picture);
    }

    public void AssignMaterial(Material material)
    {
        if (Entry != Colors.Material) return;
        foreach (var picture in Node.AllBelow<Picture>()) picture.Blend = material.Blend;
    }

    public void AssignTextStyle(TextStyle style)
    {
        if (Entry == Colors.TextStyle) SetTextStyle(style);
    }

    private static void ForEachBelow(Stagenode node, bool includeInactive, Action<ColorProfileAssign> assign)
    {
        foreach (var found in node.AllBelow<ColorProfileAssign>(!includeInactive).ToArray()) assign(found);
    }

    private static void SetColor(IEnumerable<Picture> pictures, Color color, bool keepAlpha)
    {
        foreach (var picture in pictures) picture.Color = keepAlpha ? color with { A = picture.Color.A } : color;
    }

    private static void SetColors(IEnumerable<ParticleSystem> systems, ParticleColors colors, bool keepAlpha)
    {
        foreach (var system in systems)
        {
            var style = system.Style;
            if (keepAlpha)
            {
                // Several colours have no common opacity that could be kept, so all particles get the first colour.
                var firstColor = colors.Colors[0] with { A = style.Colors[0].A };
                system.Style = style with { Colors = [firstColor], EndColor = null };
            }
            else system.Style = style with { Colors = colors.Colors, EndColor = colors.EndColor };
        }
    }

    private void SetTextStyle(TextStyle style)
    {
        foreach (var label in Node.GetAll<Label>()) label.Style = style with { Size = label.Style.Size };
    }

    /// <summary>Returns the components that a profile changes.</summary>
    private IEnumerable<T> Targets<T>() where T : class => Local ? Node.GetAll<T>() : Node.AllBelow<T>();
}
