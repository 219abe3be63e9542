/*
 * Asks the player to choose between two states of progress, and to confirm the choice on a second
 * page before anything happens. Show stores one action for each choice, starts the download of the
 * preview and opens the popup without waiting for it. The buttons turn the book from the request
 * page to one of two confirmation pages, where cancelling leads back and continuing runs the
 * stored action and closes the popup.
 */
using SkiaSharp;
using Stagix;
using Varnolo.Art;
using Varnolo.Core.Timing;
using Varnolo.Online.Net;
using Varnolo.Ui.Toolkit.Pages;
using Varnolo.Ui.Toolkit.Utilities;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Popups;

/// <summary>
/// Shown when older progress has been found. The player sees a picture of it and chooses which progress to continue with.
/// </summary>
internal sealed class DataFoundPopupDisplay : PopupDisplay
{
    private const float SecondsToFadeIn = .5f;

    private static readonly Clip FadeIn = new(new ClipTrack(ClipProperty.Alpha, Curve.Between(0, 1, SecondsToFadeIn)));

    private readonly ClipPlayer _motion = new();
    private readonly Picture _previewImage = new();
    private readonly Page _request = new(), _loadOldConfirm = new(), _keepNewConfirm = new();

    /// <summary>Visible until the picture has loaded.</summary>
    private readonly Stagenode _loadingEffect = new("Loading", Rect.Around(0, 0, 288, 100)) { new WaitingStones() };

    /// <summary>
    /// Set by Show and run by Decide, so they are null until the popup has been shown once.
    /// </summary>
    private Action? _loadOldAction, _keepNewAction;

    public Stagenode Build() => this.Bind(new Stagenode("Pages")
    {
        new Book { DefaultPage = _request },
        BuildPage(_request, new PopupFrame(Phrases.DataFoundTitle)
        {
            Body =
            [
                new Paragraph(Phrases.DataFoundText),
                new Stagenode("Preview", Rect.Around(0, 0, PopupFrame.ContentWidth, 320))
                {
                    new Picture(SlabArt.Socket),
                    _loadingEffect,
                    new Stagenode("Picture") { _previewImage, _motion }.Fill(16),
                },
            ],
            Second = new SideButton(Phrases.DataFoundOlder, OnTapLoadOld),
            Main = new MainButton(Phrases.DataFoundNewer, OnTapKeepNew),
        }),
        BuildConfirmation(_loadOldConfirm, Phrases.DataFoundOlder, Phrases.DataFoundLoadOlder, OnTapConfirmOld),
        BuildConfirmation(_keepNewConfirm, Phrases.DataFoundNewer, Phrases.DataFoundKeepNewer, OnTapConfirmNew),
    }.Fill());

    /// <param name="url">The address of a picture of the older progress.</param>
    public void Show(string url, Action loadOld, Action keepNew)
    {
        _loadOldAction = loadOld;
        _keepNewAction = keepNew;
        LoadImage(url);
        Display();
    }

    public void LoadImage(string url)
    {
        Print.Log($"Load image {url}");
        // Not awaited, so the popup can open while the picture is still loading. If the download
        // or decoding fails, the failure is only logged: the loading effect stays, and the player
        // can still choose.
        LoadPreview(url).LogFailure($"[{nameof(DataFoundPopupDisplay)}] Could not load the preview picture");
    }

    public void OnTapLoadOld() => _loadOldConfirm.GoTo();

    public void OnTapKeepNew() => _keepNewConfirm.GoTo();

    public void OnTapCancel() => _request.GoTo();

    public void OnTapConfirmOld() => Decide(_loadOldAction);

    public void OnTapConfirmNew() => Decide(_keepNewAction);

    /// <summary>
    /// Holds the picture at the start of the fade, with alpha 0, until LoadPreview moves it on.
    /// </summary>
    protected override void Start() => _motion.Pose(FadeIn);

    private static Stagenode BuildPage(Page page, PopupFrame frame) => new Stagenode("Page") { page, (Stagenode)frame }.Fill();

    private Stagenode BuildConfirmation(Page page, CombinedText title, CombinedText consequence, Action confirm) => BuildPage(page, new PopupFrame(title)
    {
        Body = [new Paragraph(consequence)],
        Second = new SideButton(Phrases.ButtonCancel, OnTapCancel),
        Main = new MainButton(Phrases.ButtonContinue, confirm),
    });

    private async Task LoadPreview(string url)
    {
        // FromEncodedData returns null for data it can't decode; the exception turns that into a
        // failure that LoadImage logs.
        var image = SKImage.FromEncodedData(await WebRequests.Download(url)) ?? throw new FormatException("The downloaded file is not a picture");
        _previewImage.Sprite = new((canvas, area) => canvas.DrawImage(image, area, new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear)))
        {
            Size = new(image.Width, image.Height),
        };
        // Fades in only when the picture's node is active. Otherwise it jumps to the end of the
        // clip, alpha 1, so that no fade is pending when the page opens.
        if (_previewImage.Node.ActiveInTree) _motion.Play(FadeIn);
        else _motion.Pose(FadeIn, atEnd: true);
        _loadingEffect.Active = false;
    }

    private void Decide(Action? action)
    {
        // Runs before closing; without an action, the popup just closes.
        action?.Invoke();
        Close();
    }
}
