using System.Collections;
using System.Numerics;
using ImGuiNET;
using Stagix;
using Varnolo.Debug.Overlay;

namespace Varnolo.Debug.Essentials;

/// <summary>Draws something over the game. The action opens its own window if it needs one.</summary>
internal sealed class LooseWindow(Action draw) : IGuiWindow
{
    private bool _hasFailed;

    public bool IsOpen => !_hasFailed;
    public bool KeepsInput => false;
    public void Draw(Vector2 screen) => draw();
    public void OnFailed(Exception failure) => _hasFailed = true;
}

/// <summary>A small window that stays open until <see cref="Close"/> is called.</summary>
internal sealed class CTempWindow
{
    private const int FirstId = 2000;
    private const float UntilClosed = 0;

    private static int _nextId = FirstId;

    private readonly Run _run;

    internal CTempWindow(Rect place, string title, Action<CTempWindow> draw)
    {
        WinId = _nextId;
        _nextId++;
        Place = place;
        Title = title;
        _run = Run.OnGUI(UntilClosed, () => Draw(draw));
    }

    public Rect Place { get; private set; }
    public string Title { get; }
    public int WinId { get; }

    public void Close() => _run.Abort();

    private void Draw(Action<CTempWindow> draw)
    {
        ImGui.SetNextWindowPos(new(Place.XMin, Place.YMin), ImGuiCond.Once);
        ImGui.SetNextWindowSize(Place.Size, ImGuiCond.Once);
        ImGui.Begin($"{Title}###{WinId}", ImGuiWindowFlags.NoSavedSettings);
        draw(this);
        var position = ImGui.GetWindowPos();
        var size = ImGui.GetWindowSize();
        Place = new(position.X, position.Y, size.X, size.Y);
        ImGui.End();
    }
}

/// <summary>Draws with the overlay's GUI for a while.</summary>
internal static class RunWindows
{
    extension(Run)
    {
        /// <summary>Draws for a number of seconds or, if the duration is 0, until the work is aborted.</summary>
        public static Run OnGUI(float duration, Action draw) => Run.Begin(run => Show(run, duration, draw));

        /// <summary>Opens a small movable window.</summary>
        public static CTempWindow CreateGUIWindow(Rect place, string title, Action<CTempWindow> draw) => new(place, title, draw);
    }

    private static IEnumerator Show(Run run, float duration, Action draw)
    {
        using var window = Stage.Current.Scenes.FindFirst<GuiHost>()?.Add(new LooseWindow(draw));
        if (duration > 0)
        {
            yield return Wait.Seconds(duration);
            yield break;
        }
        while (!run.IsAborted) yield return null;
    }
}
