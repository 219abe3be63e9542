/*
 * Remembers which of two panels is visible, so that OnTurn can tell a change of side from another
 * turn for the same side.
 */
using Stagix;
using Varnolo.Art;
using Varnolo.Boards;
using Varnolo.Ui.Widgets;

namespace Varnolo.LegacyBoard.Displays;

/// <summary>Shows a panel for the player whose turn it is. On an extra turn, the panel bounces.</summary>
internal sealed class TurnDisplay : Stagelet
{
    private readonly Stagenode _yourTurn = BoardScene.BuildTurnPanel(Phrases.BoardYourTurn, -372, ColorScheme.Player),
        _opponentTurn = BoardScene.BuildTurnPanel(Phrases.BoardTheirTurn, 372, ColorScheme.Opponent);
    /// <summary>
    /// Null while both panels are hidden, so the first turn after Hide shows its panel without a
    /// bounce.
    /// </summary>
    private Stagenode? _visiblePanel;

    public Stagenode Build() => new("Turn") { this, _yourTurn, _opponentTurn };

    public void OnTurn(bool isPlayersTurn)
    {
        var panel = isPlayersTurn ? _yourTurn : _opponentTurn;
        // For example, OnTurn(true) twice in a row shows the player's panel, then bounces it.
        if (panel == _visiblePanel) panel.Get<ClipPlayer>()!.Play(Motions.Bump);
        else Show(panel);
    }

    public void Hide() => Show(null);

    protected override void Awake() => Hide();

    private void Show(Stagenode? panel)
    {
        _visiblePanel = panel;
        // Null equals neither panel, so it switches both off.
        _yourTurn.Active = panel == _yourTurn;
        _opponentTurn.Active = panel == _opponentTurn;
    }
}
