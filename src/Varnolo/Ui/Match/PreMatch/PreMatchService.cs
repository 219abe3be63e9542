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
/// <param name="Level">The number of the level, or 0 before an online match.</param>
/// <param name="Opponent">The opponent, or null if they aren't known yet.</param>
/// <param name="Play">Called when the player presses the play button.</param>
internal sealed record PreMatchDisplay(CombinedText Title, int Level, CharacterProfile? Opponent, Action Play);

/// <summary>Decides whether to show a popup before a level, and what it contains.</summary>
internal sealed partial class PreMatchService() : BaseService(autoInitialize: true), IPreMatchService
{
    /// <summary>The first level with the popup. In earlier levels, the player has nothing to choose.</summary>
    private const int FirstLevel = 5;

    [Injected] private partial UIService UIService { get; }
    [Injected] private partial GameEvent GameEvent { get; }
    [Injected] private partial CharacterManager CharacterManager { get; }

    public event Action? BossShown;
    public event Action? OrdinaryOpponentShown;

    /// <summary>The contents of the pre-match popup. Null until it is first opened.</summary>
    public PreMatchDisplay? ActiveDisplay { get; set; }

    public bool CanShowPreMatchPopup(int level) => level >= FirstLevel && CharacterManager.Player.Loadout.HasBoostOrPerk;

    public void Prepare(CharacterProfile opponent, int level) =>
        ActiveDisplay = new PreMatchDisplay(
            Title: opponent is MainCharacterProfile boss ? Cast.NameOf(boss.ChallengerName) : Phrases.MatchLevel(level),
            level,
            opponent,
            Play: () => GameEvent.ChallengeCharacter(opponent));

    public void ClosePopups() => UIService.GoBackPopup();

    internal void NotifyDisplayed()
    {
        if (ActiveDisplay?.Opponent is MainCharacterProfile) BossShown?.Invoke();
        else OrdinaryOpponentShown?.Invoke();
    }

    protected override Task OnInitialize() => Task.CompletedTask;
}
