using System.Numerics;
using Stagix;
using Varnolo.Art;

namespace Gallery;

/// <summary>Finds texts that overlap each other, or that are only partly on their button, tab or panel.</summary>
static class TextOverlap
{
    /// <summary>A visible graphic.</summary>
    /// <param name="Layer">Higher layers are in front of lower ones.</param>
    /// <param name="Area">In canvas pixels: the letters of a text, otherwise the whole node.</param>
    private readonly record struct Shown(int Layer, Graphic What, Rect Area);

    /// <summary>How far texts may overlap, in canvas pixels.</summary>
    private const float Touch = 4;

    /// <summary>The empty space above and below letters, as a share of the font size.</summary>
    private const float Air = .25f;

    private static readonly Rect Everywhere = Rect.Around(0, 0, 1e6f, 1e6f);

    /// <summary>Returns each faulty text with a description of its problem.</summary>
    public static IEnumerable<(Label Text, string Problem)> Find(IEnumerable<Stagenode> roots)
    {
        var all = new List<Shown>();
        foreach (var root in roots) Collect(root, 0, Everywhere, all);
        all = [.. all.OrderBy(static one => one.Layer)];
        for (var i = 0; i < all.Count; i++)
        {
            if (all[i].What is not Label text || !Meet(all[i].Area, all[i].Area)) continue;
            var letters = all[i].Area;
            if (all.Take(i).LastOrDefault(IsGround) is { What: not null } ground && !Contains(ground.Area, letters)) yield return (text, "crosses an edge");
            foreach (var above in all.Skip(i + 1).Where(above => Meet(letters, above.Area)))
            {
                // A panel or a shade hides the text, so anything in front of that doesn't matter.
                if (above.What is not Label && Contains(above.Area, letters)) break;
                if (above.What is Label other) yield return (text, $"touches {other.Text}");
            }

            // Whether the text is written on this picture. The filled part of a bar may end behind the bar's number, so it doesn't count.
            bool IsGround(Shown below) => below.What is Picture { Sprite: not null } picture && (Contains(below.Area, letters)
                || picture.Sprite.Bleed == SlabArt.Shadow && Meet(below.Area, letters) && picture.Node.Parent != text.Node.Parent);
        }
    }

    private static void Collect(Stagenode node, int layer, Rect window, List<Shown> all)
    {
        if (!node.Active || node.Get<Curtain>() is { IsDown: true } || node.Get<Group>() is { Alpha: < .1f }) return;
        layer = node.Order ?? layer;
        if (node.Get<Mask>() != null) window = Intersect(window, OnCanvas(node, node.Rect));
        foreach (var graphic in node.GetAll<Graphic>().Where(static graphic => graphic is { Enabled: true, Color.A: > .1f }))
        {
            Rect? area = graphic switch
            {
                Label label => label.Text.Length > 0 ? FindLetters(label) : null,
                Picture { Sprite: not null } or { CatchesInput: true } => node.Rect,
                _ => null,
            };
            if (area != null) all.Add(new(layer, graphic, Intersect(window, OnCanvas(node, area.Value))));
        }
        foreach (var child in node.Children) Collect(child, layer, window, all);
    }

    private static Rect FindLetters(Label label)
    {
        var (share, _, _, lines) = label.GetFitResult();
        var air = Air * label.Style.Size * share;
        return new(lines.X, lines.Y + air, lines.Width, lines.Height - 2 * air);
    }

    private static Rect OnCanvas(Stagenode node, Rect area)
    {
        var corner = node.ToWorld(new(area.XMin, area.YMin));
        var opposite = node.ToWorld(new(area.XMax, area.YMax));
        return Rect.Around((corner + opposite) / 2 * Canvas.PixelsPerUnit, Vector2.Abs(opposite - corner) * Canvas.PixelsPerUnit);
    }

    private static bool Meet(Rect one, Rect other) => Intersect(one, other) is { Width: > Touch, Height: > Touch };

    private static bool Contains(Rect outer, Rect inner) => Intersect(outer, inner).Size is var common && common.X > inner.Width - Touch && common.Y > inner.Height - Touch;

    private static Rect Intersect(Rect one, Rect other)
    {
        var low = Vector2.Max(new(one.XMin, one.YMin), new(other.XMin, other.YMin));
        var high = Vector2.Min(new(one.XMax, one.YMax), new(other.XMax, other.YMax));
        return new(low.X, low.Y, Math.Max(0, high.X - low.X), Math.Max(0, high.Y - low.Y));
    }
}
