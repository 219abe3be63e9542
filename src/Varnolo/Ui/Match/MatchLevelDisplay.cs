using Stagix;
using Varnolo.Art;
using Varnolo.Core.Services;
using Varnolo.Match.Engine;
using Varnolo.Match.Session;
using Varnolo.Match.Session.Games;

namespace Varnolo.Ui.Match;

/// <summary>Which level is played; nothing in a match that is none.</summary>
public sealed partial class MatchLevelDisplay : StageletServiceReceiver
{
    private readonly Label _levelText = new(Words.Caption with { Size = 25, LetterSpacing = 0 }) { Fit = TextFit.Shrink };

    [Injected] private partial GameModeManager? GameModeManager { get; }

    protected override void Awake()
    {
        base.Awake();
        Node.Add(_levelText);
    }

    // The menu comes with each match. The older board says it by itself.
    protected override void OnEnable() =>
        _levelText.Says = GameModeManager is { CurrentGameMode: null, CurrentLevel: { } level } ? Phrases.CardLock(level) : null;
}
