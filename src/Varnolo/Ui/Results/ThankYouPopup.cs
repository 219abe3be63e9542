/*
 * Shows a list of gifts in an overlay popup with a single button, whose tap gives the overlay its
 * answer, while failures are only logged.
 */
using Varnolo.Core.Services;
using Varnolo.Core.Timing;
using Varnolo.Economy.CustomerServices;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Results;

/// <summary>Shows what the player has been given, thing after thing.</summary>
public sealed class ThankYouPopup() : BaseService(autoInitialize: false), IThankYouPopup
{
    public void ShowPopup(string headline, IReadOnlyList<ItemDisplayData> items) =>
        Overlay.Ask(true, answer => Build(headline, items, () => answer(true))).LogFailure("[ThankYouPopup] A gift could not be shown");

    /// <summary>
    /// Only the first six items get a slot: with eight items, the last two are left out without any
    /// notice.
    /// </summary>
    internal static PopupFrame Build(string headline, IReadOnlyList<ItemDisplayData> items, Action close) => new(headline)
    {
        Body = [new RewardSlots([.. items.Take(6).Select(static item => new Reward(item.Icon, item.Amount))])],
        Main = new MainButton("THANK YOU!", close),
    };

    public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver) { }

    protected override Task OnInitialize() => Task.CompletedTask;
}
