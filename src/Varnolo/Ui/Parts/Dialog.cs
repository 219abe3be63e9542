using Stagix;
using Varnolo.Art;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Parts;

/// <summary>A panel over everything else, that is gone with the player's answer. It needs no screen to stand in.</summary>
internal static class Dialog
{
    /// <summary>Above it lie only the question before the game closes, and what testers open, since it takes all taps.</summary>
    public const int Layer = int.MaxValue - 2;

    public static bool IsOpen => FindOpen().Any();

    /// <param name="escape">The answer of who leaves by Escape.</param>
    /// <param name="build">Makes the panel; what it is given takes the answer.</param>
    public static Task<T> Ask<T>(T escape, Func<Action<T>, PopupFrame> build)
    {
        var answer = new TaskCompletionSource<T>(TaskCreationOptions.RunContinuationsAsynchronously);
        var motion = new ClipPlayer(Motions.Popup);
        var screen = new Stagenode("Dialog") { new Curtain { Raised = () => motion.Play() } }.Fill();
        var content = new Stagenode("Content") { new Group { Alpha = 0 }, motion, (Stagenode)build(Leave) };
        screen.Order = Layer;
        content.GlidesOnPixels = true;
        screen.Add(new WayOut(() => Leave(escape)));
        screen.Add(new Stagenode("Shade") { new FillsWindow(), new Picture(SlabArt.Shade) { CatchesInput = true } });
        screen.Add(content);
        Stage.Current.Scenes.Persistent.Add(screen);
        return answer.Task;

        void Leave(T how)
        {
            if (answer.TrySetResult(how)) screen.Destroy();
        }
    }

    /// <summary>As Escape does, for what cannot wait for the player.</summary>
    public static void LeaveAll()
    {
        foreach (var open in FindOpen().ToArray()) open.GoBack();
    }

    private static IEnumerable<WayOut> FindOpen() => Stage.Current.Scenes.Persistent.Roots.Select(static node => node.Get<WayOut>()).OfType<WayOut>();

    internal sealed class WayOut(Action leave) : Stagelet, IBackTarget
    {
        public bool GoBack()
        {
            leave();
            return true;
        }
    }
}
