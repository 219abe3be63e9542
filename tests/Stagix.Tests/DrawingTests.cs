/*
 * Draws small scenes without a window and checks the resulting pixels, paint counts or cache size.
 * A test shows Stagenodes in the stage of a HeadlessHost, changes them, and advances with Step,
 * Draw or Run. Pixels then come either from host.Picture() or from a Renderer that is given
 * host.Stage.Drawing and paints onto a surface owned by the test. The second way lets a renderer
 * with a history be compared with a fresh one that has none. Fixed pixel positions assume the
 * default picture of 540 by 960, where one layout unit covers half a pixel.
 */
using System.Numerics;
using SkiaSharp;

namespace Stagix.Tests;

public class DrawingTests
{
    /// <summary>
    /// Fills its area with pure white, so that a Picture's Color comes out unchanged: 0xFF0000 is
    /// read back as SKColors.Red. It keeps no state and creates its paint per call, so the tests
    /// can share it.
    /// </summary>
    private static readonly Sprite Plain = new((canvas, area) => { using var paint = new SKPaint { Color = SKColors.White }; canvas.DrawRect(area, paint); });

    private sealed class Button(string name, List<string> log) : Stagelet, IPointerClick
    {
        public void OnPointerClick(Pointer pointer) => log.Add(name);
    }

    /// <summary>
    /// The result of Draw tells whether there was anything new to draw. The first two results are
    /// ignored because a new scene may take a moment to settle; only the third has to be false.
    /// </summary>
    [Fact]
    public void An_unchanged_scene_is_not_redrawn()
    {
        using var host = new HeadlessHost();
        var node = new Stagenode("Box", Rect.Around(0, 0, 100, 100)) { new Picture(Plain) };
        host.Stage.Scenes.Show("Test", node);
        host.Stage.Draw();
        host.Stage.Draw();
        Assert.False(host.Stage.Draw());
        node.AnchoredPosition = new(5, 0);
        Assert.True(host.Stage.Draw());
    }

    [Fact]
    public void A_curtain_rises_once_worker_threads_have_painted_everything_behind_it()
    {
        using var host = new HeadlessHost();
        host.Stage.PaintsAhead = true;
        var paintThreads = new List<int>();
        var raisedCount = 0;
        var mainThread = Environment.CurrentManagedThreadId;
        // Holds back the painting until the test has seen the closed curtain. If the sprite were
        // painted on the main thread, Step would wait here forever, because Set is only called
        // later on that same thread.
        using var mayPaint = new ManualResetEventSlim();
        var slow = new Sprite((canvas, area) =>
        {
            mayPaint.Wait();
            paintThreads.Add(Environment.CurrentManagedThreadId);
            canvas.DrawColor(SKColors.Red);
        });
        var popup = new Stagenode("Popup")
        {
            new Curtain { Raised = () => raisedCount++ },
            new Stagenode("Box", Rect.Around(0, 0, 100, 100)) { new Picture(slow), new Label("Hello", new(40)) { Align = TextAlign.TopLeft } },
        };
        host.Stage.Scenes.Show("Test", popup);
        host.Step(5);
        // Black means that the half-finished popup can't be seen during the first five steps.
        Assert.Equal(SKColors.Black, Middle(host));

        mayPaint.Set();
        host.Await(() => raisedCount > 0);
        Assert.Equal(SKColors.Red, Middle(host));
        // Five more steps give the curtain a chance to rise a second time, which the next line
        // rules out.
        host.Step(5);
        Assert.Equal(1, raisedCount);
        Assert.DoesNotContain(mainThread, paintThreads);
    }

    /// <summary>
    /// Screen 0 is shown in every round and so stays recently drawn, while screen 1 is last drawn
    /// in the first round of the loop. When the cache overflows, screen 1 therefore has to go
    /// before screen 0. An image that was evicted shows up as a second paint.
    /// </summary>
    [Fact]
    public void The_image_cache_evicts_the_least_recently_drawn_images()
    {
        // An image for a full window takes 270 * 480 * 4 = 518,400 bytes, so 60 of them need about
        // 31 million. The number has to stay high enough to exceed what the cache keeps, or
        // nothing is evicted.
        const int screenCount = 60;
        using var host = new HeadlessHost(270, 480);
        var paintCounts = new int[screenCount];
        var screens = Enumerable.Range(0, screenCount)
            .Select(i => new Stagenode("Screen") { new Picture(new Sprite((canvas, _) => { paintCounts[i]++; canvas.DrawColor(SKColors.Red); })) }.Fill())
            .ToArray();
        host.Stage.Scenes.Show("Test", screens);
        ShowOnly(0);
        for (var i = 1; i < screenCount; i++) ShowOnly(0, i);
        // The last screen but one must still be cached, so showing it again may not raise its
        // count above 1.
        ShowOnly(0, screenCount - 2);
        Assert.All(paintCounts, static times => Assert.Equal(1, times));
        ShowOnly(0, 1);
        Assert.Equal(2, paintCounts[1]);
        Assert.Equal(1, paintCounts[0]);

        // Activates just the given screens and then draws many frames, so that the screens hidden
        // in this round fall well behind in the order of last use.
        void ShowOnly(params int[] visible)
        {
            for (var i = 0; i < screenCount; i++) screens[i].Active = visible.Contains(i);
            host.Step();
            for (var frame = 0; frame < 30; frame++) host.Stage.Draw();
        }
    }

    [Fact]
    public void Images_painted_for_earlier_window_sizes_are_freed()
    {
        const int width = 300, maxHeight = 460;
        using var host = new HeadlessHost();
        host.Stage.Scenes.Show("Test", new Stagenode("Screen") { new Picture(Plain) }.Fill());
        // Both ends are included: heights 400 to 460 give 61 sizes, and the filling picture needs
        // a new image for each of them.
        for (var height = maxHeight - 60; height <= maxHeight; height++)
        {
            host.Stage.View.Resize(width, height);
            host.Step();
            host.Stage.Draw();
        }
        // The scene no longer changes here. These draws only let time pass in frames, so that
        // images of earlier sizes become old enough to be freed.
        for (var i = 0; i < 400; i++) host.Stage.Draw();
        // Of the 61 images, at most 20 may be left, with four bytes for each pixel.
        Assert.InRange(PaintedImages.Bytes, 1, width * maxHeight * 4 * 20);
    }

    /// <summary>
    /// Looks at one row of pixels through the middle of the window. A gap between two tiles, or an
    /// edge blended with the black background, would make at least one pixel darker than pure
    /// white.
    /// </summary>
    [Theory]
    [InlineData(540)]
    [InlineData(1777)]
    public void A_panorama_has_no_seam_at_any_window_width(int width)
    {
        using var host = new HeadlessHost(width, 961);
        var panorama = new Panorama(Plain, 411);
        var node = new Stagenode("Land") { new FillsWindow(), panorama };
        node.SnapsToPixels = true;
        host.Stage.Scenes.Show("Test", node);
        // Shift itself is the loop variable. It takes eleven values from 0 to about 37, and the
        // uneven step puts the seams at different fractions of a pixel.
        for (panorama.Shift = 0; panorama.Shift < 40; panorama.Shift += 3.7f)
        {
            host.Step();
            using var picture = host.Picture();
            using var pixels = SKBitmap.FromImage(picture);
            Assert.All(Enumerable.Range(0, width), x => Assert.Equal(SKColors.White, pixels.GetPixel(x, 480)));
        }
    }

    /// <summary>
    /// Fill has to be measured along the bar alone. With a bleed of 40 on both sides the image is
    /// 180 units long; measured over that, a fill of .1 would end at -90 + 18 = -72, outside the
    /// bar, which starts at -50.
    /// </summary>
    [Theory]
    [InlineData(FillDirection.Right, 0, 1), InlineData(FillDirection.Left, 0, -1), InlineData(FillDirection.Up, 1, 0), InlineData(FillDirection.Down, -1, 0)]
    public void The_shadow_around_a_bar_does_not_change_how_full_it_looks(FillDirection direction, int up, int right)
    {
        using var host = new HeadlessHost();
        var bar = new Picture(new Sprite(Plain.PaintOn) { Bleed = 40 }) { FillDirection = direction };
        host.Stage.Scenes.Show("Test", new Stagenode("Bar", Rect.Around(0, 0, 100, 100)) { bar });
        for (var fill = .1f; fill < 1; fill += .2f)
        {
            bar.Fill = fill;
            // The two samples lie just before and just behind the end of the filled part. For a
            // fill of .3 to the right they are at -12.5 and -7.5 pixels from the middle.
            Assert.Equal(SKColors.White, At(fill - .05f));
            Assert.Equal(SKColors.Black, At(fill + .05f));
        }

        // Takes a position along the fill direction, from 0 at the empty end to 1 at the full end,
        // and returns the colour there. The bar is 100 units long and the window 1080 units wide,
        // which gives the factor for pixels. Up is subtracted because pixel rows count downwards.
        SKColor At(float position)
        {
            host.Step();
            using var picture = host.Picture();
            using var pixels = SKBitmap.FromImage(picture);
            var offset = (position - .5f) * 100 * pixels.Width / 1080;
            return pixels.GetPixel((int)(pixels.Width / 2 + right * offset), (int)(pixels.Height / 2 - up * offset));
        }
    }

    [Fact]
    public void Art_with_a_shadow_has_the_right_size_at_every_scale()
    {
        using var host = new HeadlessHost();
        var art = new Sprite(Plain.PaintOn) { Bleed = 20 };
        // With the shadow, the images of both are equally large.
        var large = new Stagenode("Large", Rect.Around(0, 300, 60, 60)) { new Picture(art) };
        // The large image measures 60 + 2 * 20 = 100 units, and this one (10 + 2 * 20) * 2 = 100
        // as well. They differ only in how much of them is shadow, so an image must not be reused
        // just because its size matches.
        var small = new Stagenode("Small", Rect.Around(0, 0, 10, 10)) { new Picture(art) };
        small.Scale = new(2);
        small.ArtScale = 2;
        host.Stage.Scenes.Show("Test", large, small);
        host.Step();
        using var picture = host.Picture();
        using var pixels = SKBitmap.FromImage(picture);
        Assert.Equal(SKColors.White, pixels.GetPixel(270, 480));
        // The small node is 20 units or 10 pixels wide on screen, so its edge is 5 pixels from the
        // middle. With the image of the large node, the white part would reach 15 pixels and cover
        // this point.
        Assert.Equal(SKColors.Black, pixels.GetPixel(270 + 10, 480));
    }

    /// <summary>
    /// The nodes cover each other completely, so the colour in the middle tells which is drawn on
    /// top and the log tells which gets the tap. Both have to agree, before and after the order
    /// changes.
    /// </summary>
    [Fact]
    public void Later_siblings_are_on_top_unless_an_earlier_one_has_a_higher_order()
    {
        using var host = new HeadlessHost();
        var taps = new List<string>();
        var low = new Stagenode("Low", Rect.Around(0, 0, 100, 100)) { new Picture(Plain) { Color = Color.Hex(0xFF0000) }, new Button("low", taps) };
        var high = new Stagenode("High", Rect.Around(0, 0, 100, 100)) { new Picture(Plain) { Color = Color.Hex(0x0000FF) }, new Button("high", taps) };
        host.Stage.Scenes.Show("Test", low, high);
        host.Tap(0, 0);
        Assert.Equal(SKColors.Blue, Middle(host));

        low.Order = 1;
        host.Tap(0, 0);
        Assert.Equal(SKColors.Red, Middle(host));
        Assert.Equal(["high", "low"], taps);
    }

    /// <summary>
    /// One renderer draws 60 frames onto the same surface, so it can reuse what it has drawn
    /// before. At the end, a fresh renderer draws the same list, and the bytes must match exactly.
    /// </summary>
    [Fact]
    public void A_cached_background_looks_like_a_freshly_rendered_one()
    {
        using var host = new HeadlessHost();
        var ground = Enumerable.Range(0, 12)
            .Select(i => new Stagenode("Ground", Rect.Around(i * 50 - 300, 0, 80, 400)) { new Picture(Plain) { Color = Color.Hex((uint)(0x203040 * i)) } })
            .ToArray();
        // While this wall is visible, nothing behind it needs to be painted.
        var wall = new Stagenode("Wall") { new Picture(new Sprite(static (canvas, _) => canvas.DrawColor(SKColors.Red)) { IsOpaque = true }) }.Fill();
        var mover = new Stagenode("Mover", Rect.Around(0, 0, 60, 60)) { new Picture(Plain) };
        // The wall hides the first nine strips but not the last three, so hiding it later uncovers
        // strips in the middle of the draw order.
        host.Stage.Scenes.Show("Test", [.. ground[..9], wall, .. ground[9..], mover]);

        using var surface = SKSurface.Create(new SKImageInfo(540, 960));
        using var renderer = new Renderer();
        for (var i = 0; i < 60; i++)
        {
            // Something small moves in each frame while the strips mostly rest, which is when
            // keeping a background pays off.
            mover.AnchoredPosition = new(i * 3, 0);
            // The surface still shows frame 19 here, because this frame is rendered further down.
            if (i == 20) Assert.Equal(SKColors.Red, Corner(surface));
            if (i == 25) wall.Active = false;
            // Moves a strip that has rested for many frames, so a background kept from before is
            // now outdated.
            if (i == 40) ground[3].AnchoredPosition += new Vector2(0, 90);
            host.Stage.Draw();
            // The draw list may be rebuilt before it's rendered.
            if (i == 40) host.Stage.Draw();
            renderer.Render(surface, host.Stage.Drawing);
        }

        using var freshSurface = SKSurface.Create(new SKImageInfo(540, 960));
        using var freshRenderer = new Renderer();
        freshRenderer.Render(freshSurface, host.Stage.Drawing);
        Assert.Equal(Pixels(freshSurface), Pixels(surface));
    }

    /// <summary>
    /// Compares a renderer that lives through all frames with a fresh one per frame. Whatever the
    /// first fails to erase or repaint shows up as a difference in that very frame.
    /// </summary>
    [Fact]
    public void Partial_repaints_leave_no_trace_of_the_previous_picture()
    {
        using var host = new HeadlessHost();
        // The fixed seed repeats the same changes in each run, so a failure can be reproduced.
        var random = new Random(7);
        var nodes = Enumerable.Range(0, 60)
            .Select(i => new Stagenode("Thing", Rect.Around(0, 0, 20 + i, 50))
            {
                i % 9 == 0 ? new Label($"{i}", new TextStyle(40)) : new Picture(Plain) { Color = Color.Hex((uint)(0x3A5B71 * i)) },
            })
            .ToArray();
        // The first eight nodes sit behind a mask, so their changes must also be clipped to the
        // box.
        var box = new Stagenode("Box", Rect.Around(0, 200, 300, 300)) { new Mask(), nodes[..8] };
        host.Stage.Scenes.Show("Test", [box, .. nodes[8..]]);

        using var surface = SKSurface.Create(new SKImageInfo(540, 960));
        using var renderer = new Renderer();
        for (var frame = 0; frame < 80; frame++)
        {
            // Some frames change a lot, others hardly anything.
            for (var change = frame % 7 == 0 ? 40 : frame % 3; change > 0; change--)
            {
                var node = nodes[random.Next(nodes.Length)];
                switch (random.Next(5))
                {
                    case 0: node.Active = !node.Active; break;
                    case 1: node.Rotation += 30; break;
                    case 2: node.Order = random.Next(3); break;
                    // Takes the values 3 and 4, so moves are twice as likely as the other changes.
                    // The range reaches a little beyond the window, so nodes also cross its edges.
                    default: node.AnchoredPosition = new(random.Next(-600, 600), random.Next(-1000, 1000)); break;
                }
            }
            if (frame == 50) box.AnchoredPosition += new Vector2(31, 0);
            host.Step();
            host.Stage.Draw();
            renderer.Render(surface, host.Stage.Drawing);

            using var freshSurface = SKSurface.Create(new SKImageInfo(540, 960));
            using var freshRenderer = new Renderer();
            freshRenderer.Render(freshSurface, host.Stage.Drawing);
            // Allow small differences. Images tinted in advance are rounded differently from those tinted while drawing, and so are antialiased edges.
            Assert.InRange(Pixels(freshSurface).Zip(Pixels(surface), static (a, b) => Math.Abs(a - b)).Max(), 0, 32);
            // Renders an unchanged list once more. The next frame must still come out right when
            // its predecessor was drawn twice.
            renderer.Render(surface, host.Stage.Drawing);
        }
    }

    /// <summary>
    /// Both screenshots come from the same surface. The red one is only read after the blue picture
    /// was drawn over it, so it must not share pixels that change later.
    /// </summary>
    [Fact]
    public void A_screenshot_keeps_its_content_when_the_window_changes()
    {
        using var host = new HeadlessHost();
        var wall = new Picture(Plain) { Color = Color.Hex(0xFF0000) };
        host.Stage.Scenes.Show("Test", new Stagenode("Wall") { wall }.Fill());
        using var surface = SKSurface.Create(new SKImageInfo(540, 960));
        using var renderer = new Renderer();
        using var red = TakeScreenshot();
        wall.Color = Color.Hex(0x0000FF);
        using var blue = TakeScreenshot();
        Assert.Equal([SKColors.Red, SKColors.Blue], new[] { red, blue }.Select(static image => image.PeekPixels().GetPixelColor(270, 480)));

        SKImage TakeScreenshot()
        {
            host.Step();
            host.Stage.Draw();
            renderer.Render(surface, host.Stage.Drawing);
            return surface.Snapshot();
        }
    }

    [Fact]
    public void A_window_is_sharp_again_shortly_after_resizing()
    {
        using var host = new HeadlessHost();
        using var referenceHost = new HeadlessHost(700, 1000);
        foreach (var stage in new[] { host.Stage, referenceHost.Stage })
            stage.Scenes.Show("Test", new Stagenode("Box", Rect.Around(3, 5, 333, 77)) { new Picture(Plain), new Label("sharp", new TextStyle(40)) });
        // Paints the images for the first window size, so that there is something to reuse while
        // resizing.
        host.Picture().Dispose();

        host.Stage.View.Follow(600, 1000);
        host.Step();
        host.Stage.View.Follow(700, 1000);
        host.Step();
        // Shows that resizing really takes a blurry shortcut at first. Without this check, the
        // last assertion would also hold if everything were painted anew at once.
        Assert.NotEqual(Pixels(referenceHost), Pixels(host));
        host.Run(.3f);
        Assert.Equal(Pixels(referenceHost), Pixels(host));
    }

    [Fact]
    public void Backdrops_are_only_painted_again_after_resizing()
    {
        var paintedCount = 0;
        using var host = new HeadlessHost(900, 600);
        // The sprite draws nothing and only counts how often it is painted.
        var backdrop = new Stagenode("Sky") { new FillsWindow(), new Picture(new Sprite((_, _) => paintedCount++)) };
        host.Stage.Scenes.Show("Test", backdrop);
        host.Step();
        host.Picture().Dispose();

        for (var width = 910; width <= 1000; width += 10)
        {
            host.Stage.View.Follow(width, 600);
            host.Step();
            host.Picture().Dispose();
            // While the width changes, the backdrop covers the window by its scale, so size and
            // scale only match the window when multiplied. After the pause below, the size is
            // right by itself and the scale is back to one.
            Assert.Equal(host.Stage.View.Visible.Width, backdrop.Size.X * backdrop.Scale.X, tolerance: .1f);
        }
        Assert.Equal(1, paintedCount);

        host.Run(.3f);
        host.Picture().Dispose();
        Assert.Equal(2, paintedCount);
        Assert.Equal(Vector2.One, backdrop.Scale);
    }

    private static byte[] Pixels(HeadlessHost host)
    {
        using var bitmap = SKBitmap.FromImage(host.Picture());
        return bitmap.Bytes;
    }

    private static byte[] Pixels(SKSurface surface)
    {
        using var bitmap = SKBitmap.FromImage(surface.Snapshot());
        return bitmap.Bytes;
    }

    /// <summary>
    /// Reads the pixel in place, without a snapshot. In the test that uses it, only the wall
    /// reaches this corner; the strips and the mover stay nearer to the middle.
    /// </summary>
    private static SKColor Corner(SKSurface surface)
    {
        using var pixels = surface.PeekPixels();
        return pixels.GetPixelColor(0, 0);
    }

    /// <summary>
    /// Only meaningful for a host of the default size, since the position is fixed at half of 540
    /// by 960.
    /// </summary>
    private static SKColor Middle(HeadlessHost host)
    {
        using var bitmap = SKBitmap.FromImage(host.Picture());
        return bitmap.GetPixel(270, 480);
    }
}
