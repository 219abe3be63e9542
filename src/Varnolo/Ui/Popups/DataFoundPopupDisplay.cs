/*
 * Lets the player choose between two actions handed to Show, each behind a confirmation page. Show
 * stores both actions, starts the picture's download without waiting for it and displays the
 * popup, so a choice is possible before the picture arrives. The tap handlers only move between
 * the pages; the two confirm handlers go through Decide, which runs the stored action and closes.
 */
using SkiaSharp;
using Stagix;
using Varnolo.Core.Timing;
using Varnolo.Online.Net;
using Varnolo.Ui.Toolkit.Pages;
using Varnolo.Ui.Toolkit.Utilities;

namespace Varnolo.Ui.Popups;

/// <summary>Older progress was found: the player looks at a picture of it, and says which he goes on with.</summary>
public sealed class DataFoundPopupDisplay : PopupDisplay
{
    private const float SecondsToFadeIn = .5f;

    private static readonly Clip FadeIn = new(new ClipTrack(ClipProperty.Alpha, Curve.Between(0, 1, SecondsToFadeIn)));

    private readonly ClipPlayer _motion = new();
    private Action? _loadOldAction, _keepNewAction;

    public required Picture PreviewImage { get; init; }

    /// <summary>There until the picture has come.</summary>
    public required Stagenode LoadingEffect { get; init; }

    public required Page Request { get; init; }
    public required Page LoadOldConfirm { get; init; }
    public required Page KeepNewConfirm { get; init; }

    /// <param name="url">Of a picture of the older progress.</param>
    public void Show(string url, Action loadOld, Action keepNew)
    {
        (_loadOldAction, _keepNewAction) = (loadOld, keepNew);
        LoadImage(url);
        Display();
    }

    public void LoadImage(string url)
    {
        Print.Log($"Load image {url}");
        // The task isn't awaited, so a failure to download or decode only reaches this handler and
        // doesn't keep the popup from opening.
        LoadPreview(url).LogFailure($"[{nameof(DataFoundPopupDisplay)}] There is no preview");
    }

    public void OnTapLoadOld() => LoadOldConfirm.GoTo();

    public void OnTapKeepNew() => KeepNewConfirm.GoTo();

    public void OnTapCancel() => Request.GoTo();

    public void OnTapConfirmOld() => Decide(_loadOldAction);

    public void OnTapConfirmNew() => Decide(_keepNewAction);

    protected override void Start()
    {
        PreviewImage.Node.Add(_motion);
        // The first pose has alpha 0, which hides the picture until LoadPreview fades it in.
        _motion.Pose(FadeIn);
    }

    private async Task LoadPreview(string url)
    {
        // SKImage returns null for data that it can't decode. Throwing turns that into a failure
        // like any other, and the steps below are skipped.
        var image = SKImage.FromEncodedData(await WebRequests.Download(url)) ?? throw new FormatException("That is no picture");
        // The sprite draws from this image each time, so the image must not be disposed while the
        // sprite is in use.
        PreviewImage.Sprite = new((canvas, area) => canvas.DrawImage(image, area, new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear))) { Size = new(image.Width, image.Height) };
        // On an inactive node the fade is skipped and its end pose set, so that the picture is at
        // full alpha when the node is shown.
        if (PreviewImage.Node.ActiveInTree) _motion.Play(FadeIn);
        else _motion.Pose(FadeIn, atEnd: true);
        LoadingEffect.Active = false;
    }

    private void Decide(Action? action)
    {
        // Without a prior call to Show the action is null, and the popup just closes.
        action?.Invoke();
        Close();
    }
}
