using Stagix;

namespace Gallery;

/// <summary>One screen or widget with sample state, shown alone.</summary>
/// <param name="Seconds">How long it runs before its picture is taken.</param>
sealed record Entry(string Name, string About, Func<IEnumerable<Stagenode>> Build, float Seconds = 0)
{
    public static readonly Entry[] All =
    [
        .. BoardEntries.All,
        .. ArtEntries.All,
        .. RewardEntries.All,
        .. PopupEntries.All,
        .. TextEntries.All,
        .. WidgetEntries.All,
        .. ToolkitEntries.All,
        .. ScreenEntries.All,
        .. MapEntries.All,
        .. ResultEntries.All,
        .. ControlEntries.All,
        .. MotionEntries.All,
        .. MatchEntries.All,
        .. GameEntries.All,
        .. SoundEntries.All,
        .. StartEntries.All,
        .. MomentEntries.All,
    ];

    /// <summary>The window, in pixels.</summary>
    public (int Width, int Height) Window { get; init; } = (1080, 1920);

    /// <summary>What a player does before the picture is taken.</summary>
    public Action<HeadlessHost>? Play { get; init; }

    public void Show(Stage stage) => stage.Scenes.Show(Name, Build());

    /// <summary>Runs it without a window up to its moment.</summary>
    /// <param name="scale">How large it is painted.</param>
    public HeadlessHost Open(float scale = 1)
    {
        var host = new HeadlessHost((int)(Window.Width * scale), (int)(Window.Height * scale));
        Show(host.Stage);
        host.Step(2);
        Play?.Invoke(host);
        host.Run(Seconds);
        return host;
    }
}
