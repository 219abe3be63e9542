
namespace Varnolo.Ui.Parts;

/// <summary>Processes one payment at a time, however often the player taps a price.</summary>
internal sealed class Till
{
    public bool IsBusy { get; private set; }

    public async void Take(Func<Task> pay)
    {
        if (IsBusy) return;
        IsBusy = true;
        try
        {
            await pay();
        }
        catch (Exception exception)
        {
            Log.Exception(exception, "[Till] A purchase has failed");
        }
        finally
        {
            IsBusy = false;
        }
    }
}
