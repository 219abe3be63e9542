namespace Varnolo.Ui.Widgets;

internal static class DiscoverableExtensions
{
    extension(Discoverable discoverable)
    {
        /// <summary>Asks a provider directly, whether or not it belongs to this component.</summary>
        public bool ContainsUndiscovered(Discoverable.UndiscoveredProvider provider) => provider.HasUndiscovered();
    }
}
