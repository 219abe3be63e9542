using Varnolo.Core.Services;
using Varnolo.Ui.Parts;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Store;

/// <summary>Thanks the player after a purchase and lists the purchased items, which must be set beforehand.</summary>
internal sealed class InfoScreensController() : BaseService(autoInitialize: false)
{
    private IReadOnlyList<Reward> _items = [];

    public void SetupThankYouScreen(IReadOnlyList<Reward> items) => _items = items;

    /// <summary>Shows the screen. The task completes when the player continues.</summary>
    public Task ShowThankYouScreen() => ThankYouPopup.ShowPopup(_items);

    public void HideThankYouScreen() => ThankYouPopup.HidePopup();

    protected override Task OnInitialize() => Task.CompletedTask;
}
