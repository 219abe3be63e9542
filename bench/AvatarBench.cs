/*
 * Times four avatar scenarios and prints figures for each: faces that react, a change of clothes,
 * the wardrobe page of the running game, and a long list of faces. Each scenario opens its own
 * host, builds or navigates to its scene, and runs some unmeasured frames first, so that start-up
 * work stays out of the results. Measure then runs an action before each frame and returns the
 * sorted times, and Report depends on that order to pick its figures by position.
 */
using Stagix;
using Varnolo.Art;
using Varnolo.Art.Avatars;
using Varnolo.Avatars.Rig;
using Varnolo.Players;
using Varnolo.Players.Profiles;
using Varnolo.Ui.Menus.Wardrobe;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Widgets;
using Varnolo.Ui.Widgets.Touchables;
using static Gallery.RunningGame;

namespace Bench;

/// <summary>
/// Measures avatars at 1080 × 1920, rendered on the CPU. Two reacting faces must add less than 1 ms to a frame.
/// Changing clothes must take less than 16 ms, and a frame at most 8 ms while scrolling past a thousand different avatars.
/// </summary>
static class AvatarBench
{
    public static void Run()
    {
        React();
        Dress();
        Visit();
        Scroll();
    }

    private static void React()
    {
        using var painted = new PaintedHost(1080, 1920);
        AvatarFrame[] faces = [new(Palette.Player), new(Palette.Opponent)];
        painted.Host.Stage.Scenes.Show("Match", [
            new("Backdrop") { new FillsWindow(), new Picture(BackdropArt.Dusk) },
            faces[0].In(Rect.Around(-398, 816, 156, 156)),
            faces[1].In(Rect.Around(398, 816, 156, 156)),
        ]);
        for (var i = 0; i < faces.Length; i++) faces[i].Show(Cast.Bosses[i * 5].Outfit);
        // Warm up the JIT, because players get precompiled code.
        Measure(painted, 240, ReactEverySecond);
        // The warm-up starts its last reaction at frame 180 of 240, so with these 60 frames the
        // faces get 120 frames to settle before they are measured at rest.
        painted.Frames(60);
        var restTimes = Measure(painted, 60, static _ => { });
        var reactionTimes = Measure(painted, 240, ReactEverySecond);
        Report("two faces at rest", restTimes);
        Report("two faces react", reactionTimes);

        void ReactEverySecond(int frame)
        {
            // In a run of 240 frames, reactions start at frames 0, 60, 120 and 180. Both faces
            // start in the same frame, so their costs add up in one measurement.
            if (frame % 60 != 0) return;
            faces[0].Play(Expressions.Angry);
            faces[1].Play(Expressions.Taunt);
        }
    }

    private static void Dress()
    {
        using var painted = new PaintedHost(1080, 1920);
        var avatar = AvatarRig.Dress(Cast.You.Outfit);
        painted.Host.Stage.Scenes.Show("Style", [
            new("Backdrop") { new FillsWindow(), new Picture(BackdropArt.Dusk) },
            avatar.Node,
            new("Figure", Rect.Around(0, 300, 580, 580)) { new AvatarFigure { Avatar = avatar } },
        ]);
        painted.Frames(40);
        var pieces = AvatarPieces.All.Values.ToArray();
        // Each piece gets four frames: frame 8 puts on pieces[2], and the last frame, 4n - 1,
        // gives n - 1, which is still a valid index. Only a quarter of the frames change anything,
        // so the cost shows in the 99th percentile and the longest time rather than in the median.
        Report("putting something on", Measure(painted, pieces.Length * 4, frame =>
        {
            if (frame % 4 == 0) avatar.SetAvatarComponent(pieces[frame / 4]);
        }));
    }

    /// <summary>Measures the STYLE page in the real game: the first visit, opening its categories, and changing an item.</summary>
    private static void Visit()
    {
        using var painted = PaintedHost.OpenMap();
        var host = painted.Host;
        Get<CharacterManager>().Player.AddMigrationTag(PlayerProfile.HasFaceTag);
        painted.Frames(180);

        var ui = Get<UIService>();
        // Warm up the JIT, because players get precompiled code. The wardrobe's own menu runs the same code.
        foreach (var menu in (ReadOnlySpan<GameMenu>)[GameMenu.Customization, GameMenu.Saga])
        {
            ui.GoToMenu(menu);
            painted.Frames(150);
        }
        Report("first visit to STYLE", Measure(painted, 120, frame => { if (frame == 0) ui.GoToMenu(GameMenu.Collection); }));
        foreach (var kind in (ReadOnlySpan<string>)["Hats", "Clothes", "Hair"])
            Report($"  opening {kind}", Measure(painted, 60, frame => { if (frame == 0) Touch(kind); }));
        foreach (var piece in (ReadOnlySpan<string>)["hair_curls", "hair_long", "hair_afro"])
            Report($"  putting on {piece}", Measure(painted, 60, frame => { if (frame == 0) Touch(piece); }));

        painted.Skip(720);
        // Reading the counter here leaves out the 720 steps above. The 240 steps that follow are
        // four seconds at 60 per second.
        var drawnBefore = painted.Drawn;
        painted.Skip(240);
        Console.WriteLine($"  while idle, it draws {painted.Drawn - drawnBefore} frames in four seconds");

        // The search runs inside the measured frame. First throws if no touchable has this name,
        // so a renamed category or item stops the benchmark.
        void Touch(string name) =>
            host.Stage.Scenes.FindFirst<CustomizeDisplay>()!.Node.AllBelow<MenuTouchable>().First(touchable => touchable.Node.Name == name).Touch();
    }

    private static void Scroll()
    {
        using var painted = new PaintedHost(1080, 1920);
        var list = new ScrollList<Picture>(120, static () => new(), static (picture, index) => picture.Sprite = Faces.Of($"Somebody {index}", Palette.Opponent))
        {
            Count = 1000,
        };
        painted.Host.Stage.Scenes.Show("People", [list.In(Rect.Around(0, 0, 120, 1600))]);
        painted.Frames(40);
        var view = list.Node.GetBelow<ScrollView>()!;
        // 1000 × 132 units in 1500 frames are 88 per frame, or 5280 per second at 60 frames per
        // second; divided by 100, the velocity is 52.8. Setting it before each frame keeps the
        // speed from fading during the run.
        Report("a thousand people scroll by", Measure(painted, 1500, _ => view.Velocity = new(0, 1000 * 132f / 1500 * 60 / 100)));
    }

    /// <summary>
    /// Adds the thread time of the action to the time of the frame after it, so work done directly
    /// in the action counts too. The result is in ascending order and no longer tells which frame
    /// was slow.
    /// </summary>
    private static double[] Measure(PaintedHost painted, int frames, Action<int> beforeFrame)
    {
        var times = new double[frames];
        for (var i = 0; i < frames; i++)
        {
            var begun = ThreadTime.Milliseconds;
            beforeFrame(i);
            var actionTime = ThreadTime.Milliseconds - begun;
            times[i] = actionTime + painted.Frame();
        }
        return [.. times.Order()];
    }

    /// <summary>
    /// Expects sorted times and at least one of them. With 240 times, the 99th percentile is at
    /// index 237; with only 60 it is at index 59, the same as the longest.
    /// </summary>
    private static void Report(string label, double[] times) =>
        Console.WriteLine(
            $"{label}: median {times[times.Length / 2]:F2} ms, 99th percentile {times[times.Length * 99 / 100]:F2} ms, longest {times[^1]:F2} ms");
}
