/*
 * Registers the gift display and customer service in the caller's registry; the display turns each
 * item into a reward and passes them all to one thank-you popup.
 */
using Varnolo.Core.Services;
using Varnolo.Core.Timing;
using Varnolo.Economy.CustomerServices;
using Varnolo.Ui.Parts;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Results;

internal static class ResultsServices
{
    public static void RegisterMain(IServiceRegistry services)
    {
        // The class is private, so other code can reach it only as IGiftDisplay.
        services.RegisterService<IGiftDisplay>(new GiftDisplay());
        services.RegisterService(new CustomerServicesService());
    }

    private sealed class GiftDisplay() : BaseService(autoInitialize: false), IGiftDisplay
    {
        /// <summary>
        /// Callers get nothing to await; a failed popup task goes to LogFailure. An empty list
        /// still calls the popup.
        /// </summary>
        public void Show(IReadOnlyList<ItemDisplayData> items) =>
            ThankYouPopup.ShowPopup([.. items.Select(static item => new Reward(item.Icon, item.Amount))])
                .LogFailure("[ResultsServices] A gift could not be shown");

        protected override Task OnInitialize() => Task.CompletedTask;
    }
}
