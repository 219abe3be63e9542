using System.Numerics;
using Stagix;
using Varnolo.Art;

namespace Gallery;

/// <summary>Finds texts that overlap each other, or that are only partly on their button, tab or panel.</summary>
static class TextOverlap
{
    /// <summary>A visible graphic.</summary>
    /// <param name="Layer">Higher layers are in front of lower ones.</param>
    /// <param name="Area">The area in canvas pixels: that of the letters for a text, otherwise that of the node.</param>
    private readonly record struct VisibleGraphic(int Layer, Graphic Graphic, Rect Area);

    /// <summary>How far texts may overlap, in canvas pixels.</summary>
    private const float MaxOverlap = 4;

    /// <summary>The empty space above and below letters, as a fraction of the font size.</summary>
    private const float LetterMargin = .25f;

    private static readonly Rect Unclipped = Rect.Around(0, 0, 1e6f, 1e6f);

    /// <summary>Returns each faulty text with a description of its problem.</summary>
    public static IEnumerable<(Label Text, string Problem)> Find(IEnumerable<Stagenode> roots)
    {
        var graphics = new List<VisibleGraphic>();
        foreach (var root in roots) Collect(root, 0, Unclipped, graphics);
        graphics = [.. graphics.OrderBy(static graphic => graphic.Layer)];
        for (var i = 0; i < graphics.Count; i++)
        {
            if (graphics[i].Graphic is not Label text || !Overlaps(graphics[i].Area, graphics[i].Area)) continue;
            var letters = graphics[i].Area;
            if (graphics.Take(i).LastOrDefault(IsBackground) is { Graphic: not null } background && !Contains(background.Area, letters))
                yield return (text, "crosses an edge");
            foreach (var above in graphics.Skip(i + 1).Where(above => Overlaps(letters, above.Area)))
            {
                // A panel or a shade hides the text, so graphics in front of the panel don't matter.
                if (above.Graphic is not Label && Contains(above.Area, letters)) break;
                if (above.Graphic is Label otherText) yield return (text, $"touches {otherText.Text}");
            }

            // Whether the text is written on this picture. The filled part of a bar may end behind the bar's number, so it doesn't count.
            bool IsBackground(VisibleGraphic below) => below.Graphic is Picture { Sprite: not null } picture && (Contains(below.Area, letters)
                || picture.Sprite.Bleed == SlabArt.Shadow && Overlaps(below.Area, letters) && picture.Node.Parent != text.Node.Parent);
        }
    }

    private static void Collect(Stagenode node, int layer, Rect clip, List<VisibleGraphic> graphics)
    {
        if (!node.Active || node.Get<Curtain>() is { IsDown: true } || node.Get<Group>() is { Alpha: < .1f }) return;
        layer = node.Order ?? layer;
        if (node.Get<Mask>() != null) clip = Intersect(clip, OnCanvas(node, node.Rect));
        foreach (var graphic in node.GetAll<Graphic>().Where(static graphic => graphic is { Enabled: true, Color.A: > .1f }))
        {
            Rect? area = graphic switch
            {
                Label label => label.Text.Length > 0 ? FindLetters(label) : null,
                Picture { Sprite: not null } or { CatchesInput: true } => node.Rect,
                _ => null,
            };
            if (area != null) graphics.Add(new(layer, graphic, Intersect(clip, OnCanvas(node, area.Value))));
        }
        foreach (var child in node.Children) Collect(child, layer, clip, graphics);
    }

    private static Rect FindLetters(Label label)
    {
        var (share, _, _, lines) = label.GetFitResult();
        var margin = LetterMargin * label.Style.Size * share;
        return new(lines.X, lines.Y + margin, lines.Width, lines.Height - 2 * margin);
    }

    private static Rect OnCanvas(Stagenode node, Rect area)
    {
        var corner = node.ToWorld(new(area.XMin, area.YMin));
        var opposite = node.ToWorld(new(area.XMax, area.YMax));
        return Rect.Around((corner + opposite) / 2 * Canvas.PixelsPerUnit, Vector2.Abs(opposite - corner) * Canvas.PixelsPerUnit);
    }

    private static bool Overlaps(Rect first, Rect second) => Intersect(first, second) is { Width: > MaxOverlap, Height: > MaxOverlap };

    private static bool Contains(Rect outer, Rect inner)
    {
        var common = Intersect(outer, inner);
        return common.Width > inner.Width - MaxOverlap && common.Height > inner.Height - MaxOverlap;
    }

    private static Rect Intersect(Rect first, Rect second)
    {
        var low = Vector2.Max(new(first.XMin, first.YMin), new(second.XMin, second.YMin));
        var high = Vector2.Min(new(first.XMax, first.YMax), new(second.XMax, second.YMax));
        return new(low.X, low.Y, Math.Max(0, high.X - low.X), Math.Max(0, high.Y - low.Y));
    }
}
