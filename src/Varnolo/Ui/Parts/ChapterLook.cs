using Stagix;
using Varnolo.Art;

namespace Varnolo.Ui.Parts;

/// <summary>The sign of a chapter's rules, and what is said of them.</summary>
internal sealed record ChapterLook(Sprite Sign, CombinedText Rule)
{
    /// <summary>By the phrase that names them. What is usual needs no sign.</summary>
    public static readonly Dictionary<string, ChapterLook> All = new()
    {
        ["chapter.no-captures"] = new(Signs.Shield, Phrases.ChapterNoCapturesText),
        ["chapter.no-extra-moves"] = new(Signs.OneStep, Phrases.ChapterNoExtraMovesText),
        ["chapter.sprint"] = new(Signs.Finish, Phrases.ChapterSprintText),
        ["chapter.short-turns"] = new(Signs.Clock, Phrases.ChapterShortTurnsText),
        ["chapter.masters"] = new(Signs.Crown, Phrases.ChapterMastersText),
    };
}
