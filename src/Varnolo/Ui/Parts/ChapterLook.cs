using Stagix;
using Varnolo.Art;

namespace Varnolo.Ui.Parts;

/// <summary>The sign and the description of a chapter's special rules.</summary>
internal sealed record ChapterLook(Sprite Sign, CombinedText Rule)
{
    /// <summary>The keys are the phrases that name the rules. The usual rules have no sign.</summary>
    public static readonly Dictionary<string, ChapterLook> All = new()
    {
        ["chapter.no-captures"] = new(Signs.Shield, Phrases.ChapterNoCapturesText),
        ["chapter.no-extra-moves"] = new(Signs.OneStep, Phrases.ChapterNoExtraMovesText),
        ["chapter.sprint"] = new(Signs.Finish, Phrases.ChapterSprintText),
        ["chapter.short-turns"] = new(Signs.Clock, Phrases.ChapterShortTurnsText),
        ["chapter.masters"] = new(Signs.Crown, Phrases.ChapterMastersText),
    };
}
