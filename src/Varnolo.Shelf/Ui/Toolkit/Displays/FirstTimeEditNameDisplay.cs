using Stagix;

namespace Varnolo.Ui.Toolkit.Displays;

/// <summary>Opens the panel for the player's name as soon as it starts. Belongs in a scene that only new players see.</summary>
internal sealed class FirstTimeEditNameDisplay(Stagenode panel) : Stagelet
{
    protected override void Start() => panel.Active = true;
}
