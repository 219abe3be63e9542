using Stagix;
using Varnolo.Art;
using Varnolo.Core.Services;
using Varnolo.Match.Session.Games;
using Varnolo.Match.Session.Levels;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Match;

/// <summary>Stands beside the board while a level goes by the rules of its chapter. Who taps it reads them.</summary>
internal sealed partial class ChapterSign(Func<Stagenode> findScreen) : StageletServiceReceiver
{
    /// <summary>By the phrase that names them. What is usual needs no sign.</summary>
    internal static readonly Dictionary<string, (Sprite Sign, CombinedText Rule)> Chapters = new()
    {
        ["chapter.no-captures"] = (Signs.Shield, Phrases.ChapterNoCapturesText),
        ["chapter.no-extra-moves"] = (Signs.OneStep, Phrases.ChapterNoExtraMovesText),
        ["chapter.sprint"] = (Signs.Finish, Phrases.ChapterSprintText),
        ["chapter.short-turns"] = (Signs.Clock, Phrases.ChapterShortTurnsText),
        ["chapter.masters"] = (Signs.Crown, Phrases.ChapterMastersText),
    };

    private string? _shown;

    [Injected] private partial GameModeManager? GameModeManager { get; }
    [Injected] private partial ILevelsConfigProvider Levels { get; }

    /// <summary>The menu may come before its match.</summary>
    protected override void Update()
    {
        var chapter = GameModeManager is { IsInGame: true, CurrentLevel: { } level } ? Levels.GetLevelConfig(level).Chapter : null;
        if (chapter == _shown) return;
        _shown = chapter;
        foreach (var last in Node.Children.ToArray()) last.Destroy();
        if (chapter != null && Chapters.TryGetValue(chapter, out var look))
            Node.Add(new RoundButton(look.Sign, () => Notice.Show(findScreen(), look.Rule, look.Sign)).In(Rect.Around(default, Node.Size)));
    }
}
