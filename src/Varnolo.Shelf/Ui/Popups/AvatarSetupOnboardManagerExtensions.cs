namespace Varnolo.Ui.Popups;

public static class AvatarSetupOnboardManagerExtensions
{
    /// <summary>Does the same as choosing a face, because players choose a face instead of a gender in this popup.</summary>
    public static void OnGenderSelected(this AvatarSetupOnboardManager popup) => popup.OnFaceSelected();
}
