using Varnolo.Art.Avatars;
using Varnolo.Core.Services;
using Varnolo.Match.Session;
using Varnolo.Match.Session.Flow;
using Varnolo.Players;
using Varnolo.Players.Profiles;
using Varnolo.Players.SaveGame;
using Varnolo.Tracking;
using Varnolo.Ui.Navigation;

namespace Varnolo.Ui.Match.PreMatch;

/// <summary>The contents of the popup before a match.</summary>
/// <param name="Opponent">Null if the opponent isn't known yet.</param>
/// <param name="Play">What the play button does.</param>
internal sealed record PreMatchDisplay(CombinedText Title, int Level, CharacterProfile? Opponent, Action Play);

/// <summary>Decides whether the player can prepare for a level first, and what the popup for that shows.</summary>
internal sealed partial class PreMatchService() : BaseService(autoInitialize: true), IPreMatchService
{
    /// <summary>In earlier levels there is nothing to choose.</summary>
    private const int FirstLevel = 5;

    [Injected] private partial UIService UIService { get; }
    [Injected] private partial GameEvent GameEvent { get; }
    [Injected] private partial CharacterManager CharacterManager { get; }

    private Action? _onBossDisplayed, _onNodeDisplayed;

    /// <summary>Null until the player reaches the first level with the popup.</summary>
    public PreMatchDisplay? ActiveDisplay { get; set; }

    public bool CanShowPreMatchPopup(int level) => level >= FirstLevel && CharacterManager.Player.Loadout.HasBoostOrPerk;

    public void DetermineActiveDisplay(CharacterProfile opponent, int level) =>
        ActiveDisplay = new(
            opponent is MainCharacterProfile boss ? Cast.NameOf(boss.ChallengerName) : Phrases.MatchLevel(level),
            level,
            opponent,
            () => GameEvent.ChallengeCharacter(opponent));

    public void RegisterMainChallengeDisplay(Action onDisplayPopup) => _onBossDisplayed += onDisplayPopup;
    public void DeregisterMainChallengeDisplay(Action onDisplayPopup) => _onBossDisplayed -= onDisplayPopup;
    public void RegisterNodeChallengeDisplay(Action onDisplayPopup) => _onNodeDisplayed += onDisplayPopup;
    public void DeregisterNodeChallengeDisplay(Action onDisplayPopup) => _onNodeDisplayed -= onDisplayPopup;

    public void ClosePopups() => UIService.GoBackPopup();

    internal void NotifyDisplayed() => (ActiveDisplay?.Opponent is MainCharacterProfile ? _onBossDisplayed : _onNodeDisplayed)?.Invoke();

    protected override Task OnInitialize() => Task.CompletedTask;
}
