using Stagix;
using Varnolo.Art;
using Varnolo.Core.Services;
using Varnolo.Match.Session.Games;

namespace Varnolo.Ui.Match;

/// <summary>Shows the number of the current level, or nothing if the match isn't a level.</summary>
internal sealed partial class MatchLevelDisplay : StageletServiceReceiver
{
    private readonly Label _levelText = new(Typography.Caption with { LetterSpacing = 0 }) { Fit = TextFit.Shrink };

    /// <summary>Whether something covers the number.</summary>
    public required Func<bool> IsCovered { get; init; }

    [Injected] private partial GameModeManager? GameModeManager { get; }

    protected override void Awake()
    {
        base.Awake();
        Node.Add(_levelText);
    }

    protected override void OnEnable()
    {
        _levelText.Phrase = null;
        Update();
    }

    /// <summary>Checks the level every frame, because the menu may appear before the match starts, while the player reads what's new.</summary>
    protected override void Update()
    {
        _levelText.Enabled = !IsCovered();
        if (_levelText.Phrase == null && GameModeManager is { IsInGame: true, CurrentLevel: { } level })
            _levelText.Phrase = Phrases.BoardLevel(level);
    }
}
