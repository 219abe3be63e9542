using Stagix;
using Varnolo.Languages;
using Varnolo.Online;

namespace Gallery;

/// <summary>One screen or widget with sample data, shown on its own.</summary>
/// <param name="Seconds">How long it runs before its picture is taken.</param>
sealed record Entry(string Name, string About, Func<IEnumerable<Stagenode>> Build, float Seconds = 0)
{
    public static readonly Entry[] All =
    [
        .. BoardEntries.All,
        .. Samples(ArtEntries.All),
        .. Samples(AvatarEntries.All),
        .. Samples(RewardEntries.All),
        .. PopupEntries.All,
        .. Samples(TextEntries.All),
        .. Samples(PhraseEntries.All),
        .. Samples(WidgetEntries.All),
        .. Samples(ToolkitEntries.All),
        .. Samples(ScreenEntries.All),
        .. MapEntries.All,
        .. ResultEntries.All,
        .. EventEntries.All,
        .. Samples(ControlEntries.All),
        .. Samples(MotionEntries.All),
        .. MatchEntries.All,
        .. GameEntries.All,
        .. LessonEntries.All,
        .. OlderBoardEntries.All,
        .. Samples(OlderDisplayEntries.All),
        .. OnlineEntries.All,
        .. Samples(SoundEntries.All),
        .. StartEntries.All,
        .. Samples(MomentEntries.All),
    ];

    /// <summary>The size of the window, in pixels.</summary>
    public (int Width, int Height) Window { get; init; } = (1080, 1920);

    /// <summary>Overrides the window size of every entry, unless it is null.</summary>
    public static (int Width, int Height)? WindowOverride { get; set; }

    /// <summary>Simulates what a player does before the picture is taken.</summary>
    public Action<HeadlessHost>? Play { get; init; }

    /// <summary>Whether the entry has its own sample texts, which aren't translated.</summary>
    public bool IsSample { get; init; }

    /// <summary>The language in which the entry is shown, or null for the current one.</summary>
    public Language? Language { get; init; }

    private static IEnumerable<Entry> Samples(Entry[] entries) => entries.Select(static entry => entry with { IsSample = true });

    public void Show(Stage stage) => stage.Scenes.Show(Name, Build());

    /// <summary>Runs the entry without a window up to the moment of its picture.</summary>
    /// <param name="scale">The scale at which it is painted.</param>
    public HeadlessHost Open(float scale = 1)
    {
        if (Language != null) Translator.SetLanguage(Locale.Find(Language.LanguageCode)!, Language);
        // The previous entry may have changed the options.
        OnlineOptions.Current = new();
        var (width, height) = WindowOverride ?? Window;
        var host = new HeadlessHost((int)(width * scale), (int)(height * scale));
        Show(host.Stage);
        host.Step(2);
        // Run this in the stage's context, like a player's taps, so that code after an await continues on its thread.
        var previousContext = SynchronizationContext.Current;
        SynchronizationContext.SetSynchronizationContext(host.Stage.MainThread);
        try
        {
            Play?.Invoke(host);
        }
        finally
        {
            SynchronizationContext.SetSynchronizationContext(previousContext);
        }
        host.Run(Seconds);
        return host;
    }
}
