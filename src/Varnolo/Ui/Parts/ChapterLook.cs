using Stagix;
using Varnolo.Art;

namespace Varnolo.Ui.Parts;

/// <summary>The icon and the description of a chapter's special rules.</summary>
internal sealed record ChapterLook(Sprite Icon, CombinedText Rule)
{
    /// <summary>All special rules. The keys are the phrases that name them.</summary>
    public static readonly Dictionary<string, ChapterLook> All = new()
    {
        ["chapter.no-captures"] = new(MenuIcons.Shield, Phrases.ChapterNoCapturesText),
        ["chapter.no-extra-moves"] = new(MenuIcons.OneStep, Phrases.ChapterNoExtraMovesText),
        ["chapter.sprint"] = new(MenuIcons.Finish, Phrases.ChapterSprintText),
        ["chapter.short-turns"] = new(MenuIcons.Clock, Phrases.ChapterShortTurnsText),
        ["chapter.masters"] = new(MenuIcons.Crown, Phrases.ChapterMastersText),
    };
}
