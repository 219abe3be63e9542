namespace Varnolo.Ui.Parts;

/// <summary>Processes one payment at a time, however often the player taps a price.</summary>
internal sealed class PaymentGuard
{
    public bool IsBusy { get; private set; }

    public async void Run(Func<Task> pay)
    {
        if (IsBusy) return;
        IsBusy = true;
        try
        {
            await pay();
        }
        catch (Exception exception)
        {
            Log.Exception(exception, "[PaymentGuard] A purchase failed");
        }
        finally
        {
            IsBusy = false;
        }
    }
}
