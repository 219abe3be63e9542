namespace Varnolo.Ui.Popups;

public static class AvatarSetupOnboardManagerExtensions
{
    /// <inheritdoc cref="AvatarSetupOnboardManager.OnFaceSelected"/>
    public static void OnGenderSelected(this AvatarSetupOnboardManager popup) => popup.OnFaceSelected();
}
