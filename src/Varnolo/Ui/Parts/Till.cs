
namespace Varnolo.Ui.Parts;

/// <summary>Takes one payment at a time, however often a price is tapped.</summary>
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
