using Stagix;
using Varnolo.Art;

namespace Varnolo.Ui.Widgets;

/// <summary>A popup that covers everything, whatever the game shows, until it has its answer.</summary>
public static class Overlay
{
    /// <param name="escape">The answer of who leaves by Escape.</param>
    /// <param name="build">Builds the popup around the way to answer.</param>
    public static Task<T> Ask<T>(T escape, Func<Action<T>, PopupFrame> build)
    {
        var (answer, motion) = (new TaskCompletionSource<T>(TaskCreationOptions.RunContinuationsAsynchronously), new ClipPlayer(Motions.Popup));
        var screen = new Stagenode("Overlay") { Order = int.MaxValue }.Fill();
        screen.Add(new Curtain { Raised = () => motion.Play() });
        screen.Add(new WayOut(() => Leave(escape)));
        screen.Add(new Stagenode("Shade") { new Picture(SlabArt.Shade) { CatchesInput = true } }.Fill());
        screen.Add(new Stagenode("Content") { new Group { Alpha = 0 }, motion, build(Leave) }.Fill());
        Stage.Current.Scenes.Persistent.Add(screen);
        return answer.Task;

        void Leave(T how)
        {
            if (answer.TrySetResult(how)) screen.Destroy();
        }
    }

    private sealed class WayOut(Action leave) : Stagelet, IBackTarget
    {
        public bool GoBack()
        {
            leave();
            return true;
        }
    }
}
