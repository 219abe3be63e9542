using Stagix;

namespace Varnolo.Ui.Popups;

/// <summary>The popups of this room, for the main scene.</summary>
public static class PopupsViews
{
    public static IEnumerable<Stagenode> Build() => [new SettingsPopup(), new ExitAppPopup(), new HowToPlayPopup()];
}
