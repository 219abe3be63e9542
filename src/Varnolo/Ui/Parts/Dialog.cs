using Stagix;
using Varnolo.Art;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Parts;

/// <summary>A panel in front of all menus and popups that waits for the player's answer.</summary>
internal static class Dialog
{
    /// <summary>The drawing order of dialogs. Only the question before the game closes and the testers' tools are in front of them.</summary>
    public const int Layer = int.MaxValue - 2;

    public static bool IsOpen => FindOpen().Any();

    /// <param name="escape">The answer if the player presses Escape.</param>
    /// <param name="build">Builds the panel, which must pass the answer to the given callback.</param>
    /// <param name="isHarmless">Whether a tap that the player doesn't mean costs nothing. If so, all taps count as soon as the panel has appeared.</param>
    public static Task<T> Ask<T>(T escape, Func<Action<T>, PopupFrame> build, bool isHarmless = false)
    {
        var answer = new TaskCompletionSource<T>(TaskCreationOptions.RunContinuationsAsynchronously);
        var motion = new ClipPlayer(Motions.Popup);
        var group = new Group { Alpha = 0, Interactable = false };
        var screen = new Stagenode("Dialog") { new Curtain { Raised = Show } }.Fill();
        var content = new Stagenode("Content") { group, motion, (Stagenode)build(Close) };
        screen.Order = Layer;
        content.SnapsToPixels = true;
        screen.Add(new BackHandler(() => Close(escape)));
        screen.Add(new Stagenode("Shade") { new FillsWindow(), new Picture(SlabArt.Shade) { CatchesInput = true } });
        screen.Add(content);
        Stage.Current.Scenes.Persistent.Add(screen);
        return answer.Task;

        void Show() => motion.Play(ended: _ =>
        {
            group.Interactable = true;
            if (!isHarmless) TapCatcher.Cover(group.Node);
        });

        void Close(T result)
        {
            if (!answer.TrySetResult(result)) return;
            screen.Destroy();
            // Players tap through a harmless message without thinking of what is behind it.
            TapCatcher.Cover(isSurprise: isHarmless);
        }
    }

    /// <summary>Closes all dialogs as if the player had pressed Escape.</summary>
    public static void CloseAll()
    {
        foreach (var dialog in FindOpen().ToArray()) dialog.GoBack();
    }

    private static IEnumerable<BackHandler> FindOpen() =>
        Stage.Current.Scenes.Persistent.Roots.Select(static node => node.Get<BackHandler>()).OfType<BackHandler>();

    internal sealed class BackHandler(Action close) : Stagelet, IBackTarget
    {
        public bool GoBack()
        {
            close();
            return true;
        }
    }
}
