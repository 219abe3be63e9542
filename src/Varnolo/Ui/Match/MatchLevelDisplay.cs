using Stagix;
using Varnolo.Art;
using Varnolo.Core.Services;
using Varnolo.Match.Session.Games;

namespace Varnolo.Ui.Match;

/// <summary>The number of the current level. Empty in a match that isn't a level.</summary>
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

    /// <summary>Waits for the match to start. The menu may appear earlier, while the player is still shown what is new.</summary>
    protected override void Update()
    {
        _levelText.Enabled = !IsCovered();
        if (_levelText.Phrase == null && GameModeManager is { IsInGame: true, CurrentLevel: { } level })
            _levelText.Phrase = Phrases.BoardLevel(level);
    }
}
