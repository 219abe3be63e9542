using Stagix;

namespace Varnolo.Ui.Toolkit.Effects;

/// <summary>Sets which entry of a colour profile applies to the components on its node.</summary>
public sealed class ColorProfileAssign : GComponent
{
    public ColorProfile.Colors Color { get; init; }
    public Color Multiply { get; init; } = Stagix.Color.White;
    public bool KeepAlpha { get; init; }

    /// <summary>Whether a profile changes only the components on the node itself, and not those below it.</summary>
    public bool Local { get; init; } = true;

    private bool IsColor => Color <= ColorProfile.Colors.Contrastor;

    public static void AssignAllComponents(Stagenode node, ColorProfile profile, bool includeInactive = false) =>
        Each(node, includeInactive, assign => assign.AssignColorProfile(profile));

    public static void AssignAllComponents(Stagenode node, Color color, bool includeInactive = false) =>
        Each(node, includeInactive, assign => assign.AssignColor(color, skipAlpha: true));

    public static void AssignAllComponents(Stagenode node, Hue hue, bool includeInactive = false) =>
        Each(node, includeInactive, assign => assign.AssignHue(hue));

    public static void AssignAllComponents(Stagenode node, TextStyle material, bool includeInactive = false) =>
        Each(node, includeInactive, assign => assign.AssignFontMaterial(material));

    public void AssignColorProfile(ColorProfile profile)
    {
        if (Color == ColorProfile.Colors.Hue)
        {
            foreach (var image in Targets<Picture>(Local)) profile.Hue.Apply(image, Multiply);
        }
        else if (IsColor || Color == ColorProfile.Colors.Gradient)
        {
            var color = profile.GetColorOf(Color);
            var particleColors = IsColor ? color : profile.ParticleGradient;
            foreach (var image in Targets<Picture>(Local)) image.Color = Tint(image.Color, color * Multiply, KeepAlpha);
            foreach (var system in Targets<ParticleSystem>(Local)) SetColors(system, particleColors, KeepAlpha);
        }
        if (profile.FontMaterial != null) SetLook(profile.FontMaterial);
    }

    public void AssignColor(Color color, bool skipAlpha)
    {
        if (!IsColor) return;
        foreach (var image in Targets<Picture>(local: false)) image.Color = Tint(image.Color, color, skipAlpha);
        foreach (var system in Targets<ParticleSystem>(local: false)) SetColors(system, color, skipAlpha);
    }

    public void AssignHue(Hue hue)
    {
        if (Color != ColorProfile.Colors.Hue) return;
        foreach (var image in Targets<Picture>(local: false)) hue.Apply(image);
    }

    public void AssignMaterial(Material material)
    {
        if (Color != ColorProfile.Colors.Material) return;
        foreach (var image in Targets<Picture>(local: false)) image.Blend = material.Blend;
    }

    public void AssignFontMaterial(TextStyle material)
    {
        if (Color == ColorProfile.Colors.FontMaterial) SetLook(material);
    }

    public void AssignGradient(ParticleColors colors)
    {
        if (Color != ColorProfile.Colors.Gradient) return;
        foreach (var system in Targets<ParticleSystem>(local: false)) SetColors(system, colors, keepAlpha: false);
    }

    private static void Each(Stagenode node, bool includeInactive, Action<ColorProfileAssign> assign)
    {
        foreach (var found in node.AllBelow<ColorProfileAssign>(!includeInactive).ToArray()) assign(found);
    }

    private static Color Tint(Color oldColor, Color newColor, bool keepAlpha) => keepAlpha ? newColor with { A = oldColor.A } : newColor;

    /// <param name="keepAlpha">If true, all particles get the first colour with their present opacity.</param>
    private static void SetColors(ParticleSystem system, ParticleColors colors, bool keepAlpha)
    {
        var style = system.Style;
        if (keepAlpha) colors = Tint(style.Colors[0], colors.Colors[0], keepAlpha: true);
        system.Style = style with { Colors = colors.Colors, EndColor = colors.EndColor };
    }

    private IEnumerable<T> Targets<T>(bool local) where T : class => local ? Node.GetAll<T>() : Node.AllBelow<T>();

    private void SetLook(TextStyle look)
    {
        foreach (var label in Node.GetAll<Label>()) label.Style = look with { Size = label.Style.Size };
    }
}
