/*
 * Checks text handling from character order to drawn pixels. The first tests call the functions
 * for direction, line breaks, typefaces, tags and caret positions directly, and mostly turn the
 * result into a string that can be compared with a readable expectation. The later ones put a
 * Label on a headless stage and draw it, to check its size, its tolerance of odd input and its
 * memory use.
 */
using System.Text;
using SkiaSharp;

namespace Stagix.Tests;

public class TextTests
{
    /// <summary>
    /// The limits for the drawn ink below depend on this size.
    /// </summary>
    private static readonly TextStyle Style = new(40) { Weight = FontWeight.Text, Softness = 0 };

    // The second text is the first one in visual order, from left to right.
    [Theory]
    [InlineData("abc 12", "abc 12")]
    [InlineData("אבג", "גבא")]
    [InlineData("אבג 1,250 דה", "הד 1,250 גבא")]
    [InlineData("אב (50%) גד", "דג )50%( בא")]
    [InlineData("+5 אב", "בא +5")]
    [InlineData("1٬234٫50 ر.س.", ".س.ر 1٬234٫50")]
    [InlineData("אב Mira 7 גד!", "!דג Mira 7 בא")]
    [InlineData("Mira אב, גד: 7", "Mira 7 :דג ,בא")]
    [InlineData("\u2068Mira\u2069 אב!", "!בא \u2069Mira\u2068")]
    [InlineData("\u2068אב\u2069 7 won", "\u2068בא\u2069 7 won")]
    public void Right_to_left_text_is_shown_in_visual_order(string text, string displayedText)
    {
        // One cluster per char is enough, because the samples contain no surrogate pairs.
        string[] clusters = [.. text.Select(static character => character.ToString())];
        // Order lists the index to show at each place from the left. Three Hebrew letters all have
        // level 1 and give 2, 1, 0.
        var order = Bidi.Order([.. Bidi.Levels(clusters).Select(static level => (int)level)]);
        // Moves characters without mirroring them, which is why "(50%)" is expected as ")50%(".
        Assert.Equal(displayedText, string.Concat(order.Select(index => clusters[index])));
    }

    // A bar marks a break after a word, a dot one that may be inside a word.
    [Theory]
    [InlineData("Sow a well-known pit", "Sow |a |well-|known |pit")]
    [InlineData("您有12颗石子。（好）", "您·有·12·颗·石·子。|（好）")]
    [InlineData("新しいバージョンがあります", "新·し·い|バージョン·が|あ·り·ま·す")]
    [InlineData("แตะเพื่อเล่น", "แตะ|เพื่อ|เล่น")]
    [InlineData("हैं। आगे", "हैं। |आगे")]
    public void Lines_break_only_where_the_script_allows(string text, string expectedBreaks)
    {
        var breaks = new StringBuilder();
        var previous = "";
        // The body sets previous to the current cluster before the step runs, so start moves on by
        // the length of the cluster just handled.
        for (var start = 0; start < text.Length; start += previous.Length)
        {
            var cluster = text[start..Clusters.After(text, start)];
            // There is no break before the first cluster. A space belongs to the word before it,
            // so the bar follows it, as in "Sow |a".
            if (start > 0 && LineBreaks.IsAllowed(previous, cluster)) breaks.Append(LineBreaks.IsWordEnd(previous, cluster) ? '|' : '·');
            breaks.Append(cluster);
            previous = cluster;
        }
        Assert.Equal(expectedBreaks, breaks.ToString());
    }

    /// <summary>
    /// Single fails if the three clusters use more than one typeface, so a fallback for the hyphen
    /// alone would be noticed.
    /// </summary>
    [Fact]
    public void A_non_breaking_hyphen_is_drawn_in_the_shipped_typeface() =>
        Assert.True(Assert.Single(new ShapedText("a\u2011b", Style, false).Clusters.Select(static cluster => cluster.Face).Distinct()).IsShipped);

    /// <summary>
    /// Sizes are relative to the base of 40, so both 50% and 20 give 0.5. A tag that is unknown,
    /// has no value or closes nothing stays in the text, and an unclosed one applies to the end.
    /// </summary>
    [Theory]
    [InlineData("plain", "plain")]
    [InlineData("a <b>b</b> c", "a [b b] c")]
    [InlineData("<color=#FF0000>r<size=50%>s</size></color>t", "[red r][red 0.5 s]t")]
    [InlineData("2 < 3 <i>x</i> <size=20>y</size> <size=>", "2 < 3 <i>x</i> [0.5 y] <size=>")]
    [InlineData("</b>a<b>b</size>", "</b>a[b b</size>]")]
    public void Known_tags_are_applied_and_others_are_shown_as_text(string text, string expectedSpans) =>
        Assert.Equal(expectedSpans, string.Concat(RichText.Parse(text, 40).Select(static span =>
        {
            // Writes the marks in a fixed order and leaves plain spans bare, so it makes no
            // difference how plain text is divided into spans.
            string[] marks =
            [
                .. span.Color != null ? ["red"] : Array.Empty<string>(),
                .. span.Scale != 1 ? [FormattableString.Invariant($"{span.Scale}")] : Array.Empty<string>(),
                .. span.IsBold ? ["b"] : Array.Empty<string>(),
            ];
            return marks.Length == 0 ? span.Text : $"[{string.Join(' ', marks)} {span.Text}]";
        })));

    [Fact]
    public void Every_caret_position_maps_back_to_its_index()
    {
        foreach (var text in (string[])["office", "שלום 12 abc", "é👍🏽x"])
        {
            var layout = TextLayout.Create(text, Style, readsTags: false);
            // Steps by whole clusters, so no index falls inside the emoji, which takes four chars
            // with its skin tone. Positions are compared instead of indices, because two indices
            // can share a position where the direction changes.
            for (var index = 0; index < text.Length; index = Clusters.After(text, index))
                Assert.Equal(layout.GetCaret(index), layout.GetCaret(layout.GetIndex(layout.GetCaret(index))));
        }
        var plain = TextLayout.Create("office", Style);
        // The caret after the last of the six letters is at the full width, and a point just right
        // of caret 3 still belongs to 3.
        Assert.Equal((0, plain.Width, 3), (plain.GetCaret(0), plain.GetCaret(6), plain.GetIndex(plain.GetCaret(3) + 1)));
    }

    [Theory]
    [InlineData(TextFit.Shrink)]
    [InlineData(TextFit.Wrap)]
    [InlineData(TextFit.WrapAndShrink)]
    public void Fitted_text_stays_inside_its_rectangle(TextFit fit)
    {
        using var host = new HeadlessHost(1080, 1920);
        var label = new Label("Sow a pit and fill your store before Mira does", Style) { Fit = fit };
        host.Stage.Scenes.Show("Test", new Stagenode("Text", Rect.Around(0, 0, 300, 200)) { label });
        var ink = GetInkBounds(host);
        // The lower limit rejects text that was shrunk more than necessary.
        Assert.InRange(ink.Width, 200, 300);
        Assert.InRange(ink.Height, 10, 200);
        // The rectangle is centered on a picture 1080 pixels wide, so the middle of the ink should
        // be near 540.
        Assert.InRange(Math.Abs(ink.MidX - 540), 0, 4);
    }

    [Theory]
    [InlineData(300)]
    [InlineData(0)]
    public void Unusual_text_is_drawn_without_errors(float width)
    {
        using var host = new HeadlessHost();
        var label = new Label("", Style);
        host.Stage.Scenes.Show("Test", new Stagenode("Text", Rect.Around(0, 0, width, 0)) { label });
        // The strings include lone surrogates, stacked accents, a mark without ink, an oversized
        // tag and a very long word. One label is reused, so each text also has to replace the
        // layout of the one before.
        foreach (var fit in Enum.GetValues<TextFit>())
            foreach (var text in (string[])[
                "", " ", "\n\n", "\r\n", "\uD800", "\uDC00a", "a\u0301\u0301", "\u200F", "\U0010FFFF", "<size=99999999>A</size>", new('W', 5000), "您有颗石子",
            ])
            {
                label.Text = text;
                label.Fit = fit;
                host.Stage.Draw();
                // Holds for the empty string too: the label still reports a height.
                Assert.True(label.PreferredSize.Y > 0);
            }
    }

    [Fact]
    public void Drawing_text_again_allocates_no_memory()
    {
        using var host = new HeadlessHost();
        var label = new Label("Sow a pit", Style) { Fit = TextFit.Shrink };
        var counter = new Label { Style = Style };
        host.Stage.Scenes.Show("Test", new Stagenode("Text", Rect.Around(0, 0, 100, 50)) { label, counter });
        // Shows the numbers 0 to 19 twice. The measured loop repeats the same numbers, so whatever
        // is kept from the first loop can be reused, and remaining allocations come from drawing
        // itself.
        for (var i = 0; i < 40; i++) DrawFrame(i);
        var before = GC.GetAllocatedBytesForCurrentThread();
        for (var i = 0; i < 40; i++) DrawFrame(i);
        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);

        void DrawFrame(int number)
        {
            counter.SetNumber(number % 20);
            host.Stage.Draw();
        }
    }

    /// <summary>
    /// Finds the smallest rectangle around the pixels whose red value is above 40, or an empty one
    /// if there are none. Pixels at (5, 7) and (9, 7) give a width of 5 and a height of 1.
    /// </summary>
    private static SKRectI GetInkBounds(HeadlessHost host)
    {
        using var bitmap = SKBitmap.FromImage(host.Picture());
        var bounds = SKRectI.Empty;
        for (var y = 0; y < bitmap.Height; y++)
            for (var x = 0; x < bitmap.Width; x++)
                if (bitmap.GetPixel(x, y).Red > 40)
                    bounds = bounds.IsEmpty ? SKRectI.Create(x, y, 1, 1) : SKRectI.Union(bounds, SKRectI.Create(x, y, 1, 1));
        return bounds;
    }
}
