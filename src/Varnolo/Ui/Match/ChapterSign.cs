using Stagix;
using Varnolo.Core.Services;
using Varnolo.Match.Session.Games;
using Varnolo.Match.Session.Levels;
using Varnolo.Ui.Parts;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Match;

/// <summary>An icon beside the board while the level has the special rules of its chapter. Tapping it shows the rules.</summary>
internal sealed partial class ChapterSign(Func<Stagenode> findScreen) : StageletServiceReceiver
{
    private string? _shownChapter;

    [Injected] private partial GameModeManager? GameModeManager { get; }
    [Injected] private partial ILevelsConfigProvider Levels { get; }

    /// <summary>Checks the chapter every frame, because the menu may appear before the match starts.</summary>
    protected override void Update()
    {
        var chapter = GameModeManager is { IsInGame: true, CurrentLevel: { } level } ? Levels.GetLevelConfig(level).Chapter : null;
        if (chapter == _shownChapter) return;
        _shownChapter = chapter;
        foreach (var child in Node.Children.ToArray()) child.Destroy();
        if (chapter == null || !ChapterLook.All.TryGetValue(chapter, out var look)) return;
        var button = new RoundButton(look.Icon, () => Notice.Show(findScreen(), look.Rule, look.Icon, top: BoardPose.Current.NoticeTop));
        Node.Add(button.In(Rect.Around(default, Node.Size)));
    }
}
