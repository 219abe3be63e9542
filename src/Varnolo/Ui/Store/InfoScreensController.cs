using Varnolo.Core.Services;
using Varnolo.Ui.Parts;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Store;

/// <summary>Thanks the player after a purchase and lists the purchased items. The store itself calls <see cref="ThankYouPopup"/> directly.</summary>
internal sealed class InfoScreensController() : BaseService(autoInitialize: false)
{
    private IReadOnlyList<Reward> _items = [];

    /// <summary>Sets the items that the next call to <see cref="ShowThankYouScreen"/> lists.</summary>
    public void SetupThankYouScreen(IReadOnlyList<Reward> items) => _items = items;

    /// <summary>Shows the screen. The task completes when the player continues.</summary>
    public Task ShowThankYouScreen() => ThankYouPopup.ShowPopup(_items);

    public void HideThankYouScreen() => ThankYouPopup.HidePopup();

    protected override Task OnInitialize() => Task.CompletedTask;
}
