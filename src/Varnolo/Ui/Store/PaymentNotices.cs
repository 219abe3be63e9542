using Stagix;
using Varnolo.Core.Services;
using Varnolo.Economy.Payments;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Store;

/// <inheritdoc cref="IPaymentNotices"/>
internal sealed partial class PaymentNotices() : BaseService(autoInitialize: false), IPaymentNotices
{
    private const int LongestLoading = 60;

    [Injected] private partial UIService UIService { get; }

    private Stagenode? _screen;

    /// <summary>While the game still loads, nobody would read it.</summary>
    public async void Show(CombinedText text)
    {
        for (var wait = 0; wait < LongestLoading && UIService.CurrentMenu == GameMenu.None; wait++) await Task.Delay(TimeSpan.FromSeconds(1));
        if (_screen == null) Stage.Current.Scenes.Persistent.Add(_screen = new Stagenode("Notices").Fill());
        Notice.Show(_screen, text);
    }

    protected override Task OnInitialize() => Task.CompletedTask;
}
