/*
 * Registers for saga games from Start until OnDestroy. A game's start writes the opponent's level
 * into the label and opens the popup around it, and its end hides the popup.
 */
using Stagix;
using Varnolo.Art;
using Varnolo.Core.Services;
using Varnolo.Match.Session;
using Varnolo.Match.Session.Games;
using Varnolo.Players.Profiles;
using Varnolo.Ui.Toolkit.Pages;

namespace Varnolo.LegacyBoard;

/// <summary>Shows the opponent's level during matches that belong to the map.</summary>
internal sealed partial class LevelDisplay : StageletServiceReceiver, GameModeManager.GameModeListener
{
    private readonly Label _levelText = new(Typography.Caption with { Size = 25, LetterSpacing = 0 }) { Fit = TextFit.Shrink };

    [Injected] private partial GameModeManager GameModeManager { get; }

    /// <summary>
    /// The PopupBook shares a node with this component, because the start and end handlers look it
    /// up there.
    /// </summary>
    public Stagenode Build() => new("Level", Grid.Box(932, 446, 108, 32))
    {
        new PopupBook(),
        this,
        new Stagenode("Popup") { new Page(), _levelText }.Fill(),
    };

    public void OnGameModeStart(GameMode gameMode, GameParameters parameters)
    {
        // Another mode, a missing opponent or a profile of another type gives null here, so no
        // popup opens.
        if ((gameMode as Duel)?.Opponent?.Profile is not CharacterProfile opponent) return;
        _levelText.Phrase = Phrases.CardLock(opponent.Level);
        Node.Get<PopupBook>()?.Popup();
    }

    public void OnGameModeEnd(GameMode gameMode, GameResults results) => Node.Get<PopupBook>()?.Hide();

    protected override void Start() => GameModeManager.AddGameModeListener(this, GameType.Saga);

    /// <summary>
    /// Pairs with Start, so that the manager doesn't keep notifying a destroyed component.
    /// </summary>
    protected override void OnDestroy() => GameModeManager.RemoveGameModeListener(this);
}
