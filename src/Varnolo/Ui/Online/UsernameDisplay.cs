/*
 * Keeps one label in step with the profile's username. While enabled, the widget listens for
 * identity updates, and each one makes it read the name from the profile again.
 */
using System.Numerics;
using Stagix;
using Varnolo.Art;
using Varnolo.Match.Online.Identity;
using Varnolo.Players.Profiles;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Online;

/// <summary>Shows the player's name, and updates it when they change it.</summary>
internal sealed class UsernameDisplay(PlayerProfile player) : Widget, IdentityUpdatedListener
{
    private const string DefaultUsername = "Player";

    private readonly Label _name = new(Typography.Bold(FontSize.Title)) { Align = TextAlign.Left, Fit = TextFit.Shrink };

    public override Vector2 PreferredSize => new(600, 80);

    public void OnIdentityUpdated() => UpdateDisplay();

    /// <summary>
    /// A null or empty username shows the default instead. A name of only spaces counts as set and
    /// is shown as it is.
    /// </summary>
    public void UpdateDisplay() => _name.Phrase = CombinedText.Untranslated(string.IsNullOrEmpty(player.Username) ? DefaultUsername : player.Username);

    protected override void Build()
    {
        Node.Add(new Stagenode("Name") { _name }.Fill());
        Node.Add(new RtlLayout());
    }

    protected override void OnEnable()
    {
        MultiplayerManager.Instance?.Identity.AddIdentityUpdatedListener(this);
        // Changes made while the widget was disabled raised no call here, so the name must be read
        // again.
        UpdateDisplay();
    }

    protected override void OnDisable() => MultiplayerManager.Instance?.Identity.RemoveIdentityUpdatedListener(this);
}
