using Stagix;
using Varnolo.Art;
using Varnolo.Settings;
using Varnolo.Ui.Widgets;

namespace Varnolo.App.Startup;

/// <summary>The first picture of the game: its name, how far the start is, and the version.</summary>
public sealed class LoadingScreen : Stagelet
{
    private const int Steps = 1000;

    private readonly ProgressBar _bar = new(Steps) { Text = "" };
    private readonly LoadingDisplay _display = new();

    /// <summary>From 0 to 1.</summary>
    public float Progress
    {
        get;
        set
        {
            field = value;
            _bar.Value = (int)(value * Steps);
        }
    }

    protected override void Awake()
    {
        Node.Add(Grid.At("Name", Grid.Margin, 560, 1080 - 2 * Grid.Margin, 200, new Label("VARNOLO", Words.Bold(Words.Prize)) { Fit = TextFit.Shrink }));
        Node.Add(_bar.At(190, 1480, 700, 56));
        Node.Add(Grid.At("Version", Grid.Margin, 1820, 1080 - 2 * Grid.Margin, 48, _display.GameVersion, _display));
    }
}

/// <summary>Writes the version under the loading picture.</summary>
public sealed class LoadingDisplay : Stagelet
{
    public Label GameVersion { get; } = new("", Words.Caption);

    protected override void Start() => GameVersion.Text = BuildInfo.ApplicationVersion;
}
